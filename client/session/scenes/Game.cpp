/*
 * Runs the client's side of a battle from the scene's creation to the result or the return to the
 * lobby. Connecting brings a Challenge, which is answered with Session::EnterBattleData, so that
 * has to be filled beforehand. Role, view and two kinds of relations then arrive in any order, and
 * TryEnterWorld enters once all four are known. Meanwhile a polling routine keeps the lobby's
 * session in step. ReLogin repeats the path with a new login, and shares the flags, the timer and
 * the routines with the first entry.
 */
#include "client/session/scenes/Game.h"

#include "client/core/ConfigSets.h"
#include "client/core/Session.h"
#include "client/core/network/SocketWorker.h"
#include "client/core/texts/Localization.h"
#include "client/session/battlefield/BattleScene.h"
#include "client/session/battlefield/BattleSkills.h"
#include "client/session/battlefield/BattlefieldSwitches.h"
#include "client/session/battlefield/GameDataManager.h"
#include "client/session/login/LobbySession.h"
#include "client/session/login/LogoGateway.h"
#include "client/session/player/PlayerManager.h"
#include "client/session/player/Reminders.h"
#include "client/session/reports/Monitor.h"
#include "client/session/scenes/BattleOpening.h"
#include "client/session/scenes/GameManager.h"
#include "client/session/scenes/Logo.h"
#include "client/ui/AudioManager.h"
#include "client/ui/panels/UIManager.h"
#include "client/ui/waiting/PanelResourceLoading.h"
#include "client/ui/waiting/Waiting.h"
#include "config/tables/weapon.h"
#include "engine/Log.h"
#include "engine/device/Device.h"
#include "engine/text/SmallLetters.h"
#include "protocol/messages/lobby/gang_join.h"
#include "protocol/messages/ls/battlefield_vote.h"
#include "protocol/messages/ls/gang_member.h"

COMPONENT(Game);

// In seconds, for the first entry and for ReLogin alike.
static constexpr double LongestEntry = 30;

Ref<Game> Game::_instance;
Signal<> Game::OnEnterWorld;

void Game::OnCreate()
{
    _instance = this;
    Session::Battle = this;
    AudioManager::Instance()->EnterBattle();
    // Undone by the call with 0 in OnDestroy; without that, this battlefield's effects would
    // remain in the weapon table after the battle.
    UseWeaponsOf(CurrentBattle::Id());
    // Too much for the oldest tablets.
    _showTopLayer = engine::SmallLetters(engine::Device::Model()).find("ipad2") == std::string::npos;
    Monitor::FreshPlayerLoginDetail(FreshPlayerOp::FirstOpenGame);
    _logoGateway = Owner().Add<LogoGateway>();
    Owner().Add<GameManager>();
    Owner().Add<BattleSkills>();
    Owner().Add<BattleOpening>();
}

void Game::OnDestroy()
{
    UIManager::Instance()->ClearCache();
    AudioManager::Instance()->LevelBattle();
    UseWeaponsOf(0);
}

// A battlefield may change what weapons can do. 0: none does.
void Game::UseWeaponsOf(int32_t battlefield)
{
    // Config hands the table out as const, yet it is changed in place, so whoever reads weapons
    // from it sees the battlefield's values.
    auto& weapons = const_cast<TCombatWeaponInfo&>(Config<TCombatWeaponInfo>());
    weapons.EnterBattlefield(battlefield, Config<TWeaponMapEffect>());
}

void Game::Start()
{
    // The listeners come before the connections, so that no early message is missed.
    Listen();
    StartRoutine(Connect());
}

void Game::Listen()
{
    PlayerManager::Instance()->OnInitialized.Add(this, &Game::OnSynRoleInfo);
    SocketWorker::AddProtListener<Challenge>(this, &Game::OnChallenge);
    SocketWorker::AddProtListener<SynRelationship>(this, &Game::OnSynRelationship);
    SocketWorker::AddProtListener<SynGangRelationship>(this, &Game::OnSynGangRelationship);
    SocketWorker::AddProtListener<SynRoleView>(this, &Game::OnSynRoleView);
    SocketWorker::AddProtListener<NotifyBattlefieldClose>(this, &Game::OnNotifyBattlefieldClose);
    SocketWorker::AddProtListener<LobbySynPoolRep>(this, &Game::OnLobbySynPoolRep);
    SocketWorker::AddProtListener<LobbyRequestRes>(this, &Game::OnLobbyRequestRes);
    SocketWorker::AddProtListener<EnterBattleFromLobbyRep>(this, &Game::OnEnterBattleFromLobbyRep);
    SocketWorker::AddProtListener<AreaCheckAndJoinRep>(this, &Game::OnAreaCheckAndJoinRep);
    SocketWorker::AddProtListener<LobbyLoginRep>(this, &Game::OnLobbyLoginRep);
}

static void TellOfNoAnswer()
{
    UIManager::Instance()->ShowConnectionError("ConnectError_WaitingTimeOut");
}

Routine Game::Connect()
{
    if (Session::IsTeachBattle) co_return;
    const auto network = SocketWorker::Instance();
    const std::string role = std::to_string(Session::RoleId());
    network->ConnectLobby(role);
    // An account that was bound since the login has none of its own yet.
    if (const std::string loop = GameDataManager::LoopServerIp(); !loop.empty())
        network->ConnectLobbySync(loop, GameDataManager::LoopServerPort(), role);
    co_await NextFrame();

    engine::Log::Info("Connecting battle server at {0}", Session::EnterBattleData->_ip);
    network->ConnectBattleField(Session::EnterBattleData->_ip);
    ShowEntry(0);
    // Stopped by the player's view or by a refusal; otherwise the player is told that the server
    // doesn't answer.
    _tooLate = After(LongestEntry, TellOfNoAnswer);
    _lobbySyncPool = StartRoutine(LobbySyncPoolData());
    Monitor::EnterGameScene();
}

// --- Into the world

// After a reconnect there is no loading screen.
void Game::ShowEntry(float done)
{
    const auto loading = UIManager::Instance()->GetPanelResourceLoading();
    if (!loading || !loading->IsShowingBg()) return;
    // Zero starts the bar afresh with its label. TryEnterWorld passes at least 0.2, so its calls
    // just move the limit.
    if (done == 0) {
        loading->ShowProgress();
        loading->Begin(1);
        loading->Label(Localization::Get("BATTLE_ENTERING"));
    }
    loading->SetPercentLimit(done);
}

// The server greets each new connection with one.
void Game::OnChallenge(const Challenge::Data&)
{
    SocketWorker::Instance()->SendProtocol<EnterBattleFromLobbyReq>(*Session::EnterBattleData);
}

void Game::OnEnterBattleFromLobbyRep(const EnterBattleFromLobbyRep::Data& reply)
{
    SetFirstPlayerCreateCityTime(reply.firstPlayerCreateCityTime);
    if (reply.retCode == 0) return;
    // The player is told why, and nothing more is to be waited for.
    _tooLate.Stop();
    _waiting = {};
}

void Game::OnSynRoleInfo()
{
    _synRoleInfoOk = true;
    TryEnterWorld();
}

void Game::OnSynRelationship(const SynRelationship::Data&)
{
    _synRelationsOk = true;
    TryEnterWorld();
}

void Game::OnSynGangRelationship(const SynGangRelationship::Data&)
{
    _synGangRelationsOk = true;
    TryEnterWorld();
}

void Game::OnSynRoleView(const SynRoleView::Data& view)
{
    // From here on IsMapKnown is true, even while the ground is still being laid.
    _mapId = view.mapId;
    BattleScene::Current().SetViewParam(view.view);
    // How long a slow device lays the ground says nothing about the server.
    _tooLate.Stop();
    // An earlier view may still be waiting for its ground. Stopping it leaves one routine to set
    // the flag.
    _viewing.Stop();
    _viewing = StartRoutine(CheckSynRoleView());
}

Routine Game::CheckSynRoleView()
{
    co_await NextFrame();
    co_await Until([] { return BattleScene::Current().IsTerrainIdle(); });
    _synRoleViewOk = true;
    TryEnterWorld();
}

// After a reconnect the next view is enough, and the one thing that counts: role and relations are known.
void Game::TryEnterWorld()
{
    // Each flag counts as 0 or 1. With three known the bar stands at (1 + 3) / 5 = 0.8, with four
    // at 1. The first fifth stands for the connection.
    const int known = _synRoleInfoOk + _synRoleViewOk + _synRelationsOk + _synGangRelationsOk;
    ShowEntry((1.0f + known) / 5);
    // Relations and roles may be told again during the battle; IsEnterWorld keeps that from
    // entering twice.
    if (IsEnterWorld || known < 4) return;
    SocketWorker::Instance()->SendProtocol<EnterWorld>({.view = BattleScene::Current().GetViewParam()});
    // Listeners run while IsEnterWorld is still false.
    OnEnterWorld.Raise();
    IsEnterWorld = true;
    GameDataManager::SetIsInBattle(true);
    GameDataManager::SetTryEnterTime(0);
    PlayerManager::Instance()->StartCheckSynCityList();
}

void Game::CreateMainUI()
{
    // BattleOpening calls this for each city list, so a screen that is already open has to be left
    // alone.
    if (_hud) return;
    BattleSkills::Instance()->RequestResearchedBattleTechs();
    _hud = UIManager::Instance()->AddSceneUI("PanelCharacterHead", {}, ui::Host::Space::Screen);
    if (const auto loading = UIManager::Instance()->GetPanelResourceLoading()) loading->HideProgress();
    // The loading background goes here and not in TryEnterWorld: it covers the scene until the
    // main screen exists.
    UIManager::Instance()->HideLoadingBkg();
}

void Game::OnAreaCheckAndJoinRep(const AreaCheckAndJoinRep::Data& reply)
{
    BattleScene::Current().LookAtLogicPos(reply.pos);
}

// --- The lobby's session goes on

Routine Game::LobbySyncPoolData()
{
    constexpr double PollSeconds = 15;
    for (;;) {
        // Sent before the pause, so the first request leaves at once. The loop has no end of its
        // own; ReLogin stops it through _lobbySyncPool.
        SocketWorker::Instance()->SendHttpSync<LobbySynPoolReq>(
            {.roleId = Session::RoleId(), ._sessionId = Session::SessionId});
        co_await Seconds(PollSeconds);
    }
}

void Game::OnLobbySynPoolRep(const LobbySynPoolRep::Data& reply)
{
    // A reply that doesn't belong to the current session leads to a new login, and its reminders
    // are not taken.
    if (!LobbySession::IsOfSession(reply)) return LobbySession::ReLoginForError("ConnectError_LobbySessionErr");
    Reminders::TakeReminders(reply);
}

// The battle server learns of the new alliance.
void Game::OnLobbyRequestRes(const LobbyRequestRes::Data& result)
{
    if (result.ret == 0 && result.reqType == LobbyHandleGangInviteReq::PROTOCOL_TYPE)
        SocketWorker::Instance()->SendProtocol<UpdateGangInfoReq>({});
}

// The member pointers are template arguments, and the fold makes one assignment of each. A further
// field is copied by adding it to the list at the call.
template <auto... fields>
static void Copy(const LobbyLoginRep::Data& from, LobbyLoginRep::Data& to)
{
    ((to.*fields = from.*fields), ...);
}

void Game::OnLobbyLoginRep(const Shared<LobbyLoginRep::Data>& reply)
{
    // A failed login leaves _data null, so ReLogin goes on waiting until its timer reloads the
    // start.
    if (reply->retCode != LobbyLoginRep::SUCCESS) return;
    LobbySession::InitLobbyData(*reply);
    // The role itself stays as it was last told.
    using Login = LobbyLoginRep::Data;
    Copy<&Login::isRestart, &Login::timeoutRetrys, &Login::totalPayDollor, &Login::hornCnt, &Login::isGM,
         &Login::registerTime, &Login::isCheckServer, &Login::_payServer, &Login::_headId, &Login::activeMedals,
         &Login::headFrame, &Login::battleIds, &Login::chatMsgBgId>(*reply, *Session::RoleData);
    // This is what ReLogin waits for, set after the session's data has been renewed.
    _data = reply;
}

// --- Back after a lost connection

Routine Game::ReLogin()
{
    if (Session::IsTeachBattle) co_return;
    _tooLate.Stop();
    // StopRoutines also ends ReLogin itself, which would otherwise stay suspended in one of its
    // waits.
    _tooLate = After(LongestEntry, [this] {
        StopRoutines(); // and nobody waits any more
        _waiting = {};
        Logo::Reload();
    });
    _waiting = Waiting(UIWaitingEndType::Login);
    // What was asked before the new login is not heard after it: neither the old battle's view nor the old session.
    _lobbySyncPool.Stop();
    _viewing.Stop();
    SocketWorker::Instance()->DisConnectAll();
    // The other three flags stay. If they were set, known falls from 4 to 3 and the next view
    // alone completes the entry.
    IsEnterWorld = _synRoleViewOk = false;
    // Without this, the data of an earlier return would satisfy the wait below before the new
    // login is answered.
    _data = nullptr;
    PlayerInfo& player = PlayerManager::MainPlayer();
    player.setDiamond(0);
    player._crystal = player._curPolicyPoint = 0;

    engine::Log::Info("Re-Connecting battle server at {0}", Session::EnterBattleData->_ip);
    co_await _logoGateway->Query();
    if (_logoGateway->IsGatewayStoped) {
        Logo::Reload();
        co_return;
    }
    LobbySession::RequestLogin(Session::RoleId(), {});
    co_await Until([this] { return bool(_data); });
    _lobbySyncPool = StartRoutine(LobbySyncPoolData());
    // The new connection brings another Challenge, and OnChallenge sends the same entry data
    // again.
    SocketWorker::Instance()->ConnectBattleField(Session::EnterBattleData->_ip);
    co_await Until([this] { return IsEnterWorld; });
    _waiting = {};
    SocketWorker::Instance()->SendProtocol<CheckMyVoteBoxStateReq>({});
}

// --- Out

void Game::OnNotifyBattlefieldClose(const Shared<NotifyBattlefieldClose::Data>& notice)
{
    SocketWorker::Instance()->LeaveBattle();
    StartRoutine(WaitAndShowBattleResult(notice));
}

// The notice is taken by value: a reference could dangle once the routine has been suspended and
// the caller has returned.
Routine Game::WaitAndShowBattleResult(Shared<NotifyBattlefieldClose::Data> notice)
{
    co_await NextFrame();
    // The result waits for a running trip to finish, so that its panel doesn't open over it.
    co_await Until([] { return !BattleScene::Current().IsPlayingTrip(); });
    GameUtils::RefreshFirstEnterBattleState(true);
    UIManager::Instance()->OpenPanel("PanelBattlefieldResultMain", notice);
}

void Game::ReturnLobby()
{
    // These are set before the reload, so that the start already finds the battle left.
    LobbySession::BackFromeBattle = true;
    GameDataManager::SetIsInBattle(false);
    SetFirstPlayerCreateCityTime(0);
    Logo::Reload();
}
