/*
 * Keeps the ranks of a battle and passes on what appears on its map. Entering the world sets
 * _first; the next city list clears it and sends the requests for ranks and refresh points. The
 * rank answer is stored and its remaining time counted down locally, with a signal at each change.
 * Refresh points and policy effects are looked up in the config tables before the battle scene
 * shows them.
 */
#include "client/session/scenes/GameManager.h"

#include "client/core/ConfigSets.h"
#include "client/core/Session.h"
#include "client/core/network/SocketWorker.h"
#include "client/session/battlefield/BattleScene.h"
#include "client/session/battlefield/CurrentBattle.h"
#include "client/session/scenes/Game.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/Lists.h"
#include "config/tables/policy.h"
#include "config/tables/territory.h"
#include "engine/Log.h"
#include "engine/object/Object.h"

#include <algorithm>

COMPONENT(GameManager);

static constexpr int32_t CountdownSeconds = 30;

Ref<GameManager> GameManager::_instance;

void GameManager::OnCreate()
{
    _instance = this;
    SocketWorker::AddProtListener<SynCityList>(this, &GameManager::OnSynCityList);
    SocketWorker::AddProtListener<LogicRankRep>(this, &GameManager::OnLogicRankRep);
    SocketWorker::AddProtListener<NotifyCanDeclareWin>(this, &GameManager::OnNotifyCanDeclareWin);
    SocketWorker::AddProtListener<PolicyShowEffectRes>(this, &GameManager::OnPolicyShowEffectRes);
    SocketWorker::AddProtListener<SceneNpcRefreshInfoRes>(this, &GameManager::OnSceneNpcRefreshInfoRes);
    // The cities come anew after a reconnect, and with them it is time to ask. Nobody has told meanwhile what changed.
    Game::OnEnterWorld.Add(this, [this] {
        // Sets the flag for the next city list. OnSilence is called only if an earlier list had
        // already cleared it.
        if (!std::exchange(_first, true)) UIManager::Instance()->OnSilence({});
    });
}

void GameManager::OnSynCityList(const SynCityList::Data&)
{
    // Later lists find the flag cleared and stop here, so the requests go out once for each entry
    // into the world.
    if (!std::exchange(_first, false)) return;
    RequestLogicRank();
    RequestSceneNpcRefreshInfo();
}

// --- Ranks

void GameManager::RequestLogicRank()
{
    AskQuietly<LogicRankReq, LogicRankRep>(this);
}

// Who leads is no longer settled.
void GameManager::OnNotifyCanDeclareWin(const NotifyCanDeclareWin::Data& notice)
{
    if (notice.notifyType == NotifyCanDeclareWin::NOTIFY_CLOSE) RequestLogicRank();
}

void GameManager::OnLogicRankRep(const LogicRankRep::Data& reply)
{
    _rankData = reply;
    // The old countdown stops first, or two of them would both take time off the same data.
    _countdown.Stop();
    _countdown = Every(0, CountdownSeconds, [this] {
        // In milliseconds and never below 0: 45,000 becomes 15,000, then 0.
        _rankData.leftTime = std::max<int64_t>(_rankData.leftTime - CountdownSeconds * 1000, 0);
        OnSynLogicRankData.Raise();
    });
}

void GameManager::SetRankData(int32_t myRank, int32_t gangRank)
{
    // Unchanged ranks raise no signal, which spares the listeners a needless update.
    if (myRank == _rankData.roleRank && gangRank == _rankData.gangRank) return;
    _rankData.roleRank = myRank;
    _rankData.gangRank = gangRank;
    OnSynLogicRankData.Raise();
}

// --- What appears on the map

void GameManager::RequestSceneNpcRefreshInfo()
{
    SocketWorker::Instance()->SendProtocol<SceneNpcRefreshInfoReq>({});
}

void GameManager::OnSceneNpcRefreshInfoRes(const SceneNpcRefreshInfoRes::Data& reply)
{
    for (const auto& point : reply.npcRefreshList) {
        const NpcRefresh* row = Config<TNpcRefresh>().Get({point->id, CurrentBattle::Id()});
        // "120|45" gives the place 120, 45; any other count of numbers is no place.
        const std::vector<int32_t> place = config::ReadInts(point->_bornPos, '|');
        // One that is gone needs no place.
        const bool isGone = point->refreshTime == -1, hasPlace = place.size() == 2;
        // Left out are points without a row for this battle, those whose row doesn't have them
        // displayed, and live ones without a place. A gone point passes with a default position.
        if (!row || row->displayOnScene != 1 || (!isGone && !hasPlace)) continue;
        Vector2D position;
        if (hasPlace) position = {static_cast<float>(place[0]), static_cast<float>(place[1])};
        BattleScene::Current().ShowRefreshPoint(point->id, position, point->refreshTime);
    }
}

void GameManager::OnPolicyShowEffectRes(const PolicyShowEffectRes::Data& effect)
{
    const auto& policies = Config<TPolicy>()._data;
    const auto policy = std::ranges::find(policies, effect.policyId, &Policy::id);
    // An unknown policy is logged and none of its targets is touched.
    if (policy == policies.end())
        return engine::Log::Error("can't find the policy,id:{0},level{1}", effect.policyId, effect.policyLevel);
    for (const MapObjId& target : effect.targetId)
        BattleScene::Current().ShowPolicyEffect(target, *policy);
}
