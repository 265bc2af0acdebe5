#pragma once

#include "client/core/Session.h"
#include "client/core/time/ServerClock.h"
#include "client/session/player/Attempt.h"
#include "client/session/player/LobbyScreen.h"
#include "client/session/player/RemindType.h"
#include "protocol/messages/lobby/battle.h"
#include "protocol/messages/lobby/battle_history.h"
#include "protocol/messages/lobby/battle_room.h"
#include "protocol/messages/lobby/common.h"
#include "protocol/messages/lobby/gang_battle.h"
#include "protocol/messages/lobby/login.h"
#include "protocol/messages/lobby/login_sign.h"
#include "protocol/messages/ls/login.h"

#include <functional>
#include <string>

// The lobby's scene and the session that all scenes share: logs in, polls the lobby, and enters battlefields.
// RoleData, SessionId, IsLogined, EnterBattleData, IsTeachBattle and ServerTimeOffsetHours stand in Session.
class GameLobbyManager : public Component, public Session {
public:
    // Of the lobby's scene; none in a battle.
    static Ref<GameLobbyManager> Instance() { return _instance; }

    static int64_t ServerTime() { return ServerClock::Now(); }
    static int64_t ServerDateTimeNow() { return ServerClock::Calendar(); }
    static int64_t RegisterTime();

    // Login.
    void RequestDataUrl(const std::string& hostIp, int32_t port);
    void ShowLoginPanel();
    void RequestCreateRole();
    // Without a login token it makes one.
    static void RequestLogin(int64_t roleId, const std::string& sessionID);
    // A new session for a player who is in a battle.
    static void InitLobbyData(const LobbyLoginRep::Data& data);
    // Starts anew and shows the text of the key.
    static void ReLoginForError(const std::string& code);
    void OnEnterGameClick();
    void ChangeRoleName(const std::string& name);
    void RequestSynRoleInfo();

    static bool BackFromeBattle;
    static bool IsLoginLobbySuccess; // the player is past the start screen
    static bool ShowDebugServers;
    static bool IsChangeAccountLogin;
    static bool IsFirstLogin;
    static std::string MonitorSessionId;

    // The poll.
    static Map<int32_t, uint8_t> RemindMap;
    static bool HasNotify;
    static bool IsOfSession(const LobbySynPoolRep::Data& reply);
    // Somebody else has logged in with the role, or the server has forgotten it.
    static bool IsSessionLost(const LobbySynPoolRep::Data& reply);
    static void TakeReminders(const LobbySynPoolRep::Data& reply);
    static bool IsShowBindAccount;
    // The daily sign-in: done by the old way, and waiting by the calendar. The buttons that lead there write them.
    static bool CheckedIn;
    static bool SignInPoint;
    Event<const Map<int32_t, uint8_t>&> OnRemindMapChange;
    // The lobby says that the role's room has changed, or has told the role's battles anew.
    Event<> OnRefreashRoom;
    Event<int32_t, int32_t> OnRoomNumChange;
    Event<> OnEnterSelectBattle;
    Event<> OnLeaveSelectBattle;
    Event<> OnChangeRoleName;
    static Event<> OnLobbyLogionReqEvent;
    static Event<> OnSevenLogindaysStateChanged;
    static Event<> OnTechTreeFreeTimeChanged;
    static int64_t TechTreeFreeTime() { return _techTreeFreeTime; }
    static void SetTechTreeFreeTime(int64_t time);

    // The role's progress.
    static bool IsNewRookie();
    static bool IsFinishGuide();
    static bool GetFinishByGuideId(int32_t guideId);
    static bool IsShowSevendayaLogin();
    static void RefreshSevendaysLogionState(int32_t key, int32_t value);
    static int32_t OnGetSevendaysLogionStateByday(int32_t day);
    static void RefreshFirstJoinGangState();
    static bool CheckIfShowDailyCheckIn();
    // Of the battle: seconds, and the day, counted from 1. 0 before the first city.
    static int64_t getBattleTime();
    static int32_t getBattleDay();

    // Kinds of battlefields. False for one that is unknown.
    static bool isScoreBatttle(int32_t battleId);
    static bool isAutoNoneBatttle(int32_t battleId);
    static bool isRandomSingleBattle(int32_t battleId);
    static bool IsNewbieBattlefield(int32_t battleId);
    static bool IsPlotBattlefield(int32_t battleId);
    static bool IsInPersonalBattle();
    static bool IsInGangBattle();

    // The lobby's main screen; none before the login.
    Ref<LobbyScreen> PanelGameLobby() const { return _panelGameLobby; }
    void ShowMainUI(bool isShow);
    void ShowBlur(bool isShow);
    void EnterSelectBattle(int32_t type, int32_t roleBattleType);
    void LeaveSelectBattle(bool isShowCardMenu);
    // The role plays in it or may go on there.
    bool CheckIsInBattle(const LobbyBattlecopyBean& bean) const;

    // Into a battlefield: by its instance, or with all that is known of it.
    void RequestEnterBattle(int32_t id);
    void EnterBattleScene(const LobbyBattlecopyBean& bean);
    // Entered by the next EnterBattlecopyRep in place of what that reply says.
    Shared<LobbyBattlecopyBean> BattleCopyBean;
    void HandleMeetBattle(bool isAccept, int64_t battleInstanceId);
    void AcceptMeetBattle(int64_t pushMsgId);
    void RefuseMeetBattle(int64_t pushMsgId);
    static void HandleInviteGang(bool isAccept, int64_t pushMsgId);
    void ApplyJoinRoom(int32_t battlePrototypeID);
    // Shows the result of a battle that has ended; the callback comes once the reward is collected.
    void ReceiveBattleReward(const LobbyBattlecopyBean& bean, std::function<void()> callback);

protected:
    void OnCreate() override;
    void Start() override;
    void OnDestroy() override;

private:
    void Listen();
    void OnDataURLRep(const Shared<DataURLRep::Data>& reply);
    void OnLobbyCreateRoleRep(const LobbyCreateRoleRep::Data& reply);
    void OnLobbyLoginRep(const Shared<LobbyLoginRep::Data>& reply);
    void MakeMainScreen();
    void ShowLobby();
    void OnPaused(bool paused);
    void OnLobbyRequestRes(const LobbyRequestRes::Data& result);

    Routine SyncPool();
    void OnLobbySynPoolRep(const LobbySynPoolRep::Data& reply);
    void ShowRedTips();

    void OnEnterBattlecopyRep(const EnterBattlecopyRep::Data& reply);
    void OfferToLeaveBattle();
    Routine RequestMapData();
    // The battlefield can't be loaded.
    void StayInLobby();
    void OnMapDataURLRep(const MapDataURLRep::Data& reply);
    void OnLobbyHandleMeetBattleRep(const LobbyHandleMeetBattleRep::Data& reply);
    void OnLobbyJoinRoomRep(const LobbyJoinRoomRep::Data& reply);
    void OnLobbyCollectBattlefiledRewardRes(const LobbyCollectBattlefiledRewardRes::Data& reply);

    static Ref<GameLobbyManager> _instance;
    static int64_t _techTreeFreeTime;
    static double _lastLogin; // real seconds: when it was asked for, then when it was answered
    Ref<LobbyScreen> _panelGameLobby;
    bool _isNewRole = false;
    Routine _lobbySyncPool;
    Attempt battleEntry; // until the battle server has told where its map is
    std::function<void()> _recieveBattleRewardCB;
};
