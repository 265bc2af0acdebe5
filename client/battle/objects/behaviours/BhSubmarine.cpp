#include "client/battle/objects/behaviours/BhSubmarine.h"

#include "client/battle/objects/ActorManager.h"
#include "client/battle/view/ShipPresenter.h"
#include "client/battle/view/effects/PlaceEffect.h"

// Of the ring's model for one logic unit.
constexpr float RangeScale = 0.0077777775f;

void BhSubmarine::CheckShipState()
{
    // Who doesn't see the boat doesn't see its ring either.
    const auto boat = _actor.CurrentPresenter().As<ShipPresenter>();
    if (!boat || _actor.HasState(MapObjState::STATE_RESERVE2)) return ShowRange(false);
    const bool goesDown = _actor.HasState(MapObjState::Executing);
    const bool dives = goesDown || _actor.HasState(MapObjState::SpecialBehavior1);
    if (!goesDown && _actor.IsEndAmbush()) AddEffect("zhengce", "policy_effect_1", _actor.Owner());
    // From farther away less of the sea hides it.
    if (!dives)
        boat->CheckPositionY(0);
    else if (boat->CheckIsInVisiabled())
        boat->CheckPositionY(ActorManager::LayerIndex() == 1 ? 1 : 0.625f);
    ShowRange(dives && _actor.IsStartAmbush());
}

void BhSubmarine::ShowRange(bool shows)
{
    if (shows && !_range) _range = AddEffect("Effect", "Circle3", _actor.Owner());
    if (!_range) return;
    _range->SetActive(shows);
    _range->SetLocalPosition({0, 1 - _actor.Altitude(), 0});
    _range->SetLocalScale(Vector3(_actor.Attr().objAttr.range * RangeScale));
}
