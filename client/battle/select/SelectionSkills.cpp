// The skills of a selection: only here is it known what that is.

#include "client/battle/objects/ActorManager.h"
#include "client/battle/select/PickInfo.h"
#include "client/core/ConfigSets.h"
#include "client/session/battlefield/BattleSkills.h"
#include "config/tables/skill.h"

#include <algorithm>
#include <limits>

// Finds the skill commands that a whole selection shares, and how long until one of them can be
// used again. The commands are matched by weapon type, and a single object in view that isn't the
// player's leaves none.
std::vector<const CommandType*> BattleSkills::GetSkillCmdsBySelectionsId(const std::vector<PickInfo>& piList) const
{
    const auto isForeign = [](const PickInfo& pick) {
        const auto actor = ActorManager::Instance()->TryGetActor(pick._id);
        // An object out of view is not held to be foreign.
        return actor && !actor->IsMy();
    };
    if (piList.empty() || std::ranges::any_of(piList, isForeign)) return {};
    // The first pick sets the order, and the others only strike out: A, B, C against C, B leaves
    // B, C.
    auto shared = GetSkillCmdsByWeaponType(piList.front()._weaponType);
    for (const PickInfo& pick : piList) {
        const auto own = GetSkillCmdsByWeaponType(pick._weaponType);
        std::erase_if(shared, [&](const CommandType* command) { return std::ranges::count(own, command) == 0; });
    }
    return shared;
}

BattleSkills::Cooldown BattleSkills::GetArmySkillRefreshLeftTime(const std::vector<PickInfo>& piList,
                                                                 int32_t commandId) const
{
    const CommandType* command = Config<TCommandType>().Get(commandId);
    const SkillWeapon* skill =
        command && command->skillweapon > 0 ? Config<TSkillWeapon>().Get(command->skillweapon) : nullptr;
    if (!skill || piList.empty()) return {};
    // Starts at the maximum so that any pick's time is shorter. The interval is widened before it
    // is multiplied, so it can't overflow 32 bits.
    Cooldown shortest{std::numeric_limits<int64_t>::max(), int64_t{skill->intervalTime} * 1000};
    // The member that is ready first decides: 4000 and 1500 left give 1500.
    for (const PickInfo& pick : piList)
        shortest.left = std::min(shortest.left, GetSkillLeftTime(pick._id, skill->id));
    return shortest;
}
