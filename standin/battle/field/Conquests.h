#pragma once

#include "standin/battle/field/Bases.h"
#include "standin/battle/field/Land.h"
#include "standin/battle/field/Works.h"

namespace standin {

// Cities get new owners: whoever takes them in ruins, or to whom they are given.
class Conquests {
public:
    Conquests(Forces& forces, Land& land, Bases& bases, Works& works)
        : forces(forces), land(land), bases(bases), works(works)
    {
    }

    // An army has gone through the ruins. They change hands with the next step.
    void Capture(int64_t by, const qv::MapObjId& ruin) { captured.emplace_back(by, ruin); }
    void Pass();
    // The city is another side's from now on.
    void Give(Side& side, qv::MapObjId city, int64_t to);
    // It is the alliance's from now on.
    void Share(Side& side, const qv::MapObjId& city);
    // The side has joined an alliance: centres of others that it has taken alone are for that one to build on.
    void ShareCentres(Side& side);
    // The side has nothing any more, and can begin again. The land is free; villages lie in ruins.
    void Abandon(Side& side);
    // One building, with nothing else: whoever is in it comes out, and whoever has paid for a work there has his price
    // back, unless it is still being built. Gives what it has become.
    Unit& HandOver(qv::MapObjId id, Side& to);

    // Somebody has taken a building from somebody else.
    std::function<void(int64_t by, const qv::EnterAttr& lost)> onCapture;
    std::function<void(int64_t by, int64_t from)> onLastCity;

private:
    // What its members share is its own.
    Side& AllianceOf(const Side& member);
    bool FallsWith(const Unit& building, const Unit& city) const;
    // For a side that has none any more, as soon as it has a city.
    void ChooseCapital(Side& side);
    // Both know what they have, and where their capitals are.
    void Settle(Side& loser, Side& winner);

    Forces& forces;
    Land& land;
    Bases& bases;
    Works& works;
    std::vector<std::pair<int64_t, qv::MapObjId>> captured; // by whom
};

}
