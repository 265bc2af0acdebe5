/*
 * Lets the player pick on the map where a base's new units gather. Arming the order draws a ring
 * as wide as the base's reach. A tap is checked for map bounds, passage, distance and ground, and
 * it is either refused with a text and a marker, or sent to end the order. Stop removes the ring
 * and puts the marker back to the base's own point.
 */
#include "client/battle/affairs/PanelInternalAffaris.h"
#include "client/battle/affairs/PanelInternalAffarisBuild.h"
#include "client/battle/commands/PickOrder.h"
#include "client/battle/objects/ActorKind.h"
#include "client/battle/objects/ArmyType.h"
#include "client/battle/select/RallyPoint.h"
#include "client/core/ConfigSets.h"
#include "client/core/loading/ResourceLoader.h"
#include "client/session/scenes/Game.h"
#include "client/ui/boxes/Confirm.h"
#include "config/tables/army.h"
#include "engine/assets/Prefab.h"
#include "engine/model/Renderer.h"
#include "protocol/messages/client/order.h"
#include "protocol/messages/common/map_object.h"

#include <cmath>
#include <optional>

// Tells a base where its new units gather.
class CmdAssembly : public PickOrder {
public:
    CmdAssembly() : PickOrder("RALLYPOINY") {}

    bool CanRun() override;
    void Run() override;
    void Stop() override;

protected:
    // The ring and the checks in OnPick both start from the first executor, so they concern the
    // same base.
    void OnArmed() override { ShowRallyPointRange(Executors().front()); }
    void OnPick(MapTap& tap) override;

private:
    // How far away its units may gather, if there is a limit.
    static std::optional<float> RadiusOf(const PickInfo& base);
    // The key of the text that tells why they can't gather there; empty when they can.
    static std::string FindFault(const PickInfo& base, const MapTap& tap, const Vector2D& place);
    void ShowRallyPointRange(const PickInfo& base);

    Ref<Object> _rangeShow;
};
COMPONENT(CmdAssembly);

bool CmdAssembly::CanRun()
{
    const PickInfo* base = Selector::Instance()->ActiveSelection();
    // There may be no selection. The lines below use base untested, so they rely on HasOne being
    // false then.
    if (!RallyPoint::HasOne(base)) return false;
    for (int32_t state : {MapObjState::RUIN, MapObjState::Buiding, MapObjState::Destroying})
        if (ActorKind::MatchState(base->_state, state)) return false;
    return ActorKind::IsMyId(base->_id.owner);
}

void CmdAssembly::Run()
{
    // The place is picked on the map.
    if (const PickInfo* base = Selector::Instance()->ActiveSelection(); base && PanelInternalAffarisBuild::Instance())
        PanelInternalAffaris::ShowOnMap(PickInfo(*base));
    PickOrder::Run();
}

void CmdAssembly::Stop()
{
    PickOrder::Stop();
    // There is no ring if the prefab or the base's config row wasn't found.
    if (!_rangeShow) return;
    _rangeShow->Destroy();
    // Where they gather now, in place of the last try.
    if (const PickInfo* base = Selector::Instance()->ActiveSelection())
        Selector::Instance()->RefreshRallyPoint(base->RallyPoint, true);
}

void CmdAssembly::OnPick(MapTap& tap)
{
    const PickInfo& base = Executors().front();
    // Taken once, so that the check, the marker and the request all concern the same place.
    const Vector2D place = tap.Spread();
    if (const std::string fault = FindFault(base, tap, place); !fault.empty()) {
        // Marks the refused place with false. The order isn't finished, so the player can try
        // another one.
        Selector::Instance()->RefreshRallyPoint(place, false);
        return Tell(fault);
    }
    Send<BuildingBaseRallyPointReq>({.buildingId = base._id, .mapId = Game::Instance()->CurrentMapId(), .dest = place});
    Finish();
}

std::optional<float> CmdAssembly::RadiusOf(const PickInfo& base)
{
    const auto* type = Config<TCombatArmyTypeNew>().Get(base._armyType);
    // No config row means no limit, which FindFault turns into an infinite radius.
    if (!type) return {};
    return static_cast<float>(type->rallyPointRadius);
}

std::string CmdAssembly::FindFault(const PickInfo& base, const MapTap& tap, const Vector2D& place)
{
    // Tests the tapped point, before the ground is looked up. The distance and the ground below
    // are tested at the spread place, which is the one that gets sent.
    if (!TerrainDatabase::IsInside(tap.Point2D())) return "RALLYPOINTINVALIDPOSITION";
    if (base._armyType == ArmyType::LandBase && !tap.CanPass(base._armyType)) return "100019";
    const Vector2D from = base.LogicPos2D();
    // The edge still counts as within reach: from (100, 100) to (130, 140) is 50, which a radius
    // of 50 allows and 49 refuses.
    if (std::hypot(place.x - from.x, place.y - from.y) > RadiusOf(base).value_or(INFINITY))
        return "RALLYPOINTINVALIDRANGE";

    const int32_t ground = TerrainDatabase::getPassabilityType({place.x, 0, place.y});
    // Land bases need firm ground and naval bases ocean; other kinds may gather on any ground.
    const bool fits = base._armyType == ArmyType::LandBase    ? TerrainDatabase::IsFirm(ground)
                      : base._armyType == ArmyType::NavalBase ? ground == TerrainDatabase::Ocean
                                                              : true;
    return fits ? "" : "RALLYPOINTINVALIDPOSITION";
}

void CmdAssembly::ShowRallyPointRange(const PickInfo& base)
{
    const auto ring = ResourceLoader::LoadFromKernelBundle<Prefab>("Effect", "rangeShow.prefab");
    const auto radius = RadiusOf(base);
    // Without a limit there is no ring to draw.
    if (!ring || !radius) return;
    constexpr float RangeScale = 0.0076666665f; // of the ring's own radius
    constexpr Colour Blue{0, 0.2078f, 0.8078f, 0.4902f};
    _rangeShow = ring->Make();
    // Without a renderer the ring keeps the prefab's colour.
    if (const auto renderer = _rangeShow->GetBelow<Renderer>(true))
        renderer->OwnMaterial()->SetColour("_TintColor", Blue);
    _rangeShow->SetPosition(base.LogicPos() + Vector3(0, 1, 0));
    // Turns the radius into a scale: 300 gives about 2.3.
    _rangeShow->SetLocalScale(Vector3(*radius * RangeScale));
}
