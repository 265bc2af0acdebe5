/*
 * Joins the orders queued for the selected unit into one way, in the order of the queue. Start
 * listens to the camera's layers, which set the arrow's width, and FindWay gathers the points.
 */
#include "client/battle/view/PathArrowNew.h"

#include "client/battle/camera/TerrainCamera.h"
#include "client/battle/camera/Zoom.h"
#include "client/battle/objects/ActorManager.h"
#include "client/battle/objects/OrderQueues.h"
#include "client/battle/select/Selector.h"
#include "client/battle/view/ArrowCreator.h"

COMPONENT(PathArrowNew);

static constexpr float FarHeight = 11; // over the ground

void PathArrowNew::Start()
{
    TerrainCamera::Instance()->OnLayerChange.Add(this, &PathArrowNew::OnLayerChange);
    // The event tells only of changes, so the present layer is applied once by hand.
    OnLayerChange(0, ActorManager::LayerIndex());
}

void PathArrowNew::OnLayerChange(int32_t, int32_t to)
{
    // Farther layers get a wider arrow: a far layer 2 gives 15 * 2 + 10 = 40.
    _leader->_width = Zoom::IsNear(to) ? 10.f : 15.f * static_cast<float>(to) + 10;
}

// From where the running order ends. Nothing else shows that one while the unit is out of view: then it belongs to it.
std::vector<Vector3> PathArrowNew::FindWay()
{
    const PickInfo* active = Selector::Instance()->ActiveSelection();
    const auto* orders = active ? OrderQueues::Instance()->GetExecuteQueue(active->_id) : nullptr;
    if (!orders || orders->empty()) return {};
    const float height = Zoom::IsNear() ? ArrowCreator::Height : FarHeight;
    std::vector<Vector3> way;
    const auto add = [&](const Vector2D& point) {
        const Vector3 place(point.x, height, point.y);
        // A path may begin where the one before ended; the doubled point would make a stretch
        // without a direction.
        if (way.empty() || way.back() != place) way.push_back(place);
    };
    const bool isInView = bool(ActorManager::Instance()->TryGetActor(active->_id));
    for (size_t i = 0; i < orders->size(); i++) {
        const std::vector<Vector2D>& path = (*orders)[i]->pathList;
        // With orders A and B and the unit in view, the way starts at A's last point and follows
        // B. Out of view it follows A as well. A alone, in view, gives nothing.
        if (i > 0 || !isInView)
            for (const Vector2D& point : path)
                add(point);
        else if (orders->size() > 1 && !path.empty())
            add(path.back());
    }
    return way;
}
