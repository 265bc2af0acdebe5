/*
 * Holds the buffs in force and shows on the map when one begins to work. Entering the world sends
 * a request; the reply replaces the whole list and raises Changed for whoever draws it. A notice
 * that a buff became active leaves the list alone and starts a routine, which lets the map object
 * speak and then sets an effect on it.
 */
#include "client/battle/view/BattleBuffManager.h"

#include "client/battle/objects/ActorManager.h"
#include "client/battle/view/PanelHudText.h"
#include "client/battle/view/effects/PlaceEffect.h"
#include "client/core/ConfigSets.h"
#include "client/session/player/PlayerManager.h"
#include "client/session/scenes/Game.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/skill.h"

#include <algorithm>

COMPONENT(BattleBuffManager);

Ref<BattleBuffManager> BattleBuffManager::_instance;

void BattleBuffManager::OnCreate()
{
    _instance = this;
    Game::OnEnterWorld.Add(this, &BattleBuffManager::RequestBuffs); // also after a reconnect
    SocketWorker::AddProtListener<BattlefieldBuffListRep>(this, &BattleBuffManager::OnBattlefieldBuffListRep);
    SocketWorker::AddProtListener<NotifyBuffActive>(this, &BattleBuffManager::OnNotifyBuffActive);
}

void BattleBuffManager::RequestBuffs()
{
    AskQuietly<BattlefieldBuffListReq, BattlefieldBuffListRep>(this, {.roleId = PlayerManager::MainPlayer()._id});
}

void BattleBuffManager::OnBattlefieldBuffListRep(const BattlefieldBuffListRep::Data& reply)
{
    constexpr int32_t Hidden = 2; // one that is no news to anybody
    _buffs.clear();
    for (const auto& buff : reply.buffIds)
        if (buff->buffId != Hidden && Config<TBuff>().buffMap.Get(buff->buffId)) _buffs.push_back(*buff);
    // The sort is stable, so buffs with the same startTime keep the order of the reply: 5, 9, 5
    // becomes 9, 5, 5 with the first 5 still ahead.
    std::ranges::stable_sort(_buffs, std::greater(), &BattlefieldBuffInfo::startTime);
    Changed.Raise();
}

// From afar single objects are too small for it.
void BattleBuffManager::OnNotifyBuffActive(const NotifyBuffActive::Data& notice)
{
    constexpr int32_t LastLayer = 1;
    if (ActorManager::LayerIndex() <= LastLayer) StartRoutine(StartOfficerSkill(notice.objId, notice.buffId));
}

Routine BattleBuffManager::StartOfficerSkill(MapObjId id, int32_t buffId)
{
    const Ref<Actor> actor = ActorManager::Instance()->TryGetActor(id);
    const Buff* buff = Config<TBuff>().buffMap.Get(buffId);
    if (!actor || !buff) co_return;
    if (const std::string line = buff->talk(); !line.empty()) {
        PanelHudText::ShowText(&actor->Owner(), line);
        co_await Seconds(1);
    }
    // The actor is tested again because it may have gone during the second of speech; a buff
    // without a line gets here at once.
    if (actor && buff->display == 0 && !buff->_effact.empty())
        PlaceEffect("Effect", buff->_effact, actor->TransformPos());
}
