/*
 * Answers what several building orders ask about a selected object: whether it is a facility, and
 * whether it is a ruin left in peace.
 */
#include "client/battle/commands/BuildingOrder.h"

#include "client/battle/objects/ActorManager.h"
#include "client/core/ConfigSets.h"
#include "client/session/battlefield/BattlefieldSwitches.h"
#include "client/ui/AudioManager.h"
#include "config/tables/army.h"

bool BuildingOrder::IsFacility(const PickInfo& pick)
{
    const auto* type = Config<TCombatArmyType>().armyTypeMap.Get(pick._armyType);
    // An army type missing from the config counts as no facility.
    return type && type->group == GameUtils::BattleFacilityGroupID;
}

bool BuildingOrder::IsQuietRuin(const PickInfo& pick)
{
    if (!IsOneOf(pick, {MapObjState::RUIN})) return false;
    // An actor on the map has the last word: a single running process makes the answer false. Only
    // without one does the pick's own state decide.
    if (const Ref<Actor> actor = ActorManager::Instance()->TryGetActor(pick._id))
        return actor->Attr().objAttr.curState.processes.empty();
    return !IsOneOf(pick, {MapObjState::Pacifying});
}

void BuildingOrder::PlaySound(const char* clip)
{
    AudioManager::Instance()->PlayEffect(clip);
}
