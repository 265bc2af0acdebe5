/*
 * Chooses an army's command list by its state: each constant is a bit's position, and the first
 * one set in this order wins.
 */
#include "config/tables/army.h"

#include "protocol/messages/common/map_object.h"

namespace qv {

const std::vector<int32_t>& CombatArmyType::Commands(int32_t state) const
{
    const auto holds = [state](int32_t bit) { return (state >> bit & 1) != 0; };
    if (holds(MapObjState::Executing)) return cmdExecuting1;
    if (holds(MapObjState::Executing2)) return cmdExecuting2;
    if (holds(MapObjState::SpecialBehavior2)) return cmdState2;
    if (holds(MapObjState::SpecialBehavior1)) return cmdState1;
    return cmdNormal;
}

}
