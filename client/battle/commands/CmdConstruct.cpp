/*
 * Puts a new building on a free place around a city, in one of two ways. If the page of internal
 * affairs is open, ChooseSlot takes the building from it and lets the player choose the place in a
 * window. Otherwise PanelConstructs gives the building, OnSelectedBuilding starts the picking,
 * OnArmed marks the free places and OnPick takes the marker nearest to the tap. Both ways go
 * through Create, which sends the request, and then Submit, which ends the order.
 */
#include "client/battle/affairs/PanelBuildSelectPos.h"
#include "client/battle/affairs/PanelInternalAffarisBuild.h"
#include "client/battle/commands/PickOrder.h"
#include "client/battle/construction/PanelConstructs.h"
#include "client/battle/objects/ActorManager.h"
#include "client/battle/objects/BuildingGroup.h"
#include "client/core/Session.h"
#include "client/core/loading/ResourceLoader.h"
#include "client/session/reports/Monitor.h"
#include "client/ui/AudioManager.h"
#include "client/ui/boxes/Confirm.h"
#include "client/ui/panels/UIManager.h"
#include "client/ui/waiting/ErrCodeManager.h"
#include "config/tables/map.h"
#include "engine/assets/Prefab.h"

#include <algorithm>

// Builds a new building on one of the free places around a city.
class CmdConstruct : public PickOrder {
public:
    CmdConstruct() : PickOrder("CONSTRUCT") {}

    bool CanRun() override;
    void Run() override;
    void Stop() override;

protected:
    void OnArmed() override;
    void OnPick(MapTap& tap) override;

private:
    void EndWithoutPlace();
    void ChooseSlot(const PanelInternalAffarisBuild& page);
    void Create(const MapObjId& centre, int32_t weapon, const Vector2D& place);
    void OnSelectedBuilding(int32_t weapon);
    void AddSlots(Actor& centre);
    void OnActorMoveToEnter(Actor& actor);
    void Submit();

    // This, the chosen weapon and the slot are still read by OnActorMoveToEnter after the order is
    // over, so Stop must leave them as they are.
    Ref<Actor> _selectActor;
    int32_t _selectedWeaponId = 0;
    // Made by AddSlots for the free places only, and destroyed in Stop.
    std::vector<Ref<Object>> _markers;
    Vector2D _slotPos;
};
COMPONENT(CmdConstruct);

bool CmdConstruct::CanRun()
{
    const auto& picks = Selector::Instance()->Selections();
    // Only a single selected object is judged by its state; none or several pass.
    if (picks.size() != 1) return true;
    constexpr int32_t busy[] = {MapObjState::Buiding, MapObjState::Destroying, MapObjState::RUIN,
                                MapObjState::RebuildingToDistrict, MapObjState::RebuildingToCity};
    return std::ranges::none_of(busy,
                                [&](int32_t state) { return ActorKind::MatchState(picks.front()._state, state); });
}

// Over at once: what has been chosen is no selection any more.
void CmdConstruct::Submit()
{
    Finish();
    Selector::Instance()->ClearSelection();
}

void CmdConstruct::Run()
{
    if (const auto page = PanelInternalAffarisBuild::Instance()) return ChooseSlot(*page);
    const PickInfo* active = Selector::Instance()->ActiveSelection();
    _selectActor = active ? ActorManager::Instance()->TryGetActor(active->_id) : nullptr;
    if (!_selectActor) {
        Tell("CONSTRUCT_CENTER_NOT_EXIST");
        return Submit();
    }
    // The panel may answer when the order object no longer exists, hence the test of self.
    UIManager::Instance()->AddPopupPanel<PanelConstructs>()->Init(active->_id, [self = Ref(this)](int32_t weapon) {
        if (self) self->OnSelectedBuilding(weapon);
    });
}

// All are taken.
void CmdConstruct::EndWithoutPlace()
{
    constexpr int32_t NoPlace = 487;
    Finish();
    ErrCodeManager::ShowServerError(NoPlace);
}

// The window of internal affairs knows what the player wants to build. The map is behind it.
void CmdConstruct::ChooseSlot(const PanelInternalAffarisBuild& page)
{
    const CentreBuildings* buildings = page.Buildings();
    const int32_t weapon = page.ChosenToBuild();
    // Without a city or a chosen building the order ends with no message.
    if (!buildings || !buildings->Centre() || weapon == 0) return Finish();
    const auto slots = PanelBuildSelectPos::SlotsOf(*buildings);
    // True for an empty list as well, so a city with no slots at all gives the same error as a
    // full one.
    if (std::ranges::all_of(slots, &PanelBuildSelectPos::Slot::taken)) return EndWithoutPlace();
    // The id and weapon are copied, as the page may be closed before the answer comes. An answer
    // after the order has stopped is ignored, and a null place means that none was chosen.
    PanelBuildSelectPos::OpenUI(
        *buildings, [self = Ref(this), centre = buildings->Centre()->mapObjId, weapon](const Vector2D* place) {
            if (!self || !self->IsRunning()) return;
            if (!place) return self->Finish();
            self->Create(centre, weapon, *place);
            self->Submit();
            if (const auto shown = PanelInternalAffarisBuild::Instance()) shown->ClearBuildSelect();
        });
}

void CmdConstruct::Create(const MapObjId& centre, int32_t weapon, const Vector2D& place)
{
    (centre.isGang() ? Monitor::BuildOrUpgradeGangBuilding : Monitor::BuildOrUpgradeBuilding)(std::to_string(weapon),
                                                                                              1);
    Send<CreateCommonBuildingReq>({.type = weapon, .pos = place});
    AudioManager::Instance()->PlayEffect("action_build_construct");
}

void CmdConstruct::OnSelectedBuilding(int32_t weapon)
{
    // The city may have gone meanwhile, and the order with it.
    if (weapon >= 1 && !_selectActor) Tell("CONSTRUCT_CENTER_NOT_EXIST");
    // The message above appears even if the order has ended; from here on a stopped order does
    // nothing, so a late answer can't start the picking. A weapon below 1 ends the order silently.
    if (!IsRunning()) return;
    if (weapon < 1 || !_selectActor) return Submit();
    _selectedWeaponId = weapon;
    // The base version by name: this class's own Run would open the panel again.
    PickOrder::Run();
}

// The map knows them, but not that of a new player's first battle, which has one city.
static std::vector<Vector3> PlacesAround(const Actor& centre)
{
    if (Session::IsTeachBattle)
        return {{2132, 0, 2551}, {2102, 0, 2532}, {2136, 0, 2507}, {2040, 0, 2522}, {2012, 0, 2547}, {2018, 0, 2595},
                {2041, 0, 2627}, {2081, 0, 2644}, {2129, 0, 2631}, {2146, 0, 2588}, {2083, 0, 2508}, {2065, 0, 2543}};
    std::vector<Vector3> places;
    // Slots are flat, so their y becomes the z of the map and the height is 0.
    if (const auto* slots = TerrainDatabase::TryGetBuildingSlot(centre.ServerPosLogic()))
        for (const auto& [slot, direction] : *slots)
            places.emplace_back(slot.x, 0, slot.y);
    return places;
}

void CmdConstruct::AddSlots(Actor& centre)
{
    const auto marker = ResourceLoader::LoadFromKernelBundle<Prefab>("Troops_Share", "buildSlot.prefab");
    // The list of markers then stays empty, and OnArmed ends the order as if all places were
    // taken.
    if (!marker) return;
    std::vector<Ref<Actor>> buildings;
    BuildingGroup::GetSubBuildings(centre, buildings);
    for (const Vector3& place : PlacesAround(centre)) {
        // A building needn't stand exactly on the slot: one 0.5 away takes it, one a full unit
        // away doesn't.
        const auto stands = [&](const Ref<Actor>& building) {
            return glm::distance(building->TransformPosLogic(), place) < 1;
        };
        if (std::ranges::any_of(buildings, stands)) continue;
        _markers.push_back(marker->Make());
        _markers.back()->SetPosition(place);
    }
}

void CmdConstruct::OnArmed()
{
    AddSlots(*_selectActor);
    if (_markers.empty()) EndWithoutPlace();
}

void CmdConstruct::OnPick(MapTap& tap)
{
    constexpr float Reach = 15.8f;
    const auto away = [&](const Ref<Object>& marker) { return glm::distance(marker->Position(), tap.Point()); };
    const auto hit = std::ranges::min_element(_markers, {}, away);
    // The test for the end must come first, because away reads the marker. A tap more than 15.8
    // from the nearest marker is ignored and the order goes on waiting.
    if (hit == _markers.end() || away(*hit) > Reach) return;
    const Vector3 place = (*hit)->Position();
    _slotPos = {place.x, place.z};
    Create(_selectActor ? _selectActor->Id() : MapObjId(), _selectedWeaponId, _slotPos);
    // This has to outlast the order, which Submit ends now, while the building enters the map
    // later. The handler removes itself when the right one comes.
    ActorManager::Instance()->OnActorMoveToEnter.Add(this, &CmdConstruct::OnActorMoveToEnter);
    Submit();
}

// The new building is selected as soon as it stands there. Whoever has turned to others meanwhile goes on with them.
void CmdConstruct::OnActorMoveToEnter(Actor& actor)
{
    // Both the place and the kind must match; other actors that enter leave the handler waiting.
    if (actor.ServerPosLogic() != _slotPos || actor.WeaponType() != _selectedWeaponId) return;
    ActorManager::Instance()->OnActorMoveToEnter.Remove(this, &CmdConstruct::OnActorMoveToEnter);
    const PickInfo* active = Selector::Instance()->ActiveSelection();
    // Having the city itself selected doesn't count as turning to something else, so the new
    // building takes over from it.
    const bool isOfCity = active && _selectActor && active->_id == _selectActor->Id();
    if (!active || !active->IsObject() || isOfCity) Selector::Instance()->SetMultiSelections({PickInfo::Of(actor)});
}

void CmdConstruct::Stop()
{
    PickOrder::Stop();
    for (const Ref<Object>& marker : _markers)
        if (marker) marker->Destroy();
    // Emptied so that a second Stop has nothing to destroy and the next run starts without old
    // markers.
    _markers.clear();
}
