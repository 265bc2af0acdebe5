#pragma once

#include "client/names.h"
#include "client/ui/boxes/ConsumeData.h"
#include "protocol/messages/ls/army_production.h"
#include "protocol/messages/ls/globallist_build.h"

#include <string>
#include <vector>

// A line of the build page: a building that stands around the centre, or one that could.
struct BuildRow {
    Shared<CurrBuildInfo> building; // one of the two
    Shared<CreateUnitInfo> offer;

    int32_t weaponType = 0;
    std::vector<Shared<UnLockCondition>> conditions;
    std::vector<ConsumeData> costs; // of its next level
    bool isAtMaxLevel = false;

    explicit operator bool() const { return building || offer; }
    MapObjId Id() const { return building ? building->mapObjId : MapObjId(); }
    // The same after news have come.
    bool IsSame(const BuildRow& other) const { return Id() == other.Id() && weaponType == other.weaponType; }
    // Something stands in its way that no goods buy.
    bool IsLocked() const { return offer && offer->state.value != ToBuildState::can; }
    // There is enough for it, and nothing stands in the way.
    bool CanGrow() const;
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
    bool IsCentre(const BuildRow& row) const { return row.building && row.building == _centre; }
    std::vector<Shared<CurrBuildInfo>> All() const;

    // Those where something can be done come first; or by their kind.
    std::vector<BuildRow> Rows(OrderType order) const;

    // What is being done there, in the order in which it began.
    std::vector<Shared<CurrBuildInfo>> GetCurrBuildInfoList() const;
    // What is being done to a building, or that it waits for that; empty when neither is so.
    std::string WorkOn(const CurrBuildInfo& building) const;
    // By the constants of MapObjState.
    static std::string WorkText(int32_t process, int32_t weaponType);

    bool CannotCreate = false, CannotUpgrade = false, IsSpecialCity = false;
    int32_t SpecialCityRuleId = -1;

private:
    std::vector<ConsumeData> CostsOf(int32_t money, const Map<int32_t, int32_t>& goods) const;
    BuildRow RowOf(const Shared<CurrBuildInfo>& building) const;
    BuildRow RowOf(const Shared<CreateUnitInfo>& offer) const;
    bool HasFreePlace() const;

    Shared<BuildListInfoRes::Data> _list;
    Shared<CurrBuildInfo> _centre;
};
