/*
 * Keeps one sign for each id in a map, makes it when first shown and afterwards only updates its
 * time. A negative time destroys it.
 */
#include "client/battle/view/RefreshPoints.h"

#include "client/battle/view/PanelRefreshPoint.h"
#include "client/core/loading/ResourceLoader.h"
#include "client/ui/panels/UIManager.h"
#include "engine/assets/Prefab.h"

Ref<RefreshPoints> RefreshPoints::_instance;

static constexpr float SignScale = 10;

static Ref<Object> MakePoint(int32_t id, const Vector2D& position)
{
    const Ref<Object> point = Object::Make("RefreshPoint_" + std::to_string(id));
    // The map's y is the scene's z.
    point->SetPosition({position.x, 0, position.y});
    UIManager::Instance()->AddSceneUI<PanelRefreshPoint>(point, ui::Host::Space::World);
    if (const auto model = ResourceLoader::LoadFromKernelBundle<Prefab>("Skill", "e_refresh_point.prefab")) {
        const Ref<Object> sign = model->Make(point);
        sign->SetLocalScale(Vector3(SignScale));
    }
    return point;
}

void RefreshPoints::Show(int32_t id, const Vector2D& position, int64_t refreshTime)
{
    // An unknown id gets an empty entry here, so both branches below check the reference.
    Ref<Object>& point = _npcRefreshMap[id];
    if (refreshTime < 0) {
        // The entry stays in the map; a later call for this id makes a new point once the
        // reference reads as empty.
        if (point) point->Destroy();
        return;
    }
    // The position counts only now: a point that exists isn't moved.
    if (!point) point = MakePoint(id, position);
    point->GetBelow<PanelRefreshPoint>()->SetData(refreshTime);
}
