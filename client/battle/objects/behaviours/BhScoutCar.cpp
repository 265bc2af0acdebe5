/*
 * Picks one pose for the car from its state bits, by a fixed precedence.
 */
#include "client/battle/objects/behaviours/BhScoutCar.h"

#include "client/battle/view/ScoutCarPresenter.h"

void BhScoutCar::CheckScoutCarState()
{
    const auto car = _actor.CurrentPresenter().As<ScoutCarPresenter>();
    if (!car) return;
    constexpr int32_t hiding = MapObjState::Executing, hidden = MapObjState::SpecialBehavior1,
                      found = MapObjState::SpecialBehavior2, looking = MapObjState::Executing2;
    // Being found or hidden outranks looking. After that, found goes before hidden, and hidden
    // before hiding.
    const bool looks = _actor.HasState(looking) && !_actor.HasState(found) && !_actor.HasState(hidden);
    if (looks) return car->PlayScan();
    // Reached only when it doesn't look, so no scan runs on under another pose.
    car->EndScanning();
    if (_actor.HasState(found)) return car->PlayBeScaned();
    if (_actor.HasState(hidden)) return car->EnterCovert();
    car->LeaveCovert();
    if (_actor.HasState(hiding)) car->PlayCovert();
}
