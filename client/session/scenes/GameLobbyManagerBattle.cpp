// The roads from the lobby into a battlefield.

#include "client/core/loading/ResourceLoader.h"
#include "client/core/texts/Localization.h"
#include "client/session/CommonInfoManager.h"
#include "client/session/battlefield/BattlefieldSwitches.h"
#include "client/session/battlefield/GameDataManager.h"
#include "client/session/player/LobbyRequest.h"
#include "client/session/scenes/Game.h"
#include "client/session/scenes/GameLobbyManager.h"
#include "client/session/scenes/Logo.h"
#include "client/session/scenes/Scenes.h"
#include "client/ui/waiting/Ask.h"
#include "client/ui/waiting/ErrCodeManager.h"
#include "config/tables/Lists.h"
#include "engine/Log.h"
#include "engine/Scene.h"
#include "protocol/messages/lobby/gang_battle.h"
#include "protocol/messages/lobby/gang_join.h"
#include "protocol/messages/lobby/policy_notice.h"

#include <fmt/format.h>

// Serves twice: as the error code that leads to the offer to leave, and as the key of the text
// shown there.
static constexpr int32_t BattleOver = 292;

// Answers from the battle list the screen already holds, without asking the server; no screen or
// no list means false. Both ids must match and the state must be Open or Playing, so the same id
// with another battleId doesn't count.
bool GameLobbyManager::CheckIsInBattle(const LobbyBattlecopyBean& bean) const
{
    const auto battles = _panelGameLobby ? _panelGameLobby->GetBattleListData() : nullptr;
    return battles && std::ranges::any_of(battles->battlecopyList, [&](const Shared<LobbyBattlecopyBean>& each) {
               return each->id == bean.id && each->battleId == bean.battleId &&
                      (each->state == LobbyBattlecopyBean::Open || each->state == LobbyBattlecopyBean::Playing);
           });
}

// Tries first what the client already knows: the pending battle, then the role's and the gang's on
// the screen. The first with this id that is also in the battle list is entered at once. Otherwise
// the server is asked, and OnEnterBattlecopyRep goes on from its answer.
void GameLobbyManager::RequestEnterBattle(int32_t id)
{
    using enum LobbyScreen::BattleButton;
    // Entries may be null, for instance once OnEnterBattlecopyRep has taken BattleCopyBean, so the
    // loop checks each before reading its id.
    std::vector<Shared<LobbyBattlecopyBean>> known{BattleCopyBean};
    if (_panelGameLobby)
        known.insert(known.end(),
                     {_panelGameLobby->GetBattleState(RoleBattle), _panelGameLobby->GetBattleState(GangBattle)});
    for (const auto& battle : known)
        if (battle && battle->id == id && CheckIsInBattle(*battle)) return EnterBattleScene(*battle);
    LobbyRequestAndWait<EnterBattlecopyReq>({.id = id});
}

void GameLobbyManager::OnEnterBattlecopyRep(const EnterBattlecopyRep::Data& reply)
{
    UIManager::Instance()->EndWaiting();
    // Taken and cleared before the error checks, so that a refused entry leaves no pending battle
    // behind for a later request.
    const auto pending = std::exchange(BattleCopyBean, nullptr);
    // Has to come before the general error check, which would show the error but offer no way out
    // of the battle.
    if (reply.errCode == BattleOver) return OfferToLeaveBattle();
    if (reply.errCode != 0) return ErrCodeManager::ShowServerError(reply.errCode);
    // The pending battle brings its own address and start time, so the address in the reply is
    // read only without one.
    if (pending) return EnterBattleScene(*pending);

    // Exactly two parts are accepted: "host:8000" gives "host" and "8000", while "host" or "a:b:c"
    // is logged and nothing is entered.
    const std::vector<std::string> address = config::Split(reply._addr, ':');
    if (address.size() != 2) return engine::Log::Error("GM enter battle {0} faild,addr:{1},", reply.id, reply._addr);
    EnterBattleScene({.id = reply.id, .battleId = reply.battleId, ._ip = address[0], ._port = address[1]});
}

// The lobby still counts the role among the players of a battle that has ended.
void GameLobbyManager::OfferToLeaveBattle()
{
    UIManager::Instance()->ShowMessageBox(
        Localization::Get("ERROR"), Localization::GetErrMsg(BattleOver), Localization::Get("SETTING_EXIT_BATTLE"), {},
        [](int32_t index) {
            // Only index 0 leaves the battle; any other answer changes nothing.
            if (index != 0) return;
            LobbyRequest<DeleteRoleDirtyDoingBattleReq>(
                {.battleId = EnterBattleData->battleId, .sceneId = EnterBattleData->id});
            Logo::Reload();
        });
}

void GameLobbyManager::EnterBattleScene(const LobbyBattlecopyBean& bean)
{
    // Known battles, server replies and accepted meetings all come through here. While one entry
    // is running a second call is dropped; OnMapDataURLRep ends it.
    if (battleEntry.IsRunning()) return;
    battleEntry.Begin();
    UIManager::Instance()->ShowLoadingBkg();
    // The poll rests during the entry; StayInLobby starts it again if the battle's assets can't be
    // loaded.
    _lobbySyncPool.Stop();
    // An empty _ip with port 8000 still gives ":8000" here, which is why the check below looks at
    // bean._ip and not at this joined text.
    EnterBattleData->_ip = fmt::format("{}:{}", bean._ip, bean._port);
    EnterBattleData->startTime = bean.startTime;
    EnterBattleData->id = bean.id;
    EnterBattleData->battleId = bean.battleId;
    if (bean._ip.empty() || bean.id == 0 || bean.battleId == 0) {
        engine::Log::Warning("error battle ip {0} battle id {1}", EnterBattleData->_ip, bean.battleId);
        return Logo::Reload();
    }
    Game::ShowEntry(0);
    GameDataManager::SetBattleInstanceId(bean.id);
    GameDataManager::SetIsInBattle(false);
    // Only begins the connection; RequestMapData waits until it stands.
    SocketWorker::Instance()->ConnectBattleField(EnterBattleData->_ip);
    CommonInfoManager::Instance()->InitInternalAffarisBuildPads();
    StartRoutine(RequestMapData());
}

Routine GameLobbyManager::RequestMapData()
{
    ShowMainUI(false);
    UIManager::Instance()->BeginWaiting(UIWaitingEndType::EnterBattle, "ConnectError_WaitingTimeOut");
    // A teaching battle goes on without a connection. Any other waits for it, as the map request
    // would otherwise be sent before the battle server can be reached.
    co_await Until([] { return IsTeachBattle || SocketWorker::Instance()->BattleConnected(); });
    SocketWorker::Instance()->SendProtocol<MapDataURLReq>({.battlefieldId = EnterBattleData->battleId});
}

void GameLobbyManager::OnMapDataURLRep(const MapDataURLRep::Data& reply)
{
    // An answer that finds no entry to end, such as a second one, is dropped, so the assets aren't
    // loaded twice.
    if (!battleEntry.End()) return;
    UIManager::Instance()->EndWaiting();
    // Loading may finish after this object is gone, hence the Ref that is tested before use.
    // Success opens the battle scene, failure returns to the lobby.
    ResourceLoader::LoadBattleAssets(reply._urlPrefix, EnterBattleData->battleId, [self = Ref(this)](bool loaded) {
        if (self) loaded ? Scene::Load(Scenes::Battle) : self->StayInLobby();
    });
}

void GameLobbyManager::StayInLobby()
{
    // Takes back what EnterBattleScene began: the battle connection closes before the lobby's poll
    // starts again.
    SocketWorker::Instance()->DisconnectBattleField();
    _lobbySyncPool = StartRoutine(SyncPool());
    if (!_panelGameLobby) MakeMainScreen();
    OnEnterGameClick();
}

// --- Answers to what other players propose

void GameLobbyManager::HandleMeetBattle(bool isAccept, int64_t battleInstanceId)
{
    // The lobby answers a refusal in the same way.
    if (!isAccept) return LobbyRequest<LobbyHandleMeetBattleReq>({.instanceId = battleInstanceId, .join = false});
    // Only a yes needs a handler, because its answer carries the battle to enter.
    Ask<LobbyHandleMeetBattleReq, LobbyHandleMeetBattleRep>(this, {.instanceId = battleInstanceId, .join = true},
                                                            &GameLobbyManager::OnLobbyHandleMeetBattleRep);
}

void GameLobbyManager::OnLobbyHandleMeetBattleRep(const LobbyHandleMeetBattleRep::Data& reply)
{
    // Kept as the pending battle: RequestEnterBattle looks at it first, and if the server has to
    // be asked, OnEnterBattlecopyRep enters it on success.
    BattleCopyBean = Share(reply.battleDetail);
    // A client already in a battle goes over directly; one in the lobby takes the checks of
    // RequestEnterBattle first.
    if (GameDataManager::IsInBattle())
        EnterBattleScene(reply.battleDetail);
    else
        RequestEnterBattle(reply.battleDetail.id);
}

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
    // The reply is left to OnLobbyJoinRoomRep, so nothing is done in the callback.
    Ask<LobbyJoinRoomReq, LobbyJoinRoomRep>(this, {.battlePrototypeId = battlePrototypeID}, [](const auto&) {});
}

void GameLobbyManager::OnLobbyJoinRoomRep(const LobbyJoinRoomRep::Data& reply)
{
    if (reply.resultCode == 0 && _panelGameLobby) _panelGameLobby->ShowRoom(reply);
}

// --- After a battle

void GameLobbyManager::ReceiveBattleReward(const LobbyBattlecopyBean& bean, std::function<void()> callback)
{
    // Stored before the panel opens, so that a reward collected there finds its callback.
    _recieveBattleRewardCB = std::move(callback);
    UIManager::Instance()->OpenPanel("PanelBattlefieldResultMain", bean.id);
    // The next time the role sees this battlefield with new eyes.
    GameUtils::IsFirstEnterBattle(bean.battleId, true);
}

void GameLobbyManager::OnLobbyCollectBattlefiledRewardRes(const LobbyCollectBattlefiledRewardRes::Data& reply)
{
    if (reply.retCode != 0) return;
    // Swapped for null first, so the callback can call ReceiveBattleReward again without its new
    // callback being wiped.
    if (const auto collected = std::exchange(_recieveBattleRewardCB, nullptr))
        collected();
    else if (_panelGameLobby)
        _panelGameLobby->RequestDoingBattleCopy();
}
