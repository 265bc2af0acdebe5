/*
 * Tells listeners about a new diamond count and finds the player's own cities by id.
 */
#include "client/session/PlayerInfo.h"

#include <algorithm>

namespace {

template <class City>
Shared<City> Find(const std::vector<Shared<City>>& cities, int32_t instance)
{
    // Compares the instance alone, so callers must check the owner first; another player's city
    // could have the same number.
    auto found = std::ranges::find_if(cities, [&](const Shared<City>& city) { return city->id.instance == instance; });
    return found == cities.end() ? Shared<City>() : *found;
}

}

void PlayerInfo::setDiamond(int32_t count)
{
    // An unchanged count raises no event.
    if (count == __diamond) return;
    __diamond = count;
    OnDiamondChanged.Raise(count);
}

Shared<CityAttr> PlayerInfo::TryGetCity(const MapObjId& id) const
{
    return id.owner == _id ? Find(_cities, id.instance) : Shared<CityAttr>();
}

Shared<CityInfo> PlayerInfo::TryGetCityInfo(const MapObjId& id) const
{
    return id.owner == _id ? Find(_cityinfos, id.instance) : Shared<CityInfo>();
}
