#pragma once

#include "client/names.h"
#include "protocol/messages/ls/army_production.h"
#include "protocol/messages/ls/globallist_build.h"

#include <string>
#include <vector>

// A line of the build page: a building that stands around the centre, or one that could.
struct BuildId {
    Shared<CurrBuildInfo> _mapInfo;
    Shared<CreateUnitInfo> _buidInfo;

    int32_t WeaponType() const { return _mapInfo ? _mapInfo->weapType : _buidInfo->type; }
    MapObjId Id() const { return _mapInfo ? _mapInfo->mapObjId : MapObjId(); }
    // The same after news have come.
    bool IsSame(const BuildId& other) const { return Id() == other.Id() && WeaponType() == other.WeaponType(); }
};

// What the server tells of a centre's buildings, and what the land there allows.
class CentreBuildings {
public:
    enum OrderType { Common, Type };

    CentreBuildings() = default;
    // The land is known by a place in it.
    CentreBuildings(const Shared<BuildListInfoRes::Data>& list, const MapObjId& centre, const Vector2D& land);

    const BuildListInfoRes::Data& List() const { return *_list; }
    // The centre itself; none when the server has not told of it.
    const Shared<CurrBuildInfo>& Centre() const { return _centre; }
    std::vector<Shared<CurrBuildInfo>> All() const;

    // Those where something can be done come first; or by their kind.
    std::vector<BuildId> Rows(OrderType order) const;

    // There is enough for it, and nothing stands in the way.
    bool CanLevelUpOrBuild(const BuildId& row) const;
    bool IsAtMaxLevel(const BuildId& row) const;
    bool IsCentre(const BuildId& row) const { return row._mapInfo && row._mapInfo == _centre; }
    struct Cost {
        int32_t goods, count;
        bool isEnough;
    };
    std::vector<Cost> CostsOf(const BuildId& row) const;

    // What is being done there, in the order in which it began.
    std::vector<Shared<CurrBuildInfo>> GetCurrBuildInfoList() const;

    bool CannotCreate = false, CannotUpgrade = false, IsSpecialCity = false;
    int32_t SpecialCityRuleId = -1;

private:
    std::vector<BuildId> RowsByState() const;
    std::vector<BuildId> RowsByType() const;
    bool HasFreePlace() const;

    Shared<BuildListInfoRes::Data> _list;
    Shared<CurrBuildInfo> _centre;
};
