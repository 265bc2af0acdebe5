#pragma once

#include "client/names.h"
#include "engine/object/Signal.h"
#include "protocol/messages/client/objects.h"
#include "protocol/messages/client/query.h"
#include "protocol/messages/ls/login.h"

#include <string>
#include <vector>

// The player's role on the current battlefield.
class PlayerInfo {
public:
    bool _hasBorn = false; // it has a place on the map
    int64_t _id = 0;
    int64_t _ganId = 0; // its alliance; -1 after leaving one
    int32_t _campId = 0;
    std::string _name;
    int32_t _level = 0;
    int32_t _curXp = 0;
    int32_t _maxXp = 0;
    int32_t _capitalId = 0; // instance of the city; 0 or less: none
    std::string _capitalName;
    int32_t _money = 0;
    int32_t _crystal = 0;
    int32_t _gold = 0; // the lobby's money
    std::string _rank;
    int32_t _moneyRate = 0;
    bool _haveTers = false;
    int32_t _curArmyNum = 0;
    int32_t _maxArmyNum = 0;
    int32_t _curLeaderPower = 0;
    int32_t _maxLeaderPower = 0;
    int64_t _totalPrize = 0;
    int32_t _curGangLeaderPoint = 0;
    int32_t _curPolicyPoint = 0;
    int32_t _maxPolicyPoint = 0;
    Map<int32_t, int32_t> _techTrees;
    Map<int32_t, Shared<PolicyInfo>> _policyInfos;
    // As the map server tells them, by instance.
    std::vector<Shared<CityAttr>> _cities;
    // Without those that are held for the alliance.
    std::vector<Shared<CityAttr>> CitiesMine() const;
    // As the battle server tells them.
    std::vector<Shared<CityInfo>> _cityinfos;

    int32_t diamond() const { return __diamond; }
    void setDiamond(int32_t count);
    Signal<int32_t> OnDiamondChanged;

    void Take(const SynRoleInfo::Data& role);
    void Take(const SynCityList::Data& list);

    // None when it is not the role's.
    Shared<CityAttr> TryGetCity(const MapObjId& id) const;
    Shared<CityInfo> TryGetCityInfo(const MapObjId& id) const;

private:
    int32_t __diamond = 0;
};
