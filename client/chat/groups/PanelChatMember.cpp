/*
 * Lists a group's members and lets the player act on them. SetData orders the ids and asks for
 * their roles, OnMembers turns the reply into rows, and in battle a further request adds each
 * role's relation. The list is redrawn after each reply. A choice from a row's menu comes back to
 * OnMenuCallBack, which handles a kick here and leaves the rest to RoleMenu.
 */
#include "client/chat/groups/PanelChatMember.h"

#include "client/chat/ChatManager.h"
#include "client/chat/PanelChat.h"
#include "client/chat/friends/RoleMenu.h"
#include "client/chat/groups/PanelChatMemberItem.h"
#include "client/core/texts/Localization.h"
#include "client/ui/PlayerState.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/waiting/Ask.h"
#include "toolkit/design/Format.h"

#include <algorithm>

PANEL(PanelChatMember, nodes(ItemList), clicks(OnCloseClick, OnQuiteGroupClick), controllers(Tips_State));

void PanelChatMember::Start()
{
    ChatManager::Channels().onChannelsChanged.Add(this, &PanelChatMember::OnChannelsChanged);
    SetStart();
}

// The player has left, or the owner has sent him away.
void PanelChatMember::OnChannelsChanged()
{
    if (!ChatManager::Channels().GetChannel(_info->channelId)) Close();
}

void PanelChatMember::SetData(const Shared<ChannelInfoBean>& data)
{
    _info = data;
    auto& members = _info->members;
    // Moves the owner to the front, or adds him if he was missing: with owner 7, {3, 7, 9} becomes
    // {7, 3, 9}. This changes the shared record itself, not a copy. An id of 0 or less counts as
    // no owner.
    if (_info->manageID > 0 && !members.empty()) {
        std::erase(members, _info->manageID);
        members.insert(members.begin(), _info->manageID);
    }
    SkeinPanel::SetData();
    if (members.empty()) return;
    LobbySendBirdSearchRoleReq::Data request;
    request.roleIds = members;
    AskToShow<LobbySendBirdSearchRoleReq, LobbySendBirdSearchRoleRep>(this, request, &PanelChatMember::OnMembers);
}

// An id that isn't in the list gets 0, the same as the first member.
int32_t PanelChatMember::FindIndex(int64_t id) const
{
    const auto found = std::ranges::find(_info->members, id);
    return found == _info->members.end() ? 0 : static_cast<int32_t>(found - _info->members.begin());
}

bool PanelChatMember::IsManager() const
{
    return _info->Owner() == Session::RoleId();
}

void PanelChatMember::OnMembers(const LobbySendBirdSearchRoleRep::Data& reply)
{
    _data.clear();
    // The roles come in two collections, so the order of the request is lost. The index brings it
    // back: with members {7, 3, 9}, role 9 gets 2 and sorts last.
    for (const auto* roles : {&reply.gangRoles, &reply.singleRole})
        for (const auto& [id, role] : *roles)
            _data.push_back({.roleInfo = role, .index = FindIndex(id)});
    std::ranges::stable_sort(_data, {}, &ChatMemberBean::index);
    SetPage("Tips_State", _data.empty());
    TryUpdateView();
    if (!GameUtils::IsInBattle()) return;
    GetMyRelationsOfRolesReq::Data request;
    request.roleIds = _info->members;
    AskToShow<GetMyRelationsOfRolesReq, GetMyRelationsOfRolesRep>(this, request, &PanelChatMember::OnRelations);
}

void PanelChatMember::OnRelations(const GetMyRelationsOfRolesRep::Data& reply)
{
    // A role without an entry in the reply keeps 0, the value for an unknown relation.
    for (ChatMemberBean& member : _data)
        if (const int32_t* relation = reply.relations.Get(member.roleInfo->roleId)) member.relation = *relation;
    TryUpdateView();
}

void PanelChatMember::UpdateView()
{
    SkeinTools::SetGListData<PanelChatMemberItem>(ItemList, _data, [this](auto& item, auto& entry, int32_t) {
        // The choice may come after the panel has gone, so the callback holds a Ref and tests it.
        item.SetData(entry, IsManager(), [self = Ref(this)](const ChatMemberBean& member, const std::string& chosen) {
            if (self) self->OnMenuCallBack(member, chosen);
        });
    });
}

void PanelChatMember::OnMenuCallBack(const ChatMemberBean& member, const std::string& entry)
{
    if (entry == "Chat_KickOut") return Remove(member);
    RoleMenu::Choose(entry, {.id = member.roleInfo->roleId, .name = member.roleInfo->roleName()});
    if (entry == RoleMenu::PrivateChat) Close();
}

void PanelChatMember::Remove(const ChatMemberBean& member)
{
    // Copied because member may refer to an entry of _data, and erase_if moves the entries while
    // it still compares ids.
    const int64_t id = member.roleInfo->roleId;
    if (!ChatManager::Groups().KickMember(_info->channelId, *member.roleInfo)) return;
    std::erase_if(_data, [id](const ChatMemberBean& each) { return each.roleInfo->roleId == id; });
    UpdateView();
}

void PanelChatMember::OnQuiteGroupClick(ui::Event&)
{
    // The panel isn't closed here. OnChannelsChanged does that once the channel is gone.
    PanelChat::AskToQuit(_info->channelId, "WARNING");
}
