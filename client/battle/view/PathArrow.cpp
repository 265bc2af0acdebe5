#include "client/battle/view/PathArrow.h"

#include "client/battle/objects/ActorManager.h"
#include "client/battle/objects/behaviours/BhMove.h"
#include "client/battle/select/Selector.h"
#include "client/core/ResourceLoader.h"

#include <algorithm>

COMPONENT(PathArrow);

static constexpr int32_t REBUILD_INTERVAL = 10; // frames
static constexpr int32_t FarthestLayer = 1;
static constexpr float Arrived = 10;
static constexpr float Height = 1; // over the ground

void PathArrow::OnCreate()
{
    leader = Owner().Add<DynamicLeader>();
    leader->material = ResourceLoader::LoadFromKernelBundle<Material>("ui", "GroundArrow.mat");
}

void PathArrow::Update()
{
    if (++_rebuildStep <= REBUILD_INTERVAL) return;
    _rebuildStep = 0;
    leader->Clear();
    if (const Ref<Actor> actor = FindActor()) leader->_path = FindWay(*actor);
    leader->RebuildMesh();
}

Ref<Actor> PathArrow::FindActor()
{
    const PickInfo* active = Selector::Instance()->ActiveSelection();
    if (!active || ActorManager::LayerIndex() > FarthestLayer) return {};
    const Ref<Actor> actor = ActorManager::Instance()->TryGetActor(active->_id);
    const bool isOwn = actor && (actor->IsMy() || actor->IsMyGang());
    return isOwn && actor->HasState(MapObjState::MOVE) ? actor : nullptr;
}

std::vector<Vector3> PathArrow::FindWay(const Actor& actor)
{
    const auto* move = actor.Find<BhMove>();
    if (!move || move->DestList().empty()) return {};
    const auto place = [&](const Vector2D& point) {
        return Vector3(point.x, std::max(actor.Altitude(), Height), point.y);
    };
    const Vector3 here = actor.TransformPos();
    std::vector<Vector3> way{place({here.x, here.z})};
    for (size_t i = move->NextWayPointInx(); i < move->DestList().size(); i++)
        way.push_back(place(move->DestList()[i]));
    const bool isNear = way.size() <= 2 && glm::distance(way.front(), way.back()) <= Arrived;
    return isNear ? std::vector<Vector3>() : way;
}
