/*
 * Has the tanks' presenter play its special move while the actor is Executing without
 * SpecialBehavior1; other kinds of presenter are left alone.
 */
#include "client/battle/objects/behaviours/BhTanks.h"

#include "client/battle/view/TanksPresenter.h"

void BhTanks::HandleOnChanged()
{
    const auto tanks = _actor.CurrentPresenter().As<TanksPresenter>();
    if (tanks && _actor.HasState(MapObjState::Executing) && !_actor.HasState(MapObjState::SpecialBehavior1))
        tanks->PlaySpecialMove();
}
