/*
 * Draws one member of a room and lets the viewer act on him. SetData keeps the room panel and the
 * member's record, and the room's data tells who leads, which decides the kick button and part of
 * the menu. Changing the leader and kicking go back to the room panel, which asks the lobby; the
 * other choices go to RoleMenu.
 */
#include "client/lobby/battles/PanelLobbyRoomPlayerItem.h"

#include "client/chat/friends/RoleMenu.h"
#include "client/core/Session.h"
#include "client/lobby/battles/PanelLobbyRoom.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/panels/UIManager.h"
#include "toolkit/widgets/Text.h"

PANEL(PanelLobbyRoomPlayerItem, nodes(Avatar, RankLevel, RoleName, GangName, KickBtn), clicks(OnKickMemberClick),
      controllers(Tag_State));

void PanelLobbyRoomPlayerItem::Start()
{
    Panel->onClick.Add(this, &PanelLobbyRoomPlayerItem::OnPlayerItemClick);
    SetStart();
}

void PanelLobbyRoomPlayerItem::SetData(Ref<PanelLobbyRoom> room, const Shared<RoomMemberBean>& member)
{
    _room = room;
    _bean = member;
    SkeinPanel::SetData();
}

bool PanelLobbyRoomPlayerItem::IsOther() const
{
    return _bean->roleId != Session::RoleId();
}

bool PanelLobbyRoomPlayerItem::IsLed() const
{
    return _room->Data().leaderId == Session::RoleId();
}

void PanelLobbyRoomPlayerItem::UpdateView()
{
    Panel->GetController("Tag_State")->SetSelectedIndex(_bean->roleId == _room->Data().leaderId);
    RoleName->SetText(_bean->name());
    GangName->SetText(_bean->gangName());
    SkeinTools::SetRoleLevelData(RankLevel, _bean->level);
    SkeinTools::LoadCharacterIcon(Avatar, _bean->_avatar, _bean->headFrame);
    KickBtn->SetVisible(IsOther() && IsLed());
}

void PanelLobbyRoomPlayerItem::OnKickMemberClick(ui::Event& event)
{
    // Without this the click would go on to the item itself, whose handler opens the menu.
    event.Stop();
    _room->OnKickMember(_bean->roleId);
}

void PanelLobbyRoomPlayerItem::OnPlayerItemClick(ui::Event& event)
{
    // The alliance's leader can kick without leading the room, but only the room's leader can hand
    // over the lead. A viewer who taps himself gets the detail entry alone.
    const bool leadsAlliance = _room->Data().gangLeaderId == Session::RoleId();
    std::vector<std::string> items;
    if (IsOther() && IsLed()) items.push_back("POPUP_MENU_CHANGE_CHIEF");
    if (IsOther() && (IsLed() || leadsAlliance)) items.push_back("POPUP_MENU_KICK_ROOM");
    items.push_back("POPUP_MENU_COMMANDER_DETAIL");
    if (IsOther()) items.insert(items.end(), {"POPUP_MENU_ADD_FRIEND", "POPUP_MENU_BLACK_LIST", "POPUP_MENU_MAIL"});

    // The list may be filled anew while the menu is open.
    UIManager::Instance()->ShowCommonPopUpMenu(
        event.place, std::move(items),
        [room = _room, id = _bean->roleId, name = _bean->_name](int32_t index, const std::string& key) {
            // A negative index chooses nothing, and the room may have gone while the menu was
            // open.
            if (index < 0 || !room) return;
            if (key == "POPUP_MENU_CHANGE_CHIEF")
                room->OnChangeLeader(id);
            else if (key == "POPUP_MENU_KICK_ROOM")
                room->OnKickMember(id);
            else
                RoleMenu::Choose(key, {id, name});
        });
}
