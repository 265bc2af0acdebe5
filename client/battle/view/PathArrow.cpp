/*
 * Finds the way that the selected unit still has before it, from where it is through the waypoints
 * left. FindActor picks the unit, if its way may be shown at all, and FindWay makes points of it;
 * an empty result means no way to show.
 */
#include "client/battle/view/PathArrow.h"

#include "client/battle/camera/Zoom.h"
#include "client/battle/objects/ActorManager.h"
#include "client/battle/objects/behaviours/BhMove.h"
#include "client/battle/select/Selector.h"
#include "client/battle/view/ArrowCreator.h"
#include "client/session/battlefield/BattlefieldSwitches.h"

#include <algorithm>

COMPONENT(PathArrow);

static constexpr float Arrived = 10;

Ref<Actor> PathArrow::FindActor()
{
    const PickInfo* active = Selector::Instance()->ActiveSelection();
    if (!active || !Zoom::IsNear()) return {};
    const Ref<Actor> actor = ActorManager::Instance()->TryGetActor(active->_id);
    if (!actor || !actor->HasState(MapObjState::MOVE)) return {};
    const bool isTold =
        actor->IsMy() || actor->IsMyGang() || GameUtils::IsShowPath(actor->WeaponType(), actor->PlayerId());
    return isTold ? actor : nullptr;
}

std::vector<Vector3> PathArrow::FindWay()
{
    const Ref<Actor> found = FindActor();
    const auto* move = found ? found->Find<BhMove>() : nullptr;
    if (!move || move->DestList().empty()) return {};
    const Actor& actor = *found;
    const auto place = [&](const Vector2D& point) {
        // The map's y is the world's z. The way lies at the unit's altitude, but no lower than the
        // arrow's height.
        return Vector3(point.x, std::max(actor.Altitude(), ArrowCreator::Height), point.y);
    };
    const Vector3 here = actor.TransformPos();
    std::vector<Vector3> way{place({here.x, here.z})};
    for (size_t i = move->NextWayPointInx(); i < move->DestList().size(); i++)
        way.push_back(place(move->DestList()[i]));
    // A last stretch of 10 or less is left out, and so is a way of one point, whose length is 0.
    // With more waypoints to go, the distance doesn't matter.
    const bool isNear = way.size() <= 2 && glm::distance(way.front(), way.back()) <= Arrived;
    return isNear ? std::vector<Vector3>() : way;
}
