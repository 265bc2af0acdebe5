#include "client/chat/groups/PanelChatInvite.h"

#include "client/chat/ChatManager.h"
#include "client/chat/groups/PanelChatMemberInviteItem.h"
#include "client/core/texts/Localization.h"
#include "client/ui/PlayerState.h"
#include "client/ui/boxes/Confirm.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/waiting/Ask.h"
#include "engine/text/Trim.h"
#include "toolkit/design/Format.h"

#include <algorithm>

PANEL(PanelChatInvite, nodes(ItemList, Input, InviteAllBtn), clicks(OnSearchClick, OnInviteAllClick, OnCloseClick),
      controllers(Tips_State, Tab_State, Tab_IsShow));

void PanelChatInvite::SetData(const Shared<ChannelInfoBean>& info)
{
    _info = info;
    SkeinPanel::SetData();
}

void PanelChatInvite::Start()
{
    SetPage("Tab_IsShow", GameUtils::IsInBattle());
    Panel->GetController("Tab_State")->onChange.Add(this, &PanelChatInvite::OnTabChanged);
    Input->onSubmit.Add(this, &PanelChatInvite::OnSearchClick);
    ChatManager::Channels().onChannelsChanged.Add(this, &PanelChatInvite::TryUpdateView); // members leave
    Search("", true);
    SetStart();
}

// The others learn of the new members however the window closes.
void PanelChatInvite::OnDestroy()
{
    if (_hasInvited) ChatManager::Groups().UpdateInfo(_info->channelId);
}

bool PanelChatInvite::IsMember(int64_t roleId) const
{
    return std::ranges::find(_info->members, roleId) != _info->members.end();
}

// --- Whom to ask

void PanelChatInvite::OnTabChanged(ui::Event&)
{
    ItemList->GetScroll()->ScrollToTop();
    if (Panel->GetController("Tab_State")->GetSelectedIndex() == 0) return Search("", true);
    AskToShow<GetMyAllyRolesReq, GetMyAllyRolesRep>(this, {}, [this, question = ++_question](const auto& reply) {
        if (question == _question) OnAllies(reply);
    });
}

void PanelChatInvite::OnSearchClick(ui::Event&)
{
    if (const std::string name = Trim(Input->GetText()); name != _tempInputStr) Search(name, name.empty());
}

void PanelChatInvite::Search(const std::string& name, bool isFriend)
{
    AskToShow<LobbySendBirdSearchRoleReq, LobbySendBirdSearchRoleRep>(
        this, {._keyName = name, .isFriend = isFriend},
        [this, name, isFriend, question = ++_question](const auto& reply) {
            if (question != _question) return;
            // What a search has brought, or that it has brought nobody, is told once.
            if (std::exchange(_tempInputStr, name) != name || isFriend) OnFound(reply, !isFriend);
        });
}

void PanelChatInvite::OnFound(const LobbySendBirdSearchRoleRep::Data& reply, bool isSearch)
{
    const bool isNobody = reply.gangRoles.empty() && reply.singleRole.empty();
    if (isNobody && isSearch) return Tell("Chat_Invite_Tip2");
    SetPage("Tips_State", isNobody ? "noFriends" : "some");
    _data.clear();
    const auto isOther = [](const auto& role) { return role->_roleName != ChatManager::RoleName(); };
    for (const auto& [id, role] : reply.singleRole)
        if (isOther(role)) _data.push_back({role});
    for (const auto& [id, role] : reply.gangRoles)
        if (isOther(role))
            _data.insert(role->_roleName == Trim(Input->GetText()) ? _data.begin() : _data.end(), {role});
    TryUpdateView();
    if (isSearch) ItemList->GetScroll()->ScrollToTop();
}

void PanelChatInvite::OnAllies(const GetMyAllyRolesRep::Data& reply)
{
    SetPage("Tips_State", reply.relations.empty() ? "noAllies" : "some");
    _data.clear();
    for (const auto& role : reply.relations)
        _data.push_back({role});
    TryUpdateView();
}

void PanelChatInvite::UpdateView()
{
    SkeinTools::SetGListData<PanelChatMemberInviteItem>(ItemList, _data, [this](auto& item, auto& entry, int32_t) {
        item.SetData(entry, IsMember(entry.roleInfo->roleId), [this](const auto& role) { OnAddToGroupClick(role); });
    });
    InviteAllBtn->SetEnabled(!Others().empty());
}

// --- Asking them

// Who isn't a member yet.
ChatGroups::Roles PanelChatInvite::Others() const
{
    ChatGroups::Roles others;
    for (const ChatMemberBean& each : _data)
        if (!IsMember(each.roleInfo->roleId)) others.push_back(each.roleInfo);
    return others;
}

void PanelChatInvite::Invite(const ChatGroups::Roles& roles)
{
    if (!ChatManager::Groups().Invite(_info->channelId, roles)) return;
    _hasInvited = true;
    UpdateView();
}

void PanelChatInvite::OnAddToGroupClick(const Shared<SendBirdSearchRoleBean>& role)
{
    if (!IsMember(role->roleId)) Invite({role});
}

void PanelChatInvite::OnInviteAllClick(ui::Event&)
{
    Invite(Others());
}
