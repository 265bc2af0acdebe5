#pragma once

#include "protocol/codec/Map.h"
#include "protocol/messages/client/query.h"
#include "standin/battle/field/Forces.h"
#include "standin/battle/field/Ground.h"

#include <functional>

namespace standin {

// Cities, and whose the land around them is.
class Land {
public:
    Land(Forces& forces, const Ground& ground) : forces(forces), ground(ground) {}

    const std::vector<Ground::Territory>& Territories() const { return ground.territories; }
    int32_t IdAt(const qv::Vector2D& place) const { return ground.LandAt(place); }
    // The areas that have cities, and how many of them are free.
    std::map<int32_t, std::pair<int32_t, int32_t>> Areas() const;
    // None when all are taken. Area 0 leaves the choice.
    const Ground::Territory* FindFreeCity(int32_t area) const;
    // Where the members of an alliance are; 0: nowhere yet.
    int32_t AreaOf(int64_t alliance) const;
    // Where the side's foremost unit began; without a city any place worth seeing.
    qv::Vector2D Front(const Side& side) const;

    // None where there is none now.
    const Unit* CityAt(const Ground::Territory& territory) const;
    // The city where nobody starts, if there is one.
    const Unit* Citadel() const;
    // Alone or with its alliance.
    bool HoldsCitadel(const Side& side) const
    {
        const Unit* citadel = Citadel();
        return citadel && side.Holds(citadel->state.id.owner);
    }
    qv::SynCityList::Data CitiesOf(const Side& side) const;
    int32_t CountCities(const Side& side) const { return static_cast<int32_t>(CitiesOf(side).cities.size()); }
    // To which of its owner's cities a building belongs: the nearest one, as long as nobody has decided otherwise.
    qv::MapObjId CityOf(const Unit& building) const;
    // Of a city, or of the one that a building belongs to. None where there is no city; whoever adds a unit moves it.
    Depot* DepotAt(const qv::MapObjId& building);
    // False when they aren't the side's own building and city.
    bool GiveTo(const Side& side, const qv::MapObjId& building, const qv::MapObjId& city);
    // To a city of the side's alliance, which is stronger for him. False when it isn't one, or takes no more.
    bool SendOfficer(const Side& side, const qv::MapObjId& city, const qvio::Shared<qv::GangOfficer>& officer);
    void RecallOfficer(const Side& side);
    // Of all the side's cities, also of later ones.
    void SetEmblem(Side& side, int32_t emblem);

    // Of each territory; 0: nobody.
    qvio::Map<int32_t, int64_t> Owners() const;
    // The same, but works that raiders hold are theirs, and a place where somebody can still begin is nobody's.
    qvio::Map<int32_t, int64_t> Holders() const;
    // As everybody knows them.
    const qvio::Map<int32_t, int64_t>& KnownOwners() const { return owners; }
    // Tells of new ones.
    void UpdateOwners();
    std::function<void()> onNewOwners;

private:
    // None where there are none now.
    const Unit* WorksAt(const Ground::Territory& territory) const;

    Forces& forces;
    const Ground& ground;
    qvio::Map<int32_t, int64_t> owners;
};

// Of the kinds that can stand in a city's place.
bool IsCity(const qv::EnterAttr& object);

}
