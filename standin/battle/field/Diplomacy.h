#pragma once

#include "standin/battle/field/Forces.h"

namespace standin {

// Who fights whom. What two alliances have agreed on counts for their members, too.
class Diplomacy {
public:
    explicit Diplomacy(Forces& forces) : forces(forces) {}

    // Puts a side into an alliance, or with -1 out of it. Everybody hears of it.
    void Enlist(Side& side, int64_t alliance, const std::string& name, const std::string& badge);
    // What two alliances have agreed on, by the constants of RelationType; 0 for nothing.
    int32_t PactOf(int64_t one, int64_t other) const;
    void Agree(int64_t one, int64_t other, int32_t relation) { pacts[std::minmax(one, other)] = relation; }
    // Without a pact, alliances stand to each other as their players do.
    int32_t RelationOf(int64_t alliance, int64_t other) const;
    // What two players have agreed on.
    int32_t RelationOf(const Side& one, const Side& other) const;
    void Relate(int64_t one, int64_t other, int32_t relation) { relations[std::minmax(one, other)] = relation; }
    // What two players are to each other: one, members of an alliance, or what these or they have agreed on.
    int32_t StandingOf(int64_t one, int64_t other) const;
    bool AreFoes(int64_t one, int64_t other) const;
    // One player, or members of an alliance.
    bool AreComrades(int64_t one, int64_t other) const;

private:
    Forces& forces;
    std::map<std::pair<int64_t, int64_t>, int32_t> pacts, relations; // the lower id first
};

}
