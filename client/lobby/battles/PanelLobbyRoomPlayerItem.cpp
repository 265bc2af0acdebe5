#include "client/lobby/battles/PanelLobbyRoomPlayerItem.h"

#include "client/core/Session.h"
#include "client/lobby/battles/PanelLobbyRoom.h"
#include "client/ui/SkeinTools.h"
#include "toolkit/Text.h"

PANEL(PanelLobbyRoomPlayerItem, nodes(Avatar, RankLevel, RoleName, GangName, KickBtn, LeadBtn),
      clicks(OnKickMemberClick, OnChangeLeaderClick), controllers(Tag_State));

void PanelLobbyRoomPlayerItem::SetData(Ref<PanelLobbyRoom> room, const Shared<RoomMemberBean>& member)
{
    _room = room;
    _bean = member;
    SkeinPanel::SetData();
}

void PanelLobbyRoomPlayerItem::UpdateView()
{
    const LobbyRoomInfoRep::Data& room = _room->Data();
    const int64_t viewer = Session::EnterBattleData->roleId;
    const bool isOther = _bean->roleId != viewer, leads = room.leaderId == viewer;
    Panel->GetController("Tag_State")->SetSelectedIndex(_bean->roleId == room.leaderId);
    RoleName->SetText(_bean->name());
    GangName->SetText(_bean->gangName());
    SkeinTools::SetRoleLevelData(RankLevel, _bean->level);
    SkeinTools::LoadCharacterIcon(Avatar, _bean->_avatar, _bean->headFrame);
    LeadBtn->SetVisible(isOther && leads);
    KickBtn->SetVisible(isOther && (leads || room.gangLeaderId == viewer));
}

void PanelLobbyRoomPlayerItem::OnKickMemberClick(ui::Event&)
{
    _room->OnKickMember(_bean->roleId);
}

void PanelLobbyRoomPlayerItem::OnChangeLeaderClick(ui::Event&)
{
    _room->OnChangeLeader(_bean->roleId);
}
