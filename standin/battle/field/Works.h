#pragma once

#include "standin/battle/field/Forces.h"

#include <functional>

namespace standin {

// What takes its time: digging in, captures, and all that is done to buildings.
class Works {
public:
    static constexpr float BuildingTime = 15, UpgradeTime = 10; // seconds

    explicit Works(Forces& forces) : forces(forces) {}

    // The unit is in this state, by the constants of MapObjState, until it has done the work.
    void Start(Unit& unit, int32_t state, float seconds, std::function<void(Unit&)> done, Purse::Goods paid = {},
               int64_t payer = 0);
    void GoOn(Unit& unit, float seconds);
    // Whatever it is busy with, also a bombardment or a watch.
    void End(Unit& unit);

    // Repairing, upgrading and pulling down a building, or restoring a ruin.
    bool CanWorkOn(const Side& side, const qv::MapObjId& building, int32_t state) const;
    // False when that can't be. Engineers upgrade the faster the higher their level is.
    bool WorkOn(const Side& side, const qv::MapObjId& building, int32_t state, Purse::Goods paid = {},
                int32_t engineersLevel = 1);
    // How many repairs make it whole. Several at once take no longer than one.
    int32_t CountRepairs(const qv::EnterAttr& building) const;
    bool Repair(const Side& side, const qv::MapObjId& building, int32_t repairs, Purse::Goods paid);
    // The unit has fallen meanwhile.
    void Fail(Unit& unit);
    // Gives what isn't done any more, with its payer and price; none when nothing is being done there.
    std::optional<Unit::Work> GiveUp(const Side& side, const qv::MapObjId& id);
    bool Finish(const Side& side, const qv::MapObjId& id);
    void Construct(Side& side, int32_t weapon, const qv::Vector2D& place, Purse::Goods paid);
    // A centre becomes one of another kind.
    void Rebuild(const Side& side, const qv::MapObjId& centre, int32_t weapon, Purse::Goods paid);

    // Who has built something at the front may look at a list of that.
    void TellOfFacility(const Unit& unit) const;

    int32_t repairedAtOnce = 500; // hit points
    std::function<void(const qv::EnterAttr& built)> onBuilt;
    std::function<void(const qv::EnterAttr& better)> onImproved; // a level higher, or of another kind
    // What has been paid for a repair, or for any work on a building that has a new owner, comes to nothing.
    std::function<void(int64_t payer, const qv::MapObjId& building, const Purse::Goods& paid)> onFailure;

private:
    Forces& forces;
};

// Repairs give way to other work.
bool IsBusy(const Unit& building);
// A building stays as a ruin, until somebody restores it or takes its city. What engineers have built is gone.
bool LeavesRuins(const qv::EnterAttr& object);

}
