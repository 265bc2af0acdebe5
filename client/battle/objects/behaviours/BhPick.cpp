/*
 * Restores the selection of an actor that begins anew, and tests taps against a circle on the
 * ground around it.
 */
#include "client/battle/objects/behaviours/BhPick.h"

#include "client/battle/camera/Zoom.h"
#include "client/battle/objects/ActorManager.h"
#include "client/battle/select/PickInfo.h"
#include "client/battle/select/Selector.h"

#include <algorithm>

void BhPick::Begin()
{
    const auto selector = Selector::Instance();
    if (!selector) return;
    const auto& selections = selector->Selections();
    _actor.SetIsSelected(std::ranges::any_of(selections, [this](auto& each) { return each._id == _actor.Id(); }));
}

bool BhPick::HitTest(const Ray& ray, float tolerance) const
{
    const int32_t layer = ActorManager::LayerIndex();
    if (!_actor.IsVisible() || _actor.HasState(MapObjState::DEAD) || (layer > Zoom::Middle && _actor.IsSubBuilding()))
        return false;
    const Vector3 place = _actor.TransformPos();
    // The ray has to come from above and go down to meet the actor's plane. This also keeps the
    // division below from dividing by zero.
    if (ray.origin.y < place.y || ray.direction.y >= 0) return false;
    // From the middle on, a city means its surroundings too, and what belongs to it no more than its sign.
    const bool isSign = layer == Zoom::Middle && _actor.IsSubBuilding();
    // The factor applies to the squared radius, so 9 triples the reach: radius 4 gives 144, which
    // is 12 units before the tolerance.
    const int factor = layer == Zoom::Nearest || isSign ? 1 : layer == Zoom::Near ? 3 : 9;
    const float reach = _actor.ColiRadius() * _actor.ColiRadius() * static_cast<float>(factor);
    const Vector3 way = ray.At((place.y - ray.origin.y) / ray.direction.y) - place;
    return way.x * way.x + way.z * way.z < reach + tolerance;
}
