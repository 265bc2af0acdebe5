/*
 * Checks how the battlefield's settings and the map's own row decide together whether a city is
 * special, which rule it follows and which model it gets. Each case replaces both tables and then
 * asks about the same place.
 */
#include "client/battle/map/SpecialCities.h"
#include "client/core/Session.h"
#include "config/tables/battlefield.h"
#include "config/tables/territory.h"
#include "tests/fixtures/Content.h"
#include "tests/fixtures/OnMap.h"

using namespace GameUtils;

TEST_F(OnMap, SpecialCitiesDependOnTheBattlefield)
{
    const Vector2D place{1100, 1700};
    const int32_t territory = GetTerrainId(place);
    // The map rows below are keyed by this territory, so without a real one the cases would prove
    // nothing.
    ASSERT_NE(territory, 0);
    Content::SetRows<TSpecialCityRules>({{.id = 3, ._modelId = "fortress"}});

    // With both settings at 0 the row's rule 3 is ignored and -1 comes back. Either setting brings
    // the rule in, but the model also needs specialCity and cityType 2.
    const struct {
        int32_t cities, gangCities, cityType;
        bool isSpecial;
        int32_t rule;
        const char* model;
    } cases[] = {
        {0, 0, 2, false, -1, ""}, {0, 1, 2, false, 3, ""}, {1, 0, 2, true, 3, "fortress"}, {1, 0, 1, false, 3, ""}};
    for (const auto& each : cases) {
        Content::SetRows<TInitGConfig>(
            {{.battlefieldId = 1, .specialCity = each.cities, .specialGangCity = each.gangCities}});
        Content::SetRows<TMapDataEditor>(
            {{._mapId = "river", .terId = territory, .cityType = each.cityType, .cityRule = 3}});
        EXPECT_EQ(IsSpecialCity(place), each.isSpecial);
        EXPECT_EQ(GetCityRuleId(place), each.rule);
        EXPECT_EQ(GetCityModelName(place), each.model);
        // Asked by territory instead of by place, the answer is yes in all four cases, even where
        // the place itself is not special.
        EXPECT_TRUE(IsSpecialCity(territory));
    }
    // The last case left rule 3 in force, so the -1 comes from the missing battle alone.
    Session::EnterBattleData->battleId = 0;
    EXPECT_EQ(GetCityRuleId(territory), -1);
}
