/*
 * Answers the tutorial's questions about the battlefield and carries out its selecting, looking
 * and tapping. Objects are passed as ids and looked up anew in ActorManager on each call, so an id
 * whose object is gone gives an empty result or does nothing. The capital's data comes from
 * PlayerManager and can be there even when its actor is not. In the other direction, each change
 * of the selection is reported to GuideManager, which may start a step.
 */
#include "client/battle/guide/BattleGuide.h"
#include "client/battle/objects/BuildingGroup.h"

#include "client/battle/camera/TerrainCamera.h"
#include "client/battle/hud/PanelCharacterHead.h"
#include "client/battle/objects/ActorManager.h"
#include "client/battle/select/Selector.h"
#include "client/core/ConfigSets.h"
#include "client/session/guide/GuideManager.h"
#include "client/session/player/PlayerManager.h"
#include "config/tables/weapon.h"
#include "engine/device/Screen.h"
#include "toolkit/stage/Stage.h"

#include <limits>

void BattleGuide::OnCreate()
{
    // Makes this the guide's scene; OnDestroy takes it back with a null pointer.
    Set(this);
    Selector::Instance()->OnSelectionChange.Add(this, &BattleGuide::OnSelectionChange);
}

void BattleGuide::OnSelectionChange()
{
    const std::vector<PickInfo>& picks = Selector::Instance()->Selections();
    const Ref<GuideManager> guide = GuideManager::Instance();
    // Several picks at once, or a pick that is not an object, say nothing about a single kind and
    // start no step.
    if (picks.size() != 1 || !picks[0].IsObject()) return;
    // A copy, because picks refers to the selector's own list.
    const PickInfo pick = picks[0];
    if (Actor::IsBuildingTp(pick._armyType))
        guide->CheckSelectBuildingGuide(pick._weaponType);
    else
        guide->CheckSelectTroopGuide(pick._weaponType);
}

static Ref<Actor> Find(const MapObjId& id)
{
    return ActorManager::Instance()->TryGetActor(id);
}

static Ref<Actor> FindCapital()
{
    const Shared<CityAttr> capital = PlayerManager::Instance()->GetCapitalCityAttr();
    return capital ? Find(capital->id) : Ref<Actor>();
}

Ref<ui::Container> BattleGuide::MainPanel()
{
    const Ref<PanelCharacterHead> screen = PanelCharacterHead::Instance();
    return screen ? screen->Panel : Ref<ui::Container>();
}

std::optional<MapObjId> BattleGuide::FindOwn(int32_t weaponType)
{
    std::optional<MapObjId> found;
    ActorManager::Instance()->ForeachActor([&](Actor& actor) {
        if (actor.IsMy() && actor.WeaponType() == weaponType) found = actor.Id();
        // Returning true ends the walk, so the first match is the one that counts.
        return found.has_value();
    });
    return found;
}

std::optional<MapObjId> BattleGuide::FindNearCapital(int32_t weaponType)
{
    std::vector<Ref<Actor>> buildings;
    // Without the capital's actor the list stays empty, and only the search for cities below is
    // left.
    if (const Ref<Actor> capital = FindCapital()) BuildingGroup::GetAllBuildingsInGroup(*capital, true, buildings);
    for (const Ref<Actor>& building : buildings)
        if (building->WeaponType() == weaponType) return building->Id();
    // A city need not stand in the capital's group, so one of the player's own anywhere will do.
    // For other kinds the group is the only place searched.
    return IsCity(weaponType) ? FindOwn(weaponType) : std::nullopt;
}

std::optional<MapObjId> BattleGuide::FindOther(int32_t weaponType)
{
    const Ref<Actor> capital = FindCapital();
    std::optional<MapObjId> found;
    float nearest = std::numeric_limits<float>::max();
    ActorManager::Instance()->ForeachActor([&](Actor& actor) {
        if (!capital || actor.IsMy() || actor.WeaponType() != weaponType) return false;
        const float distance = glm::distance(actor.TransformPos(), capital->TransformPos());
        if (distance < nearest) nearest = distance, found = actor.Id();
        // The walk never ends early, since a nearer one may still come. With distances of 40, 25
        // and 30 the second is kept; of two equally near, the first.
        return false;
    });
    return found;
}

bool BattleGuide::SeesCapital()
{
    return bool(FindCapital());
}

bool BattleGuide::IsCity(int32_t weaponType)
{
    const CombatWeaponInfo* weapon = Config<TCombatWeaponInfo>().Get(weaponType);
    return weapon && Actor::IsCenterBuildingTp(weapon->armyType);
}

// From the lower left, in pixels.
static Vector3 OnScreen(const Actor& actor)
{
    return TerrainCamera::Instance()->LogicPosToScreen(actor.TransformPos());
}

std::optional<Vector2> BattleGuide::PlaceOf(const MapObjId& id)
{
    const Ref<Actor> actor = Find(id);
    if (!actor) return {};
    const Vector3 pixel = OnScreen(*actor);
    // The camera counts from the lower left, the interface from the top, so y is turned over
    // before scaling. On a screen 1080 high with a scale of 2, a pixel at y = 200 becomes (1080 -
    // 200) / 2 = 440.
    return Vector2(pixel.x, Screen::Size().y - pixel.y) / ui::Stage::GetScale();
}

void BattleGuide::LookAt(const MapObjId& id)
{
    const Ref<Actor> actor = Find(id);
    if (!actor) return;
    const Vector3 place = actor->TransformPos();
    // The map's ground plane is x and z; the height plays no part in the target.
    TerrainCamera::Instance()->SetViewParam({.target = {place.x, place.z}, .distance = Near});
    TerrainCamera::Instance()->RequestCameraViewSet();
}

// Builds a pick from the capital's attributes alone, for when there is no actor to take it from.
// The two map coordinates go to x and z with a height of 0, and the army type is 0 if the weapon
// table lacks the type.
static PickInfo PickCapital(const CityAttr& capital)
{
    const CombatWeaponInfo* weapon = Config<TCombatWeaponInfo>().Get(capital.type);
    return {._id = capital.id,
            ._name = capital.name(),
            ._logicPos = {capital.pos.x, 0, capital.pos.y},
            ._weaponType = capital.type,
            ._armyType = weapon ? weapon->armyType : 0,
            ._gangId = 0};
}

void BattleGuide::Select(const MapObjId& id)
{
    // An empty id means that nothing is to be selected.
    if (id == MapObjId()) return Selector::Instance()->ClearSelection();
    const Ref<Actor> actor = Find(id);
    const Shared<CityAttr> capital = PlayerManager::Instance()->GetCapitalCityAttr();
    if (actor)
        Selector::Instance()->TurnTo(PickInfo::Of(*actor));
    else if (capital && capital->id == id) // known from afar
        Selector::Instance()->TurnTo(PickCapital(*capital));
    LookAt(id);
}

bool BattleGuide::IsSelected(const MapObjId& id)
{
    const Ref<Actor> actor = Find(id);
    return actor && actor->IsSelected();
}

void BattleGuide::Tap(const MapObjId& id)
{
    const Ref<Actor> actor = Find(id);
    if (!actor) return;
    const Vector3 pixel = OnScreen(*actor);
    // The tap takes the pixel as the camera gives it, not turned over as in PlaceOf. It must come
    // before LookAt, because the pixel holds only for the view in which it was worked out.
    Selector::Instance()->HandleSimpleTap({pixel.x, pixel.y});
    LookAt(id);
}
