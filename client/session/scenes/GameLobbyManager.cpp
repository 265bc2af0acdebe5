/*
 * Logs the role in, builds the lobby's main screen and then polls the server while the player
 * stays. Start picks one way to a login; OnLogin either hands over to the battle entry or makes
 * the screen and starts the poll; OnEnterGameClick then shows it. Poll answers come back through a
 * listener that refreshes battles, room and reminders. The battle entry's OnLeave stops the poll
 * and its OnStay starts it again. The screen may be missing, so code that uses it asks
 * LobbyScreen::Current() first.
 */
#include "client/session/scenes/GameLobbyManager.h"

#include "client/core/network/SocketWorker.h"
#include "client/session/battlefield/BattlefieldSwitches.h"
#include "client/session/battlefield/GameDataManager.h"
#include "client/session/login/AccountManager.h"
#include "client/session/login/PanelChooseServer.h"
#include "client/session/player/PlayerShortcuts.h"
#include "client/session/player/RemindType.h"
#include "client/session/reports/Monitor.h"
#include "client/session/scenes/DeepLinkManager.h"
#include "client/session/scenes/Logo.h"
#include "client/session/scenes/PanelEnterGameMain.h"
#include "client/ui/PlayerState.h"
#include "client/ui/boxes/Confirm.h"
#include "client/ui/panels/UIManager.h"
#include "client/ui/waiting/Ask.h"
#include "client/ui/waiting/ErrCodeManager.h"
#include "engine/Log.h"
#include "protocol/messages/lobby/gang_join.h"

#include <algorithm>

COMPONENT(GameLobbyManager);

Ref<GameLobbyManager> GameLobbyManager::_instance;

void GameLobbyManager::OnCreate()
{
    LobbySession::OnCreate();
    _instance = this;
    Lobby = this;
    // Drops reminders left from an earlier lobby, so that none of them counts before a poll answer
    // fills the map again.
    RemindMap.clear();
    // OnLogin and the forwarding calls in the header use _entry without a null check, so it has to
    // exist before the first login is answered.
    _entry = Owner().Add<BattleEntry>();
    // StayInLobby undoes both steps when OnStay is raised.
    _entry->OnLeave.Add(this, [this] {
        _lobbySyncPool.Stop();
        ShowMainUI(false);
    });
    _entry->OnStay.Add(this, &GameLobbyManager::StayInLobby);
}

void GameLobbyManager::Start()
{
    using Self = GameLobbyManager;
    // The listeners go in before the first request is sent, so that no answer arrives without one.
    SocketWorker::AddProtListener<LobbyRequestRes>(this, &Self::OnLobbyRequestRes);
    SocketWorker::AddProtListener<LobbySynPoolRep>(this, &Self::OnLobbySynPoolRep);
    SocketWorker::AddProtListener<LobbyJoinRoomRep>(this, &Self::OnLobbyJoinRoomRep);
    SocketWorker::AddProtListener<LobbyCollectBattlefiledRewardRes>(this, &Self::OnLobbyCollectBattlefiledRewardRes);
    UIManager::Instance()->ShowLoadingBkg();
    // Reads and clears the flag in one step, so a later start of the lobby doesn't take itself for
    // a return from battle. _isBack keeps the answer for OnLogin.
    _isBack = std::exchange(BackFromeBattle, false);
    if (_isBack) {
        // A RoleId of 0 leads to the creation of a role, 1 or more to a login. Each way in this
        // method returns, so no two of them run together.
        if (RoleId() < 1) return RequestCreateRole();
        return RequestLogin(RoleId(), {});
    }
    if (IsChangeAccountLogin) {
        // Cleared before the panel shows, or the next Start would ask for the account again.
        IsChangeAccountLogin = false;
        return ShowLoginPanel();
    }
    if (ShowDebugServers) {
        // A battle flag still set from before would make OnLogin go back to the battle instead of
        // opening the lobby.
        GameDataManager::SetIsInBattle(false);
        UIManager::Instance()->AddPopupPanel<PanelChooseServer>();
        return;
    }
    RequestDataUrl(SocketWorker::_ServerIP, SocketWorker::_ServerPort);
}

// --- Into the lobby

void GameLobbyManager::MakeMainScreen()
{
    LobbyScreen::Set(
        UIManager::Instance()->AddSceneUI("PanelGameLobby", {}, ui::Host::Space::Screen).As<LobbyScreen>());
    // Built hidden; OnEnterGameClick shows it later.
    ShowMainUI(false);
}

void GameLobbyManager::OnLogin()
{
    // A role still in a battle goes straight back to it. On that way neither the screen nor the
    // poll is made, which StayInLobby has to allow for.
    if (GameDataManager::IsInBattle()) return _entry->GoBack();
    MakeMainScreen();
    AccountManager::Instance()->OnLobbyLoginSucess();
    // Makes sure that a second login in the same scene doesn't leave two polls running side by
    // side.
    _lobbySyncPool.Stop();
    _lobbySyncPool = StartRoutine(SyncPool());
    Monitor::CalibrateTime();
    // After a battle the start panel is skipped and the lobby opens at once.
    if (_isBack) return OnEnterGameClick();

    // All three must hold: a new role, a rookie by its registration, and a teaching battle with an
    // id above 0.
    const bool learnsToPlay = _isNewRole && IsNewRookie() && RoleData->teachBattle.battleId > 0;
    const auto start = UIManager::Instance()->AddPopupPanel<PanelEnterGameMain>();
    if (start) start->SetData([this] { OnEnterGameClick(); }, learnsToPlay);
    if (learnsToPlay) Owner().Add("AutoEnterBattle");
}

void GameLobbyManager::OnEnterGameClick()
{
    IsLoginLobbySuccess = true;
    // The screen comes up before the loading background goes, so that no empty scene is seen
    // between them.
    ShowMainUI(true);
    UIManager::Instance()->HideLoadingBkg();
    Monitor::EnterLobby();
    DeepLinkManager::Instance()->AskPlayer();
}

void GameLobbyManager::StayInLobby()
{
    _lobbySyncPool = StartRoutine(SyncPool());
    // The screen is missing when OnLogin went straight to the battle, since it returns before
    // making one.
    if (!LobbyScreen::Current()) MakeMainScreen();
    OnEnterGameClick();
}

// --- The poll

// Nobody waits for an answer: what arrives is taken as it comes.
Routine GameLobbyManager::SyncPool()
{
    // The pause is counted from the sending, not from the answer: a minute in the lobby makes
    // about twelve requests. The loop has no end of its own and runs until _lobbySyncPool is
    // stopped.
    constexpr double PollSeconds = 5;
    for (;;) {
        SocketWorker::Instance()->SendHttpSync<LobbySynPoolReq>({.roleId = RoleId(), ._sessionId = SessionId});
        co_await Seconds(PollSeconds);
    }
}

void GameLobbyManager::OnLobbySynPoolRep(const LobbySynPoolRep::Data& reply)
{
    // An answer for another session leads to a new login before the rest of it is used.
    if (!IsOfSession(reply)) return ReLoginForError("ConnectError_LobbySessionErr");
    const auto screen = LobbyScreen::Current();
    if (reply.isRefreshRoleActiveBattles > 0 && screen) screen->RequestDoingBattleCopy();
    if (reply.isRefreshRoom > 0) OnRefreashRoom.Raise();
    // The two checks that follow ask about the reminders stored here, so this has to come first.
    TakeReminders(reply);
    if (Has(RemindType::NotStartNewBattle)) Tell("NotStartNewBattle");
    if (Has(RemindType::BattleMaxNum)) Tell("BattleMaxNum");
}

void GameLobbyManager::OnLobbyRequestRes(const LobbyRequestRes::Data& result)
{
    // Of all the request results that arrive here, only a failed LobbyHandleMeetBattleReq matters;
    // a ret of 0 is success.
    if (result.ret == 0 || result.reqType != LobbyHandleMeetBattleReq::PROTOCOL_TYPE) return;
    if (!GameDataManager::IsInBattle()) return;
    // The battle in which the client was stopped is over.
    engine::Log::Warning("LobbyHandleMeetBattleReq return error id{}", result.ret);
    // Cleared before the reload, or OnLogin could send the player back into the same battle.
    GameDataManager::SetIsInBattle(false);
    Logo::Reload();
}

// --- The main screen

void GameLobbyManager::ShowMainUI(bool isShow)
{
    // Does nothing without a screen, so OnLeave may call it even if the lobby was never built.
    if (const auto screen = LobbyScreen::Current()) screen->Show(isShow);
}

void GameLobbyManager::ShowBlur(bool isShow)
{
    if (const auto screen = LobbyScreen::Current()) screen->SetBlurFilterSize(isShow ? GameUtils::BLUR_SIZE : 0);
}

void GameLobbyManager::EnterSelectBattle(int32_t type, int32_t roleBattleType)
{
    if (const auto screen = LobbyScreen::Current()) screen->RequestBattleList(type, roleBattleType);
    // Raised with or without a screen, so listeners hear of the step either way.
    OnEnterSelectBattle.Raise();
}

void GameLobbyManager::LeaveSelectBattle(bool isShowCardMenu)
{
    const auto screen = LobbyScreen::Current();
    if (screen && isShowCardMenu) screen->UpdateCardMenuData();
    if (screen) screen->RequestDoingBattleCopy();
    OnLeaveSelectBattle.Raise();
}

// --- The role

void GameLobbyManager::RequestSynRoleInfo()
{
    GameUtils::SynPlayerGem(); // all that the lobby knows of the role comes with the purse
}

void GameLobbyManager::ChangeRoleName(const std::string& name)
{
    // The name is held in two places, and both change before the signal, or a listener could read
    // the old one.
    RoleData->_roleName = name;
    EnterBattleData->_userName = name;
    OnChangeRoleName.Raise();
    if (const auto screen = LobbyScreen::Current()) screen->UpdateRoleInfo();
}

// --- Answers to what other players propose

void GameLobbyManager::AcceptMeetBattle(int64_t pushMsgId)
{
    LobbyRequest<LobbyMeetbattleAcceptChallengeReq>({.id = pushMsgId});
}

void GameLobbyManager::RefuseMeetBattle(int64_t pushMsgId)
{
    LobbyRequest<LobbyMeetbattleRefuseChallengeReq>({.id = pushMsgId});
}

void GameLobbyManager::HandleInviteGang(bool isAccept, int64_t pushMsgId)
{
    LobbyRequest<LobbyHandleGangInviteReq>({.id = pushMsgId, .agree = isAccept});
}

void GameLobbyManager::ApplyJoinRoom(int32_t battlePrototypeID)
{
    // The callback is empty because the listener added in Start, OnLobbyJoinRoomRep, takes the
    // reply.
    Ask<LobbyJoinRoomReq, LobbyJoinRoomRep>(this, {.battlePrototypeId = battlePrototypeID}, [](const auto&) {});
}

void GameLobbyManager::OnLobbyJoinRoomRep(const LobbyJoinRoomRep::Data& reply)
{
    if (reply.resultCode != 0) return; // Ask has told it
    if (const auto screen = LobbyScreen::Current()) screen->ShowRoom(reply);
}

// --- After a battle

void GameLobbyManager::ReceiveBattleReward(const LobbyBattlecopyBean& bean, std::function<void()> callback)
{
    // Only one callback is kept: a second call before the reward is collected replaces the first,
    // which then never runs.
    _recieveBattleRewardCB = std::move(callback);
    UIManager::Instance()->OpenPanel("PanelBattlefieldResultMain", bean.id);
    // The next time the role sees this battlefield with new eyes.
    GameUtils::IsFirstEnterBattle(bean.battleId, true);
}

void GameLobbyManager::OnLobbyCollectBattlefiledRewardRes(const LobbyCollectBattlefiledRewardRes::Data& reply)
{
    // A failure leaves the callback in place, so a later success still runs it.
    if (reply.retCode != 0) return;
    // Taken out before it runs, so it is called once and may itself store a new one. If none was
    // stored, the role's battles are asked for instead.
    if (const auto collected = std::exchange(_recieveBattleRewardCB, nullptr))
        collected();
    else if (const auto screen = LobbyScreen::Current())
        screen->RequestDoingBattleCopy();
}
