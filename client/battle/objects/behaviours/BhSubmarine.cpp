#include "client/battle/objects/behaviours/BhSubmarine.h"

#include "client/battle/view/PresenterTools.h"

// Of the ring's model for one logic unit.
constexpr float RangeScale = 0.0077777775f;

void BhSubmarine::CheckShipState()
{
    // Who doesn't see the boat doesn't see its ring either.
    if (!_actor.CurrentPresenter() || _actor.HasState(MapObjState::STATE_RESERVE2)) return ShowRange(false);
    const bool goesDown = _actor.HasState(MapObjState::Executing);
    if (!goesDown && _actor.IsEndAmbush()) PresenterTools::AddEffect("zhengce", "policy_effect_1", _actor.Owner());
    ShowRange((goesDown || _actor.HasState(MapObjState::SpecialBehavior1)) && _actor.IsStartAmbush());
}

void BhSubmarine::ShowRange(bool shows)
{
    if (shows && !range) range = PresenterTools::AddEffect("Effect", "Circle3", _actor.Owner());
    if (!range) return;
    range->SetActive(shows);
    range->SetLocalPosition({0, 1 - _actor.Altitude(), 0});
    range->SetLocalScale(Vector3(_actor.Attr().objAttr.range * RangeScale));
}
