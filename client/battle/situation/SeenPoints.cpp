/*
 * Keeps lists of seen points in the device's preferences, one text for each kind, role and battle,
 * and looks names up in them.
 */
#include "client/battle/situation/SeenPoints.h"

#include "client/core/Session.h"
#include "config/tables/Lists.h"
#include "engine/device/Preferences.h"
#include "protocol/messages/common/map.h"

#include <algorithm>

static std::string KeyOf(const char* kind)
{
    const auto& battle = *Session::EnterBattleData;
    return kind + std::to_string(battle.roleId) + std::to_string(battle.battleId);
}

std::string SeenPoints::NameOf(const MapObjId& npc)
{
    return std::to_string(npc.owner) + "," + std::to_string(npc.instance);
}

void SeenPoints::Keep(const char* kind, const std::string& names)
{
    Preferences::SetText(KeyOf(kind), names);
}

bool SeenPoints::Has(const char* kind, const std::string& name)
{
    // Names are compared whole, piece by piece, so "1,2" isn't found in a text that holds just
    // "1,23|".
    const auto seen = config::Split(Preferences::GetText(KeyOf(kind)), '|');
    return std::ranges::find(seen, name) != seen.end();
}
