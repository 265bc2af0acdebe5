/*
 * Offers diving, surfacing and ambush by the state of the selected units. CanRun judges the whole
 * selection, while the marks set in Run go to the executors' actors alone; the change of state
 * itself is left to BehaviorOrder.
 */
#include "client/battle/commands/BehaviorOrder.h"
#include "client/battle/objects/ActorManager.h"
#include "client/core/Session.h"
#include "client/session/battlefield/BattleSkills.h"

#include <algorithm>

// What the whole selection must be before the orders are offered.
static bool IsUnderWater(const PickInfo& pick)
{
    // Either state is enough, so a unit in Executing blocks diving and may surface.
    return ActorKind::MatchState(pick._state, MapObjState::SpecialBehavior1) ||
           ActorKind::MatchState(pick._state, MapObjState::Executing);
}

static void SetIsStartAmbush(const std::vector<PickInfo>& boats, bool started)
{
    // Boats without an actor at the moment are passed over.
    for (const PickInfo& boat : boats)
        if (const Ref<Actor> actor = ActorManager::Instance()->TryGetActor(boat._id)) actor->SetIsStartAmbush(started);
}

class CmdDive : public BehaviorOrder<MapObjState::STATE_DIVING> {
public:
    bool CanRun() override
    {
        // With one boat under water and one not, both this test and the all_of in CmdFloatingUp
        // fail, so a mixed selection is offered neither order.
        return !Session::IsTeachBattle && std::ranges::none_of(Selector::Instance()->Selections(), IsUnderWater);
    }
};
COMPONENT(CmdDive);

class CmdFloatingUp : public BehaviorOrder<MapObjState::STATE_FLOATINGUP> {
public:
    bool CanRun() override
    {
        return !Session::IsTeachBattle && std::ranges::all_of(Selector::Instance()->Selections(), IsUnderWater);
    }
    void Run() override
    {
        // Takes back the mark that CmdAmbush sets.
        SetIsStartAmbush(Executors(), false);
        BehaviorOrder::Run();
    }
};
COMPONENT(CmdFloatingUp);

// Lies in wait under water. The crew needs a rest before it can do so again.
class CmdAmbush : public BehaviorOrder<MapObjState::STATE_SNEAKATTACK> {
public:
    bool CanRun() override
    {
        return !Session::IsTeachBattle &&
               std::ranges::all_of(Selector::Instance()->Selections(), [](const PickInfo& pick) {
                   constexpr int32_t AmbushSkillId = 11;
                   // Stricter than IsUnderWater: Executing does not count, and one boat whose
                   // skill is not available refuses the order for the whole selection.
                   return ActorKind::MatchState(pick._state, MapObjState::SpecialBehavior1) &&
                          BattleSkills::Instance()->CheckIfSkillAvailable(pick._id, AmbushSkillId);
               });
    }
    void Run() override
    {
        SetIsStartAmbush(Executors(), true);
        BehaviorOrder::Run();
    }
};
COMPONENT(CmdAmbush);
