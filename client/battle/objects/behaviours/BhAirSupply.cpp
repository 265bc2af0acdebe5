/*
 * Starts the drop once both the Supplying state and a transport model are there.
 */
#include "client/battle/objects/behaviours/BhAirSupply.h"

#include "client/battle/view/TransportPresenter.h"

void BhAirSupply::DoSupply()
{
    const auto transport = _actor.CurrentPresenter().As<TransportPresenter>();
    if (transport && _actor.HasState(MapObjState::Supplying)) transport->StartSupply();
}
