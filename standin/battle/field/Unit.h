#pragma once

#include "protocol/messages/client/objects.h"
#include "protocol/messages/client/order_queue.h"
#include "protocol/messages/ls/role_officer.h"
#include "standin/battle/field/Depot.h"

#include <functional>
#include <map>
#include <optional>
#include <set>
#include <vector>

namespace standin {

// Whatever stands or moves on a battlefield: a troop, a city, a building.
struct Unit {
    // What takes its time, and what comes of it.
    struct Work {
        float left; // seconds
        std::function<void(Unit&)> done;
        Purse::Goods paid{};
        int64_t payer = 0; // 0: nobody
    };
    struct Supplies {
        int32_t food = 0, fuel = 0, bullets = 0;
    };

    qv::EnterAttr state;
    Supplies supplies{}; // that it has with it
    float wound = 0;     // less than a hit point: it counts with the next blow
    int32_t kills = 0;
    int64_t giver = 0;                                     // who has given it to his alliance; 0: nobody
    std::optional<Depot> depot{};                          // of a city; whoever takes it has what lies there
    std::vector<qvio::Shared<qv::ExecuteListBean>> orders; // the first is being carried out
    std::optional<qv::MapObjId> target;
    std::optional<qv::Vector2D> beat;     // the other end of its patrol
    std::optional<qv::MapObjId> leader{}; // whom it follows
    float untilBlow = 0;
    qv::MapObjId aimedAt{}; // the last foe that was in reach
    float helped = 0;       // seconds in which a skill that it has used, or air cover, makes it fight better
    std::optional<Work> work;
    std::optional<qv::MapObjId> house{}; // the base or ship that it is in
    std::optional<qv::MapObjId> city{};  // that its owner has given the building to
    std::optional<qv::Vector2D> shelled; // a place that it bombards
    std::optional<qv::Vector2D> post{};  // a place that it guards, until it is told something else
    qv::Vector2D rally{};                // where its new units gather; (0, 0) for nowhere
    std::set<int64_t> seenBy{};          // sides
    // In a city of an alliance, by the member who has sent him.
    std::map<int64_t, qvio::Shared<qv::GangOfficer>> officers{};
};

// Rows of the weapons' table.
struct Weapon {
    static constexpr int32_t City = 2005, AllianceCity = 2023, Wonder = 2027, Stronghold = 2006, Works = 2002,
                             Camp = 2001, Market = 2025, Bunker = 2501, AllianceCentre = 2307;
    static constexpr int32_t Infantry = 1001, ScoutCar = 1002, Tank = 1003, Artillery = 1004, Truck = 1005,
                             Engineers = 1006, Fighter = 1101, Bomber = 1102, Transport = 1103, Warship = 1201,
                             Submarine = 1202, Carrier = 1203;
};

// By the constants of MapObjState.
inline bool Has(const qv::EnterAttr& object, int32_t state)
{
    return object.objAttr.curState.value >> state & 1;
}

// Hundreds of an army type tell what it is.
enum class Branch : int32_t { Land, Air, Sea, Centre, Building, Facility };
inline Branch BranchOf(const qv::EnterAttr& object)
{
    return Branch{object.objAttr.orgType / 100};
}
inline bool IsTroop(const qv::EnterAttr& object)
{
    return object.objAttr.speed > 0;
}

}
