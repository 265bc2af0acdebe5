#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/lobby/battle_room.h"
#include "toolkit/widgets/Button.h"
#include "toolkit/widgets/Loader.h"

class PanelLobbyRoom;

// A member of a room. A tap opens a menu of what the viewer can do with him.
class PanelLobbyRoomPlayerItem : public SkeinPanel {
public:
    Ref<ui::Loader> Avatar;
    Ref<ui::Label> RankLevel;
    Ref<ui::Text> RoleName, GangName;
    Ref<ui::Button> KickBtn;
    void OnKickMemberClick(ui::Event& event);

    void SetData(Ref<PanelLobbyRoom> room, const Shared<RoomMemberBean>& member);

protected:
    void Start() override;
    void UpdateView() override;

private:
    void OnPlayerItemClick(ui::Event& event);
    bool IsOther() const;
    bool IsLed() const; // by the viewer

    Ref<PanelLobbyRoom> _room;
    Shared<RoomMemberBean> _bean;
};
