/*
 * Answers which cities of the current battlefield follow rules of their own. A point is first
 * turned into a territory id, and the id together with the battlefield's map file finds the row.
 * Some questions also ask the battlefield's settings and some don't, so the functions can't stand
 * in for each other.
 */
#include "client/battle/map/SpecialCities.h"

#include "client/battle/map/TerrainDatabase.h"
#include "client/core/ConfigSets.h"
#include "client/core/Session.h"
#include "client/session/battlefield/BattlefieldSwitches.h"
#include "client/session/battlefield/CurrentBattle.h"
#include "config/tables/battlefield.h"
#include "config/tables/territory.h"

static constexpr int32_t SpecialCity = 2; // of cityType

static const MapDataEditor* TerritoryOf(int32_t terId)
{
    // Without a current battlefield there is no map file to look under, so no territory is found.
    const Battlefield* battlefield = CurrentBattle::Row();
    return battlefield ? Config<TMapDataEditor>().Get({battlefield->mapFile(), terId}) : nullptr;
}

const MapDataEditor* GameUtils::FindTerritory(const Vector2D& point)
{
    return TerritoryOf(GetTerrainId(point));
}

bool GameUtils::HasSpecialCity()
{
    // A battlefield without a settings row has none, and so has one with any value but 1.
    const InitGConfig* settings = Config<TInitGConfig>().Get(CurrentBattle::Id());
    return settings && settings->specialCity == 1;
}

bool GameUtils::HasSpecialGangCity()
{
    const InitGConfig* settings = Config<TInitGConfig>().Get(CurrentBattle::Id());
    return settings && settings->specialGangCity == 1;
}

bool GameUtils::IsSpecialBattle()
{
    return HasSpecialCity() || HasSpecialGangCity();
}

// Goes by the city's type, while the one that takes an id goes by its rule: the two can differ for
// the same territory.
bool GameUtils::IsSpecialCity(const Vector2D& point)
{
    const MapDataEditor* territory = GetMapData(point);
    return territory && territory->cityType == SpecialCity;
}

bool GameUtils::IsSpecialCity(int32_t terId)
{
    const MapDataEditor* territory = TerritoryOf(terId);
    return territory && territory->cityRule > 0;
}

int32_t GameUtils::GetCityRuleId(const Vector2D& point)
{
    return GetCityRuleId(GetTerrainId(point));
}

int32_t GameUtils::GetCityRuleId(int32_t terId)
{
    // Outside special battles the map isn't asked, so a rule that it names still gives -1.
    const MapDataEditor* territory = IsSpecialBattle() ? TerritoryOf(terId) : nullptr;
    return territory ? territory->cityRule : -1;
}

std::string GameUtils::GetCityModelName(const Vector2D& point)
{
    const MapDataEditor* territory = GetMapData(point);
    if (!territory || territory->cityType != SpecialCity) return "";
    const SpecialCityRules* rules = Config<TSpecialCityRules>().Get(territory->cityRule);
    return rules ? rules->modelId() : "";
}

std::optional<config::GoodsCount> ProductOf(const SpecialCityRules* rules)
{
    const std::vector<int32_t> product = rules ? config::ReadInts(rules->produceGoods(), '|') : std::vector<int32_t>();
    // Exactly two numbers make a product: "7|50" gives {7, 50}, while "7" or "7|50|1" gives none.
    if (product.size() != 2) return {};
    return config::GoodsCount{product[0], product[1]};
}
