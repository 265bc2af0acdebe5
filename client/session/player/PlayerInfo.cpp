/*
 * Keeps the player's state on the battlefield as the servers send it. One Take copies the role's
 * figures and the battle server's cities, the other the map server's cities. The lookups search
 * these two lists separately, so a city may be found in one and not yet in the other.
 */
#include "client/session/player/PlayerInfo.h"

#include <algorithm>

namespace {

template <class City>
Shared<City> Find(const std::vector<Shared<City>>& cities, int32_t instance)
{
    auto found = std::ranges::find_if(cities, [&](const Shared<City>& city) { return city->id.instance == instance; });
    return found == cities.end() ? Shared<City>() : *found;
}

}

void PlayerInfo::setDiamond(int32_t count)
{
    // An unchanged count raises nothing, though role data may arrive often with the same one.
    if (count == __diamond) return;
    __diamond = count;
    OnDiamondChanged.Raise(count);
}

Shared<CityAttr> PlayerInfo::TryGetCity(const MapObjId& id) const
{
    // Instances are searched only for the role's own id, as another owner's city may carry the
    // same number. Before the first role data _id is 0.
    return id.owner == _id ? Find(_cities, id.instance) : Shared<CityAttr>();
}

Shared<CityInfo> PlayerInfo::TryGetCityInfo(const MapObjId& id) const
{
    return id.owner == _id ? Find(_cityinfos, id.instance) : Shared<CityInfo>();
}

// Overwrites what the message carries. _ganId and _gold are not part of it and keep their values.
void PlayerInfo::Take(const SynRoleInfo::Data& role)
{
    _id = role.roleId;
    _campId = role.campId;
    _name = role.roleName();
    _capitalId = role.capitalId;
    _capitalName = role.capitalName();
    _curXp = role.curXp;
    _maxXp = role.maxXp;
    _level = role.level;
    _money = role.money;
    // Listeners run at this point, when the fields below still hold their old values.
    setDiamond(role.diamond);
    _crystal = role.crystal;
    _rank = role.rank();
    _moneyRate = role.moneyRate;
    _haveTers = role.haveTers;
    _curArmyNum = role.curArmyNum;
    _maxArmyNum = role.maxArmyNum;
    _curLeaderPower = role.curLeaderPower;
    _maxLeaderPower = role.maxLeaderPower;
    _cityinfos = role.cities;
    _policyInfos = role.policyInfos;
    _curPolicyPoint = role.currPolicyPoint;
    _maxPolicyPoint = role.maxPolicyPoint;
    _totalPrize = role.totalPrize;
    _techTrees = role.techTrees;
    _curGangLeaderPoint = role.curGangLeaderPoint;
}

void PlayerInfo::Take(const SynCityList::Data& list)
{
    _hasBorn = list.born;
    _cities = list.cities;
    std::ranges::sort(_cities, {}, [](const Shared<CityAttr>& city) { return city->id.instance; });
}

std::vector<Shared<CityAttr>> PlayerInfo::CitiesMine() const
{
    // Works on a copy of the list, so _cities keeps the alliance's cities. The cities themselves
    // are shared with it.
    std::vector<Shared<CityAttr>> mine = _cities;
    std::erase_if(mine, [](const Shared<CityAttr>& city) { return city->id.isGang(); });
    return mine;
}
