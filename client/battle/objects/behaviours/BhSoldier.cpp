/*
 * Chooses between digging in, being dug in and leaving the position; moving outranks the rest, so
 * that troops on the march are never shown dug in.
 */
#include "client/battle/objects/behaviours/BhSoldier.h"

#include "client/battle/view/TroopsPresenter.h"

void BhSoldier::HandleOnChanged()
{
    const auto troops = _actor.CurrentPresenter().As<TroopsPresenter>();
    if (!troops) return;
    if (_actor.HasState(MapObjState::MOVE))
        troops->LeavePostition();
    else if (_actor.HasState(MapObjState::Executing))
        troops->PlaySetup();
    else if (_actor.HasState(MapObjState::SpecialBehavior1))
        troops->EnterPostition();
    else
        troops->LeavePostition();
}
