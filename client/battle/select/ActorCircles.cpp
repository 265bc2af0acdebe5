/*
 * Draws three circles around the object that is selected, for its range, view radius and aware
 * radius. Start hooks the drawing to the terrain camera, and each call looks up the selection and
 * the setting anew, so nothing is kept between calls.
 */
#include "client/battle/select/ActorCircles.h"

#include "client/battle/camera/TerrainCamera.h"
#include "client/battle/objects/ActorManager.h"
#include "client/battle/select/Selector.h"
#include "engine/device/Preferences.h"
#include "engine/model/World.h"

#include <cmath>
#include <numbers>

static constexpr const char* Switch = "显示选中对象所有圈";
static constexpr int Steps = 120;
static constexpr float Width = 2; // pixels

void ActorCircles::Start()
{
    TerrainCamera::Instance()->RawCamera().drawn.Add(this, &ActorCircles::DrawActorCircle);
}

// Each with a line to its middle, in another direction.
static void DrawCircle(const Object& object, float radius, Colour colour, float turn)
{
    constexpr float Whole = 2 * std::numbers::pi_v<float>;
    std::vector<Vector3> points{object.ToWorld(Vector3(0))};
    // Runs to Steps inclusive: the 121st point falls on the first and closes the circle.
    for (int i = 0; i <= Steps; i++) {
        // The turn is a fraction of the whole circle: 3 / 12 begins at 90 degrees, 7 / 12 at 210
        // and 11 / 12 at 330, so the three spokes stay apart even where radii are equal.
        const float angle = Whole * (turn + static_cast<float>(i) / Steps);
        points.push_back(object.ToWorld({radius * std::cos(angle), 1, radius * std::sin(angle)}));
    }
    World::DrawLine(points, Width, colour);
}

void ActorCircles::DrawActorCircle()
{
    if (Preferences::GetInt(Switch) != 1) return;
    const PickInfo* active = Selector::Instance()->ActiveSelection();
    const auto actor = active ? ActorManager::Instance()->TryGetActor(active->_id) : nullptr;
    if (!actor) return;
    const MapObjAttr& attr = actor->Attr().objAttr;
    DrawCircle(actor->Owner(), attr.range, {1, 0, 0}, 3 / 12.f);
    DrawCircle(actor->Owner(), attr.viewRadius, {1, 1, 0}, 7 / 12.f);
    DrawCircle(actor->Owner(), attr.awareRadius, {1, 0, 1}, 11 / 12.f);
}
