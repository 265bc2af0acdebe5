#pragma once

#include "client/ui/SkeinPanel.h"
#include "protocol/messages/lobby/battle_room.h"
#include "toolkit/Button.h"
#include "toolkit/Loader.h"

class PanelLobbyRoom;

// A member of a room. Its leader can hand the room over to him or remove him.
class PanelLobbyRoomPlayerItem : public SkeinPanel {
public:
    Ref<ui::Loader> Avatar;
    Ref<ui::Label> RankLevel;
    Ref<ui::Text> RoleName, GangName;
    Ref<ui::Button> KickBtn, LeadBtn;
    void OnKickMemberClick(ui::Event& event);
    void OnChangeLeaderClick(ui::Event& event);

    void SetData(Ref<PanelLobbyRoom> room, const Shared<RoomMemberBean>& member);

protected:
    void Start() override { SetStart(); }
    void UpdateView() override;

private:
    Ref<PanelLobbyRoom> _room;
    Shared<RoomMemberBean> _bean;
};
