#pragma once

#include "standin/battle/field/Marches.h"

namespace standin {

// Troops and buildings fight whom they are sent to, or who comes near.
class Fights {
public:
    Fights(Forces& forces, const Ground& ground, const Diplomacy& diplomacy, const Borders& borders, Marches& marches,
           Works& works)
        : forces(forces), ground(ground), diplomacy(diplomacy), borders(borders), marches(marches), works(works)
    {
    }

    // Against the unit's target.
    void GoOn(Unit& unit, float seconds);
    // For another one.
    void LookAround(Unit& unit);
    bool HasFoeInReach(const Unit& unit) { return NearestFoe(unit, unit.state.objAttr.range) != nullptr; }
    // Foes who hide in its sight are found.
    void Uncover(const Unit& scout);
    // Whether somebody would fire at ruins as soon as work on them begins.
    bool AreWatched(const Unit& ruins) const;
    // A gun hits a place again and again, until it is told something else.
    void Shell(Unit& gun, const qv::Vector2D& place);
    // False when no building there can be hit any more: in ruins, under a shield, or taken by friends.
    bool GoOnShelling(Unit& gun, float seconds);
    static constexpr float ShellsHit = 30; // around that place
    // Hits all foes within the circle, once.
    void Bombard(const Side& side, const qv::Vector2D& centre, float radius, float damage);
    // Whether that would hit nothing, for a shield is over it.
    bool IsShielded(const Side& side, const qv::Vector2D& centre, float radius) const;

    // Hits friend and foe in a whole area, and gives them.
    std::vector<qv::EnterAttr> Devastate(int64_t by, int32_t area, float damage);

    // A side begins to attack somebody else's unit.
    std::function<void(int64_t by, const Unit& target)> onAttack;
    // A side has destroyed somebody else's unit.
    std::function<void(int64_t by, const qv::EnterAttr& lost)> onLoss;

private:
    void Fight(Unit& unit, Unit& foe, float seconds);
    float Blow(const Unit& unit, const Unit& foe) const;
    void Strike(Unit& unit, Unit& foe);
    // Tells whether that has destroyed it.
    bool Hit(int64_t by, Unit& foe, float damage);
    // Nobody else stands at the place, or is on his way there.
    bool HasRoom(const Unit& unit, const qv::Vector2D& place) const;
    qv::Vector2D PlaceBefore(const qv::EnterAttr& foe, const Unit& attacker) const;
    void CallHelp(const Unit& unit, const Unit& against);
    Unit* NearestFoe(const Unit& unit, float reach, bool isTroop = false);
    Unit& DefenderOf(Unit& foe, Unit& attacker);
    // Whoever guards a place fights only what comes near it.
    static bool Concerns(const qv::EnterAttr& foe, const Unit& unit);
    // A foe who is neither shielded nor aboard, neither dead nor in ruins.
    bool CanHit(int64_t side, const Unit& foe) const;

    Forces& forces;
    const Ground& ground;
    const Diplomacy& diplomacy;
    const Borders& borders;
    Marches& marches;
    Works& works;
};

}
