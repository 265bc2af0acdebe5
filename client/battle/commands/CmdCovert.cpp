/*
 * Sends the special behaviour to those executors that stand on forest ground, and tells the player
 * when none does.
 */
#include "client/battle/commands/BehaviorOrder.h"
#include "client/ui/boxes/Confirm.h"

#include <algorithm>

// Hides in the woods.
class CmdCovert : public BehaviorOrder<MapObjState::SpecialBehavior1> {
public:
    bool CanRun() override
    {
        const auto& picks = Selector::Instance()->Selections();
        // A single selected unit must stand in the woods; with none or several this is true, and
        // Run sorts the units out.
        return picks.size() != 1 || IsInWoods(picks.front());
    }

    void Run() override
    {
        for (const PickInfo& unit : Executors())
            if (IsInWoods(unit)) SendTo(unit);
        if (std::ranges::none_of(Executors(), IsInWoods)) Tell("Error_CmdCovert");
        Finish();
    }

private:
    static bool IsInWoods(const PickInfo& unit)
    {
        return TerrainDatabase::getPassabilityType(unit.LogicPos()) == TerrainDatabase::Forest;
    }
};
COMPONENT(CmdCovert);
