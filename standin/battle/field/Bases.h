#pragma once

#include "standin/battle/field/Forces.h"
#include "standin/battle/field/Ground.h"

namespace standin {

// Troops in a base or aboard a ship neither see nor are seen. They come out when they are told to, or get an order.
class Bases {
public:
    Bases(Forces& forces, const Ground& ground) : forces(forces), ground(ground) {}

    const Unit& PutInto(Side& side, int32_t weapon, int32_t level, qv::MapObjId house);
    std::vector<const Unit*> In(const qv::MapObjId& house) const;
    // Soldiers leave a ship or a plane only where there is a shore, and get aboard only from one that is as near.
    static bool NeedsShore(const Unit& troop, const Unit& house);
    bool IsFarFromShore(const qv::MapObjId& troop) const; // it can't get off there
    // Aboard a plane that is on its way: whoever sends everybody to attack means the others.
    bool IsInFlight(const qv::MapObjId& troop) const;
    bool CanSendOut(const qv::MapObjId& troop) const;
    static bool CanGetIn(const Unit& troop, const Unit& house);
    void SendOut(Unit& troop);
    // Where it stands then.
    qv::Vector2D PlaceOutside(const Unit& house, const Unit& troop) const;
    // Ships and planes that put down whom they carry.
    static bool IsCarrier(const Unit& unit);
    // How many troops a carrier takes aboard, as its values tell.
    int32_t RoomIn(const Unit& carrier) const;
    // Buildings always have.
    bool HasRoom(const Unit& house) const;
    // False for a carrier that has nobody to put down. Infantry that waits below a plane gets in first.
    bool Embark(const Side& side, const qv::MapObjId& troop);
    // A ship does so at a shore alone.
    bool CanPutDown(const Side& side, const qv::MapObjId& carrier, const qv::Vector2D& place) const;
    // All troops that it carries; a ship keeps its planes.
    void PutDown(const Unit& carrier, const qv::Vector2D& place);
    // Where the units of a base gather from now on. False when it isn't the side's own.
    bool Rally(const Side& side, const qv::MapObjId& base, const qv::Vector2D& place);

    void Raise(const qv::MapObjId& troop, int32_t level);
    void Encourage(const qv::MapObjId& troop, int32_t moreMorale);
    // Takes a share of what it can stand.
    void Hurt(const qv::MapObjId& id, float share);

private:
    // Nobody else stands there.
    bool IsFree(const qv::Vector2D& place, const Unit& troop) const;
    // The nearest at which it can stand, beside all others.
    qv::Vector2D FreePlace(const qv::Vector2D& near, const Unit& troop) const;
    // Side by side, and nobody in the water.
    qv::Vector2D PlaceAshore(const qv::Vector2D& near, const Unit& troop) const;
    void Board(const Unit& plane);

    Forces& forces;
    const Ground& ground;
};

}
