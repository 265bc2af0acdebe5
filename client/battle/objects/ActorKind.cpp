/*
 * Answers questions about a map object from its numbers alone: who owns it, by the bits of the
 * owner id and the player's own session, and what it can do or hurt, by state bits and config
 * rows. A missing row gives a plain answer instead of a failure.
 */
#include "client/battle/objects/ActorKind.h"

#include "client/core/ConfigSets.h"
#include "client/session/player/PlayerManager.h"
#include "client/session/player/PlayerShortcuts.h"
#include "config/tables/army.h"
#include "config/tables/weapon.h"
#include "protocol/messages/common/map_object.h"
#include "protocol/messages/ls/quick.h"

#include <fmt/format.h>

#include <charconv>

bool ActorKind::IsMyId(int64_t owner)
{
    return owner == PlayerManager::MainPlayer()._id;
}

// An owner of 0 fails the test of the high bits, so it does not match even when GangId() gives 0.
bool ActorKind::IsMyGangId(int64_t owner)
{
    return IsPlayerGangId(owner) && owner == GameUtils::GangId();
}

bool ActorKind::IsMyGangMemberId(int64_t owner, int64_t gangId)
{
    return IsPlayerId(owner) && !IsMyId(owner) && IsMyGangId(gangId);
}

bool ActorKind::IsMyCampId(int64_t owner)
{
    // The low four bits hold the camp: 0x7000000000000003 is camp 3.
    return IsCampId(owner) && (owner & 15) == PlayerManager::MainPlayer()._campId;
}

int32_t ActorKind::QuickFunctionOf(int32_t value)
{
    constexpr std::pair<int32_t, int32_t> functions[] = {
        {MapObjState::Buiding, QuickFunction::Build},
        {MapObjState::Leveluping, QuickFunction::BuildUpLevel},
        {MapObjState::RebuildingToCity, QuickFunction::RebuildCity},
        {MapObjState::RebuildingToDistrict, QuickFunction::RebuildCity},
        {MapObjState::Pacifying, QuickFunction::Pacify},
        {MapObjState::Destroying, QuickFunction::Destroy},
    };
    // The first match in the table wins when several bits are set.
    for (const auto& [state, function] : functions)
        if (MatchState(value, state)) return function;
    return 0;
}

bool ActorKind::CanDamageTp(int32_t attackerWeapon, int32_t targetArmyType)
{
    const auto* target = Config<TCombatArmyType>().armyTypeMap.Get(targetArmyType);
    const auto* weapon = Config<TCombatWeaponInfo>().Get(attackerWeapon);
    return target && weapon && weapon->AttackFactor(target->defenceType) > 0.001f;
}

std::string ActorKind::MapObjIdToString(const MapObjId& id)
{
    return fmt::format("{}.{}", id.owner, id.instance);
}

std::optional<MapObjId> ActorKind::TryParseMapObjId(std::string_view text)
{
    MapObjId id;
    const char* end = text.data() + text.size();
    const auto owner = std::from_chars(text.data(), end, id.owner);
    // The end is tested before the dot is read, as a string_view need not have a terminator.
    // "12.5" gives 12 and 5; "12", "12." and "12.5x" give nothing.
    if (owner.ec != std::errc() || owner.ptr == end || *owner.ptr != '.') return {};
    const auto instance = std::from_chars(owner.ptr + 1, end, id.instance);
    if (instance.ec != std::errc() || instance.ptr != end) return {};
    return id;
}

std::string ActorKind::GetArmyTypeString(int32_t weaponType)
{
    const auto* weapon = Config<TCombatWeaponInfo>().Get(weaponType);
    return weapon ? weapon->name() : "Unknown";
}
