#include "client/battle/select/MapTap.h"

#include "client/battle/camera/TerrainCamera.h"
#include "client/battle/objects/ActorManager.h"
#include "client/battle/objects/DiplomacyManager.h"
#include "client/battle/select/Selector.h"
#include "client/core/ConfigSets.h"
#include "config/tables/army.h"

#include <algorithm>
#include <cmath>

static constexpr int32_t Naval = 2;

MapTap::MapTap(const std::vector<PickInfo>& picks) : picks(picks)
{
    const Ref<Selector> selector = Selector::Instance();
    _point = TerrainCamera::Instance()->ScreenToGroundPoint(selector->PickScreenPos());
    _radius = std::sqrt(32.f * static_cast<float>(std::max<size_t>(selector->Selections().size(), 1) - 1));
}

bool MapTap::IsFoe(const PickInfo& pick)
{
    const DiplomacyType relation = pick.GetDiplomacy();
    return relation == DiplomacyType::Enemy || relation == DiplomacyType::Surrender;
}

// Whoever fights his way there fights them, too.
static bool AreFoesAround(Vector3 place)
{
    constexpr int32_t Around = 100;
    bool areThere = false;
    ActorManager::Instance()->ForeachActorInRange(place, Around, [&](Actor& actor) {
        areThere = actor.Exposed() && glm::distance(actor.TransformPosLogic(), place) < Around &&
                   MapTap::IsFoe(PickInfo::Of(actor));
        return areThere;
    });
    return areThere;
}

bool MapTap::IsAtPeace() const
{
    using enum DiplomacyType;
    const auto isPeaceful = [](const PickInfo& pick) {
        const DiplomacyType relation = pick.GetDiplomacy();
        return pick.IsObject() && !pick._id.isNpc() && (relation == Friend || relation == Neutral);
    };
    // Enemies may stand on the same pile.
    return std::ranges::any_of(picks, isPeaceful) && std::ranges::none_of(picks, IsFoe) && !AreFoesAround(_point);
}

bool MapTap::IsOnShield() const
{
    const auto isOpen = [](const PickInfo& pick) {
        const Ref<Actor> actor = ActorManager::Instance()->TryGetActor(pick._id);
        return IsFoe(pick) && !(actor && actor->isGod());
    };
    return std::ranges::any_of(picks, IsFoe) && std::ranges::none_of(picks, isOpen);
}

bool MapTap::IsOpen(int32_t armyType) const
{
    const auto* type = Config<TCombatArmyType>().armyTypeMap.Get(armyType);
    return !type || type->serviceType == Naval || TerrainDatabase::IsTerrainChanged(Point2D()) ||
           TerrainDatabase::IsSea(_point);
}

bool MapTap::FindPlace(const PickInfo& unit, Vector2D& place)
{
    place = Spread();
    if (IsOpen(unit._armyType)) return true;
    if (!GameUtils::CheckCanPass(Point2D(), unit._armyType, 0, place)) return false;
    _radius = std::min(_radius, 64.f);
    GameUtils::CheckCanPass(Point2D(), unit._armyType, _radius, place);
    return true;
}
