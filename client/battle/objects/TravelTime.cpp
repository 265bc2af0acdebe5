#include "client/battle/objects/TravelTime.h"

#include "client/battle/map/TerrainDatabase.h"
#include "client/battle/objects/behaviours/BhMove.h"
#include "client/core/ConfigSets.h"
#include "config/tables/army.h"
#include "config/tables/terrain.h"

#include <algorithm>

static constexpr float OnRoad = 2; // times as fast

// How fast that ground lets it go; only compared with other ground.
static float EaseOf(int32_t pathType, Vector2 place)
{
    const auto* ground =
        Config<TMapTerrainEffect>().Get(pathType, TerrainDatabase::getPassabilityType({place.x, 0, place.y}));
    return ground && ground->speed > 0 ? static_cast<float>(ground->speed) : 100;
}

// To a point of its way, by the road: both ends lie on it. The server's list may lack the point at which the way
// begins.
static bool IsOnRoad(const EnterAttr& attr, size_t point)
{
    const size_t missing = attr.destList.size() - std::min(attr.destList.size(), attr.destListOnRoad.size());
    if (attr.destListOnRoad.empty() || point < missing) return false;
    const size_t i = point - missing;
    return attr.destListOnRoad[i] && (i == 0 ? attr.curposOnRoad : attr.destListOnRoad[i - 1]);
}

double TravelTime::Of(const Actor& actor)
{
    const auto* move = actor.Find<BhMove>();
    if (!move || !BhMove::IsMoving(actor.StateValue()) || actor.Speed() <= 0) return 0;
    const auto* type = Config<TCombatArmyType>().armyTypeMap.Get(actor.ArmyType());
    const int32_t pathType = type ? type->pathType : 0;
    // The server tells its speed for the ground on which it stands.
    const Vector2D& server = actor.ServerPosLogic();
    const float there = actor.Speed() / (actor.Attr().curposOnRoad ? OnRoad : 1);
    const float speed = there / EaseOf(pathType, {server.x, server.y});

    double seconds = 0;
    Vector2 from(actor.TransformPos().x, actor.TransformPos().z);
    for (size_t i = move->NextWayPointInx(); i < move->DestList().size(); i++) {
        const Vector2 to(move->DestList()[i].x, move->DestList()[i].y);
        const float length = glm::distance(from, to), here = IsOnRoad(actor.Attr(), i) ? speed * OnRoad : speed;
        // Not square by square to a point that lies far outside the map.
        const float step = std::max(TerrainDatabase::SquareSide, length / 1000);
        for (float gone = 0; gone < length; gone += step)
            seconds += std::min(step, length - gone) / (here * EaseOf(pathType, glm::mix(from, to, gone / length)));
        from = to;
    }
    return seconds;
}
