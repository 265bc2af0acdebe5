#include "client/battle/objects/behaviours/BhPick.h"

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
    const Vector3 position = _actor.TransformPos();
    if (!_actor.IsVisible() || _actor.HasState(MapObjState::DEAD) || (layer >= 2 && _actor.IsSubBuilding()))
        return false;
    if (ray.origin.y < position.y || ray.direction.y >= 0) return false;
    const float reach = _actor.ColiRadius() * _actor.ColiRadius() * (layer == 0 ? 1 : layer == 1 ? 3 : 9);
    const auto isHit = [&](float height) {
        const Vector3 way = ray.At((height - ray.origin.y) / ray.direction.y) - position;
        return way.x * way.x + way.z * way.z < reach + tolerance;
    };
    // The ring of an aircraft lies on the ground below it.
    return isHit(position.y) || (_actor.IsAir() && isHit(0));
}
