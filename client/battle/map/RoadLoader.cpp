/*
 * Turns the map's paths into smoothed courses once at the start, then makes ribbons for those
 * whose bounds meet the padded camera view and destroys the others. The update walks the road list
 * with an index that it keeps from frame to frame; a changed view sends the index back to the
 * first road. No road is made or removed while the camera moves or level 2 of the frame manager is
 * busy.
 */
#include "client/battle/map/RoadLoader.h"

#include "client/battle/map/FrameUpdateManager.h"
#include "client/battle/map/Ground.h"
#include "client/battle/map/TerrainDatabase.h"
#include "client/core/loading/ResourceLoader.h"
#include "config/tables/map.h"
#include "engine/assets/Prefab.h"
#include "engine/model/Ribbon.h"

#include <algorithm>
#include <cmath>

static constexpr int32_t RoadPadding = 4; // blocks around the view
static constexpr int32_t RoadsPerFrame = 5;
static constexpr float Spacing = 12; // logic units
static constexpr float Bend = 40;    // before and after a point
static constexpr float RoadHeight = 0.35f, ShoreHeight = -0.4f;

// Straight from point to point, as bridges are, with a bend at each.
static std::vector<Vector2> MakeCourse(const std::vector<Vec2>& points)
{
    std::vector<Vector2> course;
    const auto at = [&](size_t i) { return Vector2(points[i].x, points[i].y); };
    const auto bend = [&](size_t i, size_t towards) {
        // A bend begins 40 units from its point, or halfway when the neighbour is nearer than 80,
        // so two bends on one stretch can't overlap: 200 units give a share of 0.2, 60 units give
        // 0.67, cut to 0.5. The floor of 1 avoids a division by zero where points coincide.
        const Vector2 way = at(towards) - at(i);
        return at(i) + way * std::min(Bend / std::max(glm::length(way), 1.f), 0.5f);
    };
    const auto goTo = [&](Vector2 to) {
        const Vector2 from = course.back();
        // The steps are stretched to end exactly on the target: 100 units give 8 steps of 12.5.
        // With at least one step, the target is added however near it is.
        const int32_t steps = std::max(ToInt(glm::distance(from, to) / Spacing), 1);
        for (int32_t step = 1; step <= steps; step++)
            course.push_back(glm::mix(from, to, static_cast<float>(step) / static_cast<float>(steps)));
    };
    course.push_back(at(0));
    for (size_t i = 1; i + 1 < points.size(); i++) {
        const Vector2 in = bend(i, i - 1), out = bend(i, i + 1);
        goTo(in);
        // A quadratic curve from in to out, which the point pulls towards itself without lying on
        // it.
        for (const float t : {0.2f, 0.4f, 0.6f, 0.8f})
            course.push_back(glm::mix(glm::mix(in, at(i), t), glm::mix(at(i), out, t), t));
        course.push_back(out);
    }
    goTo(at(points.size() - 1));
    return course;
}

void RoadLoader::Start()
{
    _roadDirtPrefab = ResourceLoader::LoadFromKernelBundle<Prefab>("Terrain", "road.prefab");
    if (!TerrainDatabase::MapSet() || !_roadDirtPrefab) return;
    for (const auto& [ends, path] : TerrainDatabase::MapSet()->_road.pathMap) {
        // MakeCourse needs a first and a last point.
        if (path.v2List.size() < 2) continue;
        Road road{MakeCourse(path.v2List), Vector2(INFINITY), Vector2(-INFINITY), {}};
        for (const Vector2& point : road.course) {
            road.low = glm::min(road.low, point);
            road.high = glm::max(road.high, point);
        }
        _roads.push_back(std::move(road));
    }
}

void RoadLoader::Update()
{
    FrameUpdateManager& frames = FrameUpdateManager::Instance();
    const auto camera = TerrainCamera::Instance();
    if (camera->Moving() || frames.GetLevelState(UpdaterLevel::level2)) return;
    if (const auto now = camera->CalculateVisibleRectInBasicBlock(RoadPadding); now != _view) {
        _view = now;
        _next = 0;
    }
    const Vector2 low = Vector2(_view.minCol, _view.minRow) * TerrainDatabase::BlockSide;
    // The far edge of the last block, hence the one more: column 9 ends at 640.
    const Vector2 high = Vector2(_view.maxCol + 1, _view.maxRow + 1) * TerrainDatabase::BlockSide;
    // Only new ribbons count towards the limit. After the fifth the index has moved on already, so
    // the next frame starts with the road behind it.
    for (int32_t made = 0; _next < _roads.size() && made < RoadsPerFrame; _next++) {
        Road& road = _roads[_next];
        const bool isInView = glm::all(glm::lessThan(road.low, high)) && glm::all(glm::greaterThan(road.high, low));
        if (isInView && !road.object) {
            road.object = MakeRoad(road);
            made++;
        } else if (!isInView && road.object) {
            road.object->Destroy();
        }
    }
    frames.SetState(UpdaterLevel::level3, _next < _roads.size());
}

Ref<Object> RoadLoader::MakeRoad(const Road& road)
{
    const Ref<Object> made = _roadDirtPrefab->Make(&Owner());
    const auto ribbon = made->Get<Ribbon>();
    if (!ribbon) return made;
    std::vector<Vector3> points = Ground::Instance()->Lay(road.course, RoadHeight);
    // Bridges have a surface of their own.
    for (Vector3& point : points)
        if (Ground::Instance()->HeightAt({point.x, point.z}) < ShoreHeight) point.y = ShoreHeight;
    // Where the ground lies below the shore height, the points were raised to it, so the ribbon
    // crosses water level instead of following the bed.
    ribbon->SetPoints(points);
    return made;
}
