#pragma once

#include "standin/battle/field/Behaviours.h"
#include "standin/battle/field/Places.h"
#include "standin/battle/field/Settlers.h"
#include "standin/battle/field/Shields.h"
#include "standin/battle/field/Sight.h"

namespace standin {

// What stands and moves on a map, a class for each subject.
class Battlefield {
    Forces forces;
    const Ground ground;

public:
    Battlefield(Ground ground, const qv::TCombatWeaponInfo& weapons, const qv::TCombatArmyType& kinds,
                const Levels& levels = {});

    void Pass(float seconds);

    // Everybody once. Later calls give the same side.
    Side& Join(int64_t id, const std::string& name) { return forces.Join(id, name); }
    void Rename(Side& side, const std::string& name) { forces.Rename(side, name); }
    const std::map<int64_t, Side>& Sides() const { return forces.sides; }
    const std::vector<Unit>& Units() const { return forces.units; }
    const Levels& UnitLevels() const { return forces.levels; }
    // None when it has gone.
    const Unit* Find(const qv::MapObjId& id) const { return forces.Find(id); }
    // Its units look like that from now on.
    void Dress(Side& side, int32_t weapon, int32_t effect, int32_t look) { forces.Dress(side, weapon, effect, look); }
    // And are as strong as that.
    void Improve(Side& side, int32_t weapon, const Levels::Strength& tech) { forces.Improve(side, weapon, tech); }
    Levels::Strength StrengthOf(const Unit& unit) const { return forces.StrengthOf(unit); }
    float VigourOf(const Unit& unit) const { return forces.VigourOf(unit); }
    // A fresh unit arrives.
    void Drop(Side& side, int32_t weapon, const qv::Vector2D& place) { forces.Add(side, weapon, place); }
    // It fights better for so many seconds.
    void Help(const qv::MapObjId& id, float seconds);
    // It is as new.
    void Renew(const qv::MapObjId& id);

    Diplomacy diplomacy{forces};
    Land land{forces, ground};
    Borders borders{forces, ground, diplomacy, land};
    Bases bases{forces, ground};
    Works works{forces};
    Conquests conquests{forces, land, bases, works};
    Shields shields{forces};
    Marches marches{forces, ground, diplomacy, borders, bases, works};
    Fights fights{forces, ground, diplomacy, borders, marches, works};
    Behaviours behaviours{forces, land, bases, marches, fights, works};
    Engineers engineers{forces, marches, works};
    Settlers settlers{forces, ground, land, conquests, bases, works};
    Sight sight{forces, borders, engineers};

private:
    void Act(Unit& unit, float seconds);
    bool TakesIn(const Unit& house, const Unit& unit) const;
    // The unit stands where the order has led it.
    void Arrive(Unit& unit, const qv::ExecuteListBean& order);
    void EmptyWrecks();
    void SendAwayFormerAllies();
    void Bury(float seconds);

    struct Wreck {
        qv::MapObjId id;
        float left; // seconds
    };
    std::vector<Wreck> wrecks;
};

}
