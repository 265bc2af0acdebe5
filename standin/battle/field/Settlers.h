#pragma once

#include "standin/battle/field/Bases.h"
#include "standin/battle/field/Conquests.h"
#include "standin/battle/field/Works.h"

namespace standin {

// Each player begins with a city, what stands around it, and two dozen troops on their way to the opposite one. So has
// one who isn't there.
class Settlers {
public:
    Settlers(Forces& forces, const Ground& ground, Land& land, Conquests& conquests, Bases& bases, Works& works)
        : forces(forces), ground(ground), land(land), conquests(conquests), bases(bases), works(works)
    {
    }

    // The enemy, and what nobody has yet.
    void Begin();
    // Builds a city where one is free, in that area if there is any. Area 0 leaves the choice. False when all are
    // taken.
    bool Settle(Side& side, int32_t area);
    // Gives it another city beside the first one, with a camp. False when there is no place for it.
    bool Extend(Side& side);
    // The nearest one of its area that nobody has.
    void TakeVillage(Side& side);
    // Raiders hold the villages that nobody has, which lie in ruins no more.
    void FortifyVillages();

private:
    Unit& Found(Side& side, const Ground::Territory& land);
    void PlaceTroops(Side& side, const qv::Vector2D& opposite);
    void Build(Side& side, const qv::Vector2D& opposite);
    void Garrison(Side& side, qv::MapObjId camp);
    void Launch(Side& side, const qv::Vector2D& opposite);
    void Embark(Side& side, qv::MapObjId carrier);
    void AbandonVillages();
    bool Knows(std::initializer_list<int32_t> weapons) const;

    Forces& forces;
    const Ground& ground;
    Land& land;
    Conquests& conquests;
    Bases& bases;
    Works& works;
};

}
