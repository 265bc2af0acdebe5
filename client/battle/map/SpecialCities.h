#pragma once

#include "client/names.h"
#include "config/tables/Lists.h"

#include <cstdint>
#include <string>

namespace qv {
struct MapDataEditor;
struct SpecialCityRules;
struct Vector2D;
}

// Some battlefields have cities with rules and a look of their own. See also GetMapData in TerrainDatabase.h.
namespace GameUtils {

bool HasSpecialCity();
bool HasSpecialGangCity();
bool IsSpecialBattle();

bool IsSpecialCity(const Vector2D& point);
// Any territory with a rule, whatever the battlefield's settings say.
bool IsSpecialCity(int32_t terId);
// -1: there are no rules.
int32_t GetCityRuleId(const Vector2D& point);
int32_t GetCityRuleId(int32_t terId);
// Empty: it looks like any other.
std::string GetCityModelName(const Vector2D& point);
// What the map tells of the territory there, whatever the battlefield's settings say; none when it tells nothing.
const MapDataEditor* FindTerritory(const Vector2D& point);

}

// What each city with these rules brings at a time; none without rules, and where they name no product.
std::optional<config::GoodsCount> ProductOf(const SpecialCityRules* rules);
