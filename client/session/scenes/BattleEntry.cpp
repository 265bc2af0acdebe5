/*
 * Takes the player from the lobby to the loading of a battle's scene. A battle comes in as an
 * instance number, which the lobby may have to resolve, or as a full description; both ways meet
 * in EnterBattleScene, which fills Session::EnterBattleData. A first connection to the battle
 * server then serves to ask where the map is, and the scene is loaded once its assets are there.
 * BattleCopyBean, _wanted and _step carry the state between a request and its reply.
 */
#include "client/session/scenes/BattleEntry.h"

#include "client/core/Session.h"
#include "client/core/loading/ResourceLoader.h"
#include "client/core/texts/Localization.h"
#include "client/session/battlefield/CurrentBattle.h"
#include "client/session/battlefield/GameDataManager.h"
#include "client/session/player/LobbyScreen.h"
#include "client/session/scenes/Game.h"
#include "client/session/scenes/Logo.h"
#include "client/session/scenes/Scenes.h"
#include "client/ui/boxes/Confirm.h"
#include "client/ui/waiting/Ask.h"
#include "client/ui/waiting/ErrCodeManager.h"
#include "config/tables/Lists.h"
#include "engine/Log.h"
#include "engine/Scene.h"
#include "protocol/messages/lobby/policy_notice.h"

#include <fmt/format.h>

#include <algorithm>

Ref<BattleEntry> BattleEntry::_instance;

void BattleEntry::OnCreate()
{
    _instance = this;
    SocketWorker::AddProtListener<EnterBattlecopyRep>(this, &BattleEntry::OnEnterBattlecopyRep);
    SocketWorker::AddProtListener<MapDataURLRep>(this, &BattleEntry::OnMapDataURLRep);
}

// Both numbers have to match an entry of the lobby's list: the same id with another battleId
// doesn't count. Without a lobby or a list the answer is false.
bool BattleEntry::CheckIsInBattle(const LobbyBattlecopyBean& bean)
{
    const auto lobby = LobbyScreen::Current();
    const auto battles = lobby ? lobby->GetBattleListData() : nullptr;
    return battles && std::ranges::any_of(battles->battlecopyList, [&](const Shared<LobbyBattlecopyBean>& each) {
               return each->id == bean.id && each->battleId == bean.battleId &&
                      (each->state == LobbyBattlecopyBean::Open || each->state == LobbyBattlecopyBean::Playing);
           });
}

void BattleEntry::RequestEnterBattle(int32_t id)
{
    using enum LobbyScreen::BattleButton;
    // The lobby's two battles may be null, as may BattleCopyBean, so the loop tests each pointer.
    // BattleCopyBean stands first and wins if several have the wanted id.
    std::vector<Shared<LobbyBattlecopyBean>> known{BattleCopyBean};
    if (const auto lobby = LobbyScreen::Current())
        known.insert(known.end(), {lobby->GetBattleState(RoleBattle), lobby->GetBattleState(GangBattle)});
    for (const auto& battle : known)
        if (battle && battle->id == id && CheckIsInBattle(*battle)) return EnterBattleScene(*battle);
    // Kept for OfferToLeaveBattle, which needs the number when the reply says that the battle is
    // over.
    _wanted = id;
    // The handler is empty because the listener added in OnCreate deals with the reply.
    Ask<EnterBattlecopyReq, EnterBattlecopyRep>(this, {.id = id}, [](const auto&) {});
}

void BattleEntry::OnEnterBattlecopyRep(const EnterBattlecopyRep::Data& reply)
{
    // Taken out before the errors are looked at, so a refused entry uses it up too and the next
    // reply can't enter an old battle.
    const auto pending = std::exchange(BattleCopyBean, nullptr);
    if (reply.errCode == ErrCodeManager::BattleOver) return OfferToLeaveBattle();
    if (reply.errCode != 0) return ErrCodeManager::ShowServerError(reply.errCode);
    if (pending) return EnterBattleScene(*pending);

    const std::vector<std::string> address = config::Split(reply._addr, ':');
    // Exactly two parts are accepted, host and port: a text without a colon gives one part and
    // ends here.
    if (address.size() != 2) return engine::Log::Error("GM enter battle {0} faild,addr:{1},", reply.id, reply._addr);
    EnterBattleScene({.id = reply.id, .battleId = reply.battleId, ._ip = address[0], ._port = address[1]});
}

// The lobby still counts the role among the players of a battle that has ended.
void BattleEntry::OfferToLeaveBattle()
{
    DeleteRoleDirtyDoingBattleReq::Data request{.sceneId = _wanted};
    const auto lobby = LobbyScreen::Current();
    if (const auto battles = lobby ? lobby->GetBattleListData() : nullptr)
        for (const auto& battle : battles->battlecopyList)
            if (battle->id == _wanted) request.battleId = battle->battleId;
    // The request is captured by value, since the button may be pressed after this function has
    // returned. If the battle wasn't in the list, its battleId is still the default.
    Tell("ERROR", Localization::GetErrMsg(ErrCodeManager::BattleOver), "SETTING_EXIT_BATTLE", [request] {
        LobbyRequest<DeleteRoleDirtyDoingBattleReq>(request);
        Logo::Reload();
    });
}

void BattleEntry::EnterBattleScene(const LobbyBattlecopyBean& bean)
{
    // Nothing leads anywhere else meanwhile, the start screen neither.
    UIManager::Instance()->RemoveAllPopPanel();
    UIManager::Instance()->ShowLoadingBkg();
    OnLeave.Raise();
    Session::EnterBattleData->_ip = fmt::format("{}:{}", bean._ip, bean._port);
    Session::EnterBattleData->startTime = bean.startTime;
    Session::EnterBattleData->id = bean.id;
    Session::EnterBattleData->battleId = bean.battleId;
    // The test looks at the bean's own _ip. The joined text is no use for it: an empty host with
    // port 80 gives ":80", which isn't empty.
    if (bean._ip.empty() || bean.id == 0 || bean.battleId == 0) {
        engine::Log::Warning("error battle ip {0} battle id {1}", Session::EnterBattleData->_ip, bean.battleId);
        return Logo::Reload();
    }
    Game::ShowEntry(0);
    GameDataManager::SetBattleInstanceId(bean.id);
    // Stays false until Game::TryEnterWorld has really entered the world.
    GameDataManager::SetIsInBattle(false);
    SocketWorker::Instance()->ConnectBattleField(Session::EnterBattleData->_ip);
    StartRoutine(RequestMapData());
}

Routine BattleEntry::RequestMapData()
{
    _step = Waiting(UIWaitingEndType::EnterBattle);
    // With Session::IsTeachBattle set there is no connection to wait for.
    co_await Until([] { return Session::IsTeachBattle || SocketWorker::Instance()->BattleConnected(); });
    SocketWorker::Instance()->SendProtocol<MapDataURLReq>({.battlefieldId = CurrentBattle::Id()});
}

void BattleEntry::OnMapDataURLRep(const MapDataURLRep::Data& reply)
{
    // Ends the waiting and tells whether there was any: a second reply finds _step empty and
    // doesn't load again.
    if (!std::exchange(_step, {})) return;
    // The battle's scene opens a line of its own. How long the map takes is nothing to this one.
    SocketWorker::Instance()->DisconnectBattleField();
    // Loading may outlast this component, so the callback holds a Ref and tests it before use.
    ResourceLoader::LoadBattleAssets(reply._urlPrefix, CurrentBattle::Id(), [self = Ref(this)](bool loaded) {
        if (!self) return;
        if (!loaded) return self->OnStay.Raise();
        UIManager::Instance()->ShowLoadingBkg();
        Scene::Load(Scenes::Battle);
    });
}

// --- Back into a battle

void BattleEntry::HandleMeetBattle(bool isAccept, int64_t battleInstanceId)
{
    // A lobby may answer a refusal in the same way.
    if (!isAccept) return LobbyRequest<LobbyHandleMeetBattleReq>({.instanceId = battleInstanceId, .join = false});
    Ask<LobbyHandleMeetBattleReq, LobbyHandleMeetBattleRep>(this, {.instanceId = battleInstanceId, .join = true},
                                                            &BattleEntry::OnLobbyHandleMeetBattleRep);
}

void BattleEntry::GoBack()
{
    _step = Waiting(UIWaitingEndType::Login);
    HandleMeetBattle(true, GameDataManager::BattleInstanceId());
}

void BattleEntry::OnLobbyHandleMeetBattleRep(const LobbyHandleMeetBattleRep::Data& reply)
{
    // Set before the branch, because RequestEnterBattle looks at it first and OnEnterBattlecopyRep
    // enters it in place of the reply's address.
    BattleCopyBean = Share(reply.battleDetail);
    if (GameDataManager::IsInBattle())
        EnterBattleScene(reply.battleDetail);
    else
        RequestEnterBattle(reply.battleDetail.id);
}
