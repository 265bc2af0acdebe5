#pragma once

#include "standin/world/Purse.h"

#include <cstdint>
#include <functional>

namespace standin {

class Peer;
class Role;

// Takes goods from the player's cities, which only the battle server knows; false when they lack something.
struct CityStock {
    std::function<bool(Peer& client, const Purse::Goods& cost)> pay;
};

// Battle techs that the role knows.
int32_t CountResearched(Role& role);

}
