#include "client/battle/view/BattleBuffManager.h"

#include "client/battle/objects/ActorManager.h"
#include "client/battle/view/PanelHudText.h"
#include "client/battle/view/effects/PlaceEffect.h"
#include "client/core/ConfigSets.h"
#include "client/core/network/SocketWorker.h"
#include "config/tables/skill.h"

COMPONENT(BattleBuffManager);

void BattleBuffManager::OnCreate()
{
    SocketWorker::AddProtListener<NotifyBuffActive>(this, &BattleBuffManager::OnNotifyBuffActive);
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
    if (actor && buff->display == 0 && !buff->_effact.empty())
        PlaceEffect("Effect", buff->_effact, actor->TransformPos());
}
