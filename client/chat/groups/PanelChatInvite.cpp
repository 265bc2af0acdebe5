/*
 * Fills one list from three sources and sends invitations from it. Friends, roles found by name
 * and allies each replace _data when their reply comes, and UpdateView then rebuilds the rows and
 * marks those already in the group. One row or the whole list can be invited, both through
 * ChatGroups. SetData has to come first, because _info is read without a null check.
 */
#include "client/chat/groups/PanelChatInvite.h"

#include "client/chat/ChatManager.h"
#include "client/chat/groups/PanelChatMemberInviteItem.h"
#include "client/core/texts/Localization.h"
#include "client/ui/PlayerState.h"
#include "client/ui/boxes/Confirm.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/waiting/Ask.h"
#include "toolkit/design/Format.h"

#include <algorithm>
#include <utility>

PANEL(PanelChatInvite, nodes(ItemList, Input), clicks(OnSearchClick, OnInviteAllClick, OnCloseClick),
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
    Search("", true);
    SetStart();
}

// The others learn of the new members.
void PanelChatInvite::OnCloseClick(ui::Event&)
{
    ChatManager::Groups().UpdateInfo(_info->channelId);
    Close();
}

bool PanelChatInvite::IsMember(int64_t roleId) const
{
    return std::ranges::find(_info->members, roleId) != _info->members.end();
}

// --- Whom to ask

void PanelChatInvite::OnTabChanged(ui::Event&)
{
    // Page 1 lists the allies; another page goes back to the friends, which are a search with an
    // empty name.
    if (Panel->GetController("Tab_State")->GetSelectedIndex() == 1)
        AskToShow<GetMyAllyRolesReq, GetMyAllyRolesRep>(this, {}, &PanelChatInvite::OnAllies);
    else
        Search("", true);
}

void PanelChatInvite::OnSearchClick(ui::Event&)
{
    // exchange stores the new text and returns the old one. After a search for "Ann", a second
    // click on "Ann" finds them equal and sends nothing, while "Bob" differs and is looked up. The
    // stored text starts empty, so a first click on an empty field does nothing either.
    if (std::exchange(_tempInputStr, Input->GetText()) != Input->GetText()) Search(_tempInputStr, false);
}

void PanelChatInvite::Search(const std::string& name, bool isFriend)
{
    AskToShow<LobbySendBirdSearchRoleReq, LobbySendBirdSearchRoleRep>(
        this, {._keyName = name, .isFriend = isFriend},
        [this, isFriend](const auto& reply) { OnFound(reply, !isFriend); });
}

void PanelChatInvite::OnFound(const LobbySendBirdSearchRoleRep::Data& reply, bool isSearch)
{
    const bool isNobody = reply.gangRoles.empty() && reply.singleRole.empty();
    // A search that finds nobody leaves the former rows and page in place. An empty friends' list
    // goes on and clears them.
    if (isNobody && isSearch) return Tell("Chat_Invite_Tip2");
    SetPage("Tips_State", isNobody ? "noFriends" : "some");
    _data.clear();
    const auto isOther = [](const auto& role) { return role->_roleName != ChatManager::RoleName(); };
    for (const auto& [id, role] : reply.singleRole)
        if (isOther(role)) _data.push_back({role});
    // An exact match goes to the front: with "Ann" typed and rows A and B present, Ann gives Ann,
    // A, B. Others keep the reply's order.
    for (const auto& [id, role] : reply.gangRoles)
        if (isOther(role)) _data.insert(role->_roleName == Input->GetText() ? _data.begin() : _data.end(), {role});
    TryUpdateView();
    ItemList->GetScroll()->ScrollToTop();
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
}

// --- Asking them

void PanelChatInvite::Invite(const ChatGroups::Roles& roles)
{
    // IsMember is asked again for each row during a rebuild, which is how a changed membership
    // gets to the screen. After a false the rows stay as they are.
    if (!roles.empty() && ChatManager::Groups().Invite(_info->channelId, roles)) UpdateView();
}

void PanelChatInvite::OnAddToGroupClick(const Shared<SendBirdSearchRoleBean>& role)
{
    if (!IsMember(role->roleId)) Invite({role});
}

// Takes just the roles now listed, in one call. If all of them are members the collection is empty
// and Invite sends nothing.
void PanelChatInvite::OnInviteAllClick(ui::Event&)
{
    ChatGroups::Roles others;
    for (const ChatMemberBean& each : _data)
        if (!IsMember(each.roleInfo->roleId)) others.push_back(each.roleInfo);
    Invite(others);
}
