#pragma once

#include "config/tables/army.h"
#include "standin/battle/field/Levels.h"
#include "standin/battle/field/Side.h"
#include "standin/battle/field/Unit.h"

#include <map>
#include <string>
#include <vector>

namespace standin {

// Who is on a battlefield, with what, and who hears of it.
struct Forces {
    static constexpr int64_t Enemy = 1000000;                     // whom nobody plays
    static constexpr int64_t Raiders = (int64_t{1} << 60) + 1;    // fight everybody; an NPC, as MapObjId tells
    static constexpr const char* NameOfRaiders = "##NPC_RAIDERS"; // in the language of whoever reads it

    Forces(const qv::TCombatWeaponInfo& weapons, const qv::TCombatArmyType& kinds, const Levels& levels)
        : weapons(weapons), kinds(kinds), levels(levels)
    {
    }

    const qv::TCombatWeaponInfo& weapons;
    const qv::TCombatArmyType& kinds;
    const Levels levels;
    std::map<int64_t, Side> sides;
    std::vector<Unit> units; // whoever adds one moves all others

    // Everybody once. Later calls give the same side.
    Side& Join(int64_t id, const std::string& name);
    // It and its units have that name from now on.
    void Rename(Side& side, const std::string& name);
    Side& OwnerOf(const Unit& unit) { return sides.at(unit.state.id.owner); }

    // A fresh one, with all that it can carry.
    Unit& Add(Side& side, int32_t weapon, qv::Vector2D place, int32_t level = 1);
    // It is one of that kind and level from now on, and as much hurt as before.
    void Become(Unit& unit, int32_t weapon, int32_t level);
    const Unit* Find(const qv::MapObjId& id) const;
    Unit* Find(const qv::MapObjId& id);
    // What isn't the side's own doesn't obey.
    Unit* FindOwn(const Side& side, const qv::MapObjId& id);
    // What an alliance owns, its members look after.
    Unit* FindOwnOrShared(const Side& side, const qv::MapObjId& id);
    Unit* FindTroop(const Side& side, const qv::MapObjId& id);

    // By its level, the technology of its side, and the officers in it.
    Levels::Strength StrengthOf(const Unit& unit) const;
    // How much of that it can use: whoever is hurt, tired or out of food or ammunition fights worse.
    float VigourOf(const Unit& unit) const;
    // Slower than usual without fuel.
    float SpeedOf(const Unit& unit) const;
    // Whether its weapons are made against what the other one is.
    bool CanHurt(const Unit& unit, const Unit& other) const { return FactorAgainst(unit, other) > 0; }
    float AttackOn(const Unit& unit, const Unit& other) const;
    // The technology of a side, from now on.
    void Improve(Side& side, int32_t weapon, const Levels::Strength& tech);

    // It is in this state now, by the constants of MapObjState, and in no other.
    void SetState(Unit& unit, int32_t state);
    // The skins of a kind of unit, from now on.
    void Dress(Side& side, int32_t weapon, int32_t effect, int32_t look);

    // Each change is newer than the last: clients pass over others.
    int64_t Time();
    void TellChange(Unit& unit);
    template <class Message>
    void TellAll(const typename Message::Data& news) const
    {
        for (const auto& [id, side] : sides)
            Tell<Message>(side, news);
    }
    template <class Message>
    static void Tell(const Side& side, const typename Message::Data& news)
    {
        if (const auto peer = side.player.lock()) peer->Send<Message>(news);
    }

private:
    float FactorAgainst(const Unit& unit, const Unit& other) const;

    int64_t lastTime = 0;
};

}
