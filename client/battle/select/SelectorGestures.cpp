// How the player's fingers select.

#include "client/battle/camera/TerrainCamera.h"
#include "client/battle/objects/ActorManager.h"
#include "client/battle/objects/DiplomacyManager.h"
#include "client/battle/objects/behaviours/BhPick.h"
#include "client/battle/select/Selector.h"
#include "client/battle/select/TapTaker.h"
#include "client/battle/view/ChipManager.h"
#include "client/core/GameSwitches.h"
#include "config/tables/Lists.h"
#include "engine/device/Screen.h"
#include "engine/space/Collider.h"
#include "toolkit/stage/Stage.h"

#include <algorithm>
#include <array>
#include <cmath>

static constexpr int32_t PickReach = 128;   // logic units around a tap
static constexpr float DoubleTapReach = 20; // units of the stage

// --- Taps

void Selector::HandleSimpleTap(Vector2 position)
{
    if (PickBlocked()) return;
    _pickScreenPos = position;
    // Reset before the pick, so that a true left by an earlier tap can't let HandleDoubleTap go on
    // after a tap that selected nothing.
    _tapHasSelected = false;
    if (!PickModel(position)) SetMultiSelections({PickGround(position)}, SelectedBy::Tap);
}

PickInfo Selector::PickGround(Vector2 position) const
{
    const auto camera = TerrainCamera::Instance();
    return PickInfo::Ground(camera ? camera->ScreenToGroundPoint(position) : Vector3(0));
}

// Looks in a fixed order and stops at the first find: a chip gives its whole pile, then come the
// models near the tapped ground, then planned facilities. False leaves the tap to the ground.
bool Selector::PickModel(Vector2 position)
{
    const Ray ray = TerrainCamera::Instance()->RawCamera().RayThrough(position);
    const auto chips = ChipManager::Instance();
    if (const auto pile = chips ? chips->Pick(ray) : std::vector<PickInfo>(); !pile.empty()) {
        SetMultiSelections(pile, SelectedBy::Tap);
        return true;
    }
    std::vector<PickInfo> hits;
    const Vector3 tapped = PickGround(position)._logicPos;
    ActorManager::Instance()->ForeachActorInRange(tapped, PickReach, [&](Actor& actor) {
        const auto* pick = actor.Find<BhPick>();
        if (pick && pick->HitTest(ray, 0)) hits.push_back(PickInfo::Of(actor));
        return false;
    });
    if (hits.empty()) return PickFacility(ray, position);
    // Must come before Sort, which ranks by _tapped, and before the selection changes, since it
    // records the object selected so far.
    RememberTapped(hits);
    // Of two neighbours alike, the one under the finger.
    std::ranges::stable_sort(hits, {}, [&](const PickInfo& pick) { return glm::distance(pick._logicPos, tapped); });
    // Stable too, so the order by distance still decides between hits of equal rank.
    Sort(hits);
    // The fresh pick gets back the rally point that the player gave last, but only if it is the
    // building it was given to.
    if (hits.front()._id == _lastSelectedId) hits.front().RallyPoint = _lastRallyPoint;
    SetMultiSelections({hits.front()}, SelectedBy::Tap);
    return true;
}

bool Selector::PickFacility(const Ray& ray, Vector2 position)
{
    const RayHit hit = CastRay(ray);
    const auto item = hit ? hit.collider->Owner().GetAbove<FacilityTempItem>() : Ref<FacilityTempItem>();
    if (!item) return false;
    // The place is that of the ground under the finger, not the item's own. The rest comes from
    // the plan, and _plan is what curFacilityItem returns.
    PickInfo pick = PickGround(position);
    pick._name = item->_name;
    pick._weaponType = item->_weaponType;
    pick._armyType = item->_armyType;
    pick._gangId = item->_gangId;
    pick._plan = item;
    SetMultiSelections({pick}, SelectedBy::Tap);
    return true;
}

// Of all that lie there: tap after tap goes through them. Whoever has selected something elsewhere begins anew.
void Selector::RememberTapped(const std::vector<PickInfo>& hits)
{
    const MapObjId active = ActiveSelection() ? ActiveSelection()->_id : MapObjId();
    if (std::ranges::count(hits, active, &PickInfo::_id) == 0) return _tapped.clear();
    // Taken out and added again, so each id is there once and the one longest ago stands first.
    // With A, B and C of equal rank in one place, taps select A, B, C, then A again: at the fourth
    // tap _tapped is A, B, C, and A has the lowest turn. At the fifth it becomes B, C, A, and B
    // follows.
    std::erase(_tapped, active);
    _tapped.push_back(active);
}

// The first is meant. The own objects come first, then the smaller ones, and last what is selected. Whoever waits for a
// tap may want others.
void Selector::Sort(std::vector<PickInfo>& picks) const
{
    const PickInfo* active = ActiveSelection();
    // Tuples compare from left to right, and false comes before true. An object not yet tapped
    // here has turn 0, so a foreign one goes before an own one that has had its turn.
    const auto rank = [&](const PickInfo& pick) {
        const bool isActive = active && active->IsObject() && active->_id == pick._id;
        const auto tapped = std::ranges::find(_tapped, pick._id);
        const auto turn = tapped == _tapped.end() ? 0 : tapped - _tapped.begin() + 1;
        return std::tuple(isActive, turn, !ActorKind::IsMyId(pick._id.owner), pick._pickRange);
    };
    std::ranges::stable_sort(picks, {}, rank);
    // Done last, so the taker's wish outweighs the rank; stable, so the rank still holds among
    // those it prefers and among the rest.
    if (const auto taker = TapTaker::Current(); taker && taker->prefers)
        std::ranges::stable_partition(picks, taker->prefers);
}

void Selector::HandleDoubleTap(Vector2 position)
{
    // A tap that an order has taken selects nothing, and so does the one after it.
    if (PickBlocked() || !_tapHasSelected) return;
    // Quick taps on two neighbours are no double tap.
    if (glm::distance(position, _pickScreenPos) > DoubleTapReach * ui::Stage::GetScale())
        return HandleSimpleTap(position);
    const PickInfo* active = ActiveSelection();
    if (!active || !active->IsObject()) return;
    const DiplomacyType relation = active->GetDiplomacy();
    if (relation != DiplomacyType::Owner && relation != DiplomacyType::Friend) return;
    const auto group = GetAllTheSameGroupPickInfos(*active);
    if (group.size() > 1) StartRoutine(WaitAndSetMultiSelections(group));
    const auto actor = ActorManager::Instance()->TryGetActor(active->_id);
    // Also raised for an object without companions, and before the group is selected, which takes
    // two more frames.
    if (actor && actor->IsVisible()) OnActorDoubleTap.Raise(*actor);
}

// A wreck is none of them.
static bool IsTroopInSight(const Actor& actor)
{
    return actor.Exposed() && actor.IsTroop() && !actor.HasState(MapObjState::DEAD);
}

// All troops of the same weapon and the same side.
std::vector<PickInfo> Selector::GetAllTheSameGroupPickInfos(const PickInfo& pick) const
{
    std::vector<PickInfo> group;
    const DiplomacyType relation = pick.GetDiplomacy();
    ActorManager::Instance()->ForeachActor([&](Actor& actor) {
        if (IsTroopInSight(actor) && actor.WeaponType() == pick._weaponType && actor.GetDiplomacy() == relation)
            group.push_back(PickInfo::Of(actor));
        return false;
    });
    Sort(group);
    return group;
}

// By value: the caller's vector is gone before the routine goes on after its wait.
Routine Selector::WaitAndSetMultiSelections(std::vector<PickInfo> group)
{
    co_await Frames(2);
    SetMultiSelections(group, SelectedBy::Box);
}

// --- Boxes

static Vector2 PixelOf(const ui::Event& gesture)
{
    return Screen::ToScreen(gesture.place * ui::Stage::GetScale());
}

// Opens the box, whose far corner HandleSwipe then moves. If a swipe is under way when the press
// ends, the box stays, and the end of the swipe closes it and picks.
void Selector::HandleLongTap(ui::Event& gesture)
{
    if (PickBlocked() || IsForbiddenLongTap) return;
    if (gesture.phase == ui::Event::Phase::Begin && !_box) {
        _box = {PixelOf(gesture), PixelOf(gesture)};
        OnBoxChange.Raise(_box);
    } else if (gesture.phase == ui::Event::Phase::End && !_swiping) {
        CloseBox(false); // nobody has drawn one: it ends as a tap
    }
}

void Selector::MoveBox(const ui::Event& gesture)
{
    _box->second = PixelOf(gesture);
    OnBoxChange.Raise(_box);
}

void Selector::CloseBox(bool picks)
{
    if (!_box) return;
    const auto [a, b] = *std::exchange(_box, std::nullopt);
    OnBoxChange.Raise(_box);
    // The corners are put in order, so the direction of drawing doesn't matter: from (300, 80) to
    // (100, 200) gives (100, 80) and (300, 200).
    if (picks) BoxPickTroops(glm::min(a, b), glm::max(a, b));
}

// A box is drawn wider by so many pixels, the more the farther the camera is.
static float MarginOf(int32_t layer)
{
    std::array<int32_t, 4> margins{0, 10, 20, 20};
    std::string setting;
    if (GameUtils::TryGetValueInGameJson("select_range", setting)) {
        const std::vector<int32_t> given = config::ReadInts(setting, '|');
        // Copies no more than both hold: "5|15" gives 5, 15, 20, 20, and a fifth number is
        // ignored.
        std::copy_n(given.begin(), std::min(given.size(), margins.size()), margins.begin());
    }
    return static_cast<float>(margins[std::clamp(layer, 0, static_cast<int32_t>(margins.size()) - 1)]);
}

static bool IsBusy(const Actor& actor)
{
    return actor.HasState(MapObjState::Occupying) || actor.HasState(MapObjState::Buiding) ||
           actor.HasState(MapObjState::Leveluping) || actor.HasState(MapObjState::Repairing);
}

void Selector::BoxPickTroops(Vector2 bottomLeft, Vector2 topRight, bool playerOnly)
{
    const auto camera = TerrainCamera::Instance();
    const Vector2 margin(MarginOf(camera->LayerIndex()));
    const Vector3 a = camera->ScreenToGroundPoint(bottomLeft), b = camera->ScreenToGroundPoint(topRight);
    std::vector<PickInfo> picks;
    // On the ground the upper edge is longer than the lower one: all around is looked at.
    const int32_t reach = ToInt(std::ceil(glm::distance(a, b)));
    ActorManager::Instance()->ForeachActorInRange((a + b) * 0.5f, reach, [&](Actor& actor) {
        // Own troops drop out when busy, others only when playerOnly is set.
        if (!IsTroopInSight(actor) || (actor.IsMy() ? IsBusy(actor) : playerOnly)) return false;
        // Of all that are on the screen, aircraft count by the ground below.
        const Vector3 place = actor.TransformPosLogic();
        const Vector3 pixel = camera->LogicPosToScreen(playerOnly ? Vector3(place.x, 0, place.z) : place);
        const bool isInside = glm::all(glm::greaterThan(Vector2(pixel), bottomLeft - margin)) &&
                              glm::all(glm::lessThan(Vector2(pixel), topRight + margin));
        if (pixel.z > 0 && isInside) picks.push_back(PickInfo::Of(actor));
        return false;
    });
    SetMultiSelections(picks, SelectedBy::Box);
}

void Selector::SelectAllVisibleTroops()
{
    BoxPickTroops({0, 0}, Screen::Size(), true);
}

// --- Swipes

void Selector::HandleSwipe(ui::Event& gesture)
{
    if (PickBlocked()) return;
    const bool begins = gesture.phase == ui::Event::Phase::Begin, ends = gesture.phase == ui::Event::Phase::End;
    // A swipe counts only from its beginning: one that began while picking was blocked, or that
    // EndGestures has ended, is ignored until the next begins.
    if (!begins && !_swiping) return;
    if (gesture.isCutShort) return EndGestures();
    _swiping = !ends;
    // While a box is open the swipe belongs to it: OnSwipe isn't raised and the camera doesn't
    // follow.
    if (_box) return ends ? CloseBox(true) : MoveBox(gesture);
    EventBroadcast event;
    OnSwipe.Raise(gesture, event);
    if (event.Skipped()) return;
    if (ends)
        TerrainCamera::Instance()->SwipeCameraEnd();
    else
        TerrainCamera::Instance()->SwipeCamera(gesture);
}

void Selector::EndGestures()
{
    CloseBox(false);
    if (!std::exchange(_swiping, false)) return;
    TerrainCamera::Instance()->SwipeCameraEnd();
    OnSwipeLost.Raise();
}
