#pragma once

#include "client/lobby/strip/PanelGameLobbyBattleStateData.h"
#include "client/ui/panels/OpensWith.h"
#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/lobby/battle_room.h"
#include "protocol/messages/lobby/common.h"
#include "toolkit/widgets/Button.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/TextInput.h"

namespace qv {
struct Battlefield;
}

// The room in which roles gather who go into one battle together. Each of them can start the queue, and its leader
// chooses who stays. Once the battle runs, the room enters it.
class PanelLobbyRoom : public SkeinPanel, public OpensWith<int32_t, int32_t, int64_t> {
public:
    Ref<ui::Loader> BattleIcon;
    Ref<ui::Text> BattleName, PlayerNum, GangLimit, RoomPlayNum, GNeedPlayerText, Time;
    Ref<ui::List> PlayerList, MessageList, EmojiList;
    Ref<ui::TextInput> Input;
    Ref<ui::Container> TitleResourceCom;
    Ref<ui::Button> StartBtn, LeaveBtn;
    void OnBattleInfoClick(ui::Event& event);
    void OnPromptClick(ui::Event& event);
    void OnSendBtnClick(ui::Event& event);
    void OnEmotionClick(ui::Event& event);
    void OnStartBattleClick(ui::Event& event);
    void OnLeaveRoomClick(ui::Event& event);
    void OnCloseClick(ui::Event&) { CloseRoom(); }

    // The type is the battlefield's memberType: 1 for roles alone, 2 for an alliance.
    void SetData(int32_t roomType, int32_t battleId, int64_t roomId) override;
    // There is one room at a time.
    static bool IsInRoom;

    // For the members shown.
    const LobbyRoomInfoRep::Data& Data() const { return *_data; }
    void OnChangeLeader(int64_t role);
    void OnKickMember(int64_t role);

protected:
    void OnCreate() override;
    void Start() override;
    void OnDestroy() override;
    void UpdateView() override;

private:
    void Request();
    void OnLobbyRequestRes(const LobbyRequestRes::Data& reply);
    void Take(const LobbyRoomInfoRep::Data& room);
    void HandleOnRefreshRoom();

    bool IsOurs(const LobbyBattlecopyBean& battle) const;
    // What has become of the room.
    Shared<PanelGameLobbyBattleStateData> FindBattle() const;
    int32_t State() const;
    void UpdateRoomInfo();
    void ShowBattlefield(const Battlefield& battlefield);
    void ShowTime();
    void UpdatePlayerList();
    void ShowMessages();
    void AskToStart();
    void StartQueue();
    void SetQueued(bool queued);
    void CancelQueue();
    void EnterBattle();
    void RemoveMember(int64_t role);
    void HasLeft();
    void CloseRoom();

    int32_t _roomType = 0;
    int32_t _battleId = 0;
    int64_t _roomId = 0;
    Shared<LobbyRoomInfoRep::Data> _data;
    // Of the strip of battles. None until the lobby has told of it.
    Shared<PanelGameLobbyBattleStateData> _battle;
    int64_t _chatChannelId = 0;
};
