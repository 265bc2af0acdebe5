/*
 * Looks up a territory's packed pixels; the span points into the map's own list and copies
 * nothing.
 */
#include "client/battle/situation/TerritoryPixels.h"

#include "client/battle/situation/SitutationManager.h"
#include "config/tables/map.h"

std::span<const int32_t> TerritoryPixels::Of(int32_t territory)
{
    const SubAreaCut* cut = SitutationManager::SubAreaCuts().Get(territory);
    return cut ? std::span<const int32_t>(cut->terList) : std::span<const int32_t>();
}
