#pragma once

#include "client/core/time/ServerClock.h"
#include "client/session/battlefield/BattleKinds.h"
#include "client/session/battlefield/CurrentBattle.h"
#include "client/session/login/LobbySession.h"
#include "client/session/player/LobbyScreen.h"
#include "client/session/player/Reminders.h"
#include "client/session/player/RoleProgress.h"
#include "client/session/scenes/BattleEntry.h"
#include "protocol/messages/lobby/battle_history.h"
#include "protocol/messages/lobby/battle_room.h"
#include "protocol/messages/lobby/common.h"

#include <functional>
#include <string>

// The lobby's scene: begins the session, shows the main screen, and polls the lobby for as long as the player is there.
// What the session, the role's progress, the reminders and the kinds of battles offer can be reached by its name too.
class GameLobbyManager : public LobbySession, public RoleProgress, public Reminders, public BattleKinds {
public:
    // None in a battle.
    static Ref<GameLobbyManager> Instance() { return _instance; }

    static int64_t ServerTime() { return ServerClock::Now(); }
    static int64_t ServerDateTimeNow() { return ServerClock::Calendar(); }
    static int64_t getBattleTime() { return CurrentBattle::getBattleTime(); }
    static int32_t getBattleDay() { return CurrentBattle::getBattleDay(); }

    // The lobby's main screen; none before the login.
    Ref<LobbyScreen> PanelGameLobby() const { return LobbyScreen::Current(); }
    void OnEnterGameClick();
    void ShowMainUI(bool isShow);
    void ShowBlur(bool isShow);
    void EnterSelectBattle(int32_t type, int32_t roleBattleType);
    void LeaveSelectBattle(bool isShowCardMenu);
    Signal<> OnEnterSelectBattle;
    Signal<> OnLeaveSelectBattle;
    // The lobby says that the role's room has changed, or has told the role's battles anew.
    Signal<> OnRefreashRoom;
    Signal<int32_t, int32_t> OnRoomNumChange;

    void RequestSynRoleInfo();
    void ChangeRoleName(const std::string& name);
    Signal<> OnChangeRoleName;

    // Into a battlefield; see BattleEntry.
    void RequestEnterBattle(int32_t id) { _entry->RequestEnterBattle(id); }
    void EnterBattleScene(const LobbyBattlecopyBean& bean) { _entry->EnterBattleScene(bean); }
    bool CheckIsInBattle(const LobbyBattlecopyBean& bean) const { return BattleEntry::CheckIsInBattle(bean); }
    // Shows the result of a battle that has ended; the callback comes once the reward is collected.
    void ReceiveBattleReward(const LobbyBattlecopyBean& bean, std::function<void()> callback);

    // Answers to what other players propose.
    void HandleMeetBattle(bool isAccept, int64_t id) { _entry->HandleMeetBattle(isAccept, id); }
    void AcceptMeetBattle(int64_t pushMsgId);
    void RefuseMeetBattle(int64_t pushMsgId);
    static void HandleInviteGang(bool isAccept, int64_t pushMsgId);
    void ApplyJoinRoom(int32_t battlePrototypeID);

protected:
    void OnCreate() override;
    void Start() override;
    void OnLogin() override;

private:
    void MakeMainScreen();
    void StayInLobby();
    Routine SyncPool();
    void OnLobbySynPoolRep(const LobbySynPoolRep::Data& reply);
    void OnLobbyRequestRes(const LobbyRequestRes::Data& result);
    void OnLobbyJoinRoomRep(const LobbyJoinRoomRep::Data& reply);
    void OnLobbyCollectBattlefiledRewardRes(const LobbyCollectBattlefiledRewardRes::Data& reply);

    static Ref<GameLobbyManager> _instance;
    Ref<BattleEntry> _entry;
    bool _isBack = false; // from a battle
    Routine _lobbySyncPool;
    std::function<void()> _recieveBattleRewardCB;
};
