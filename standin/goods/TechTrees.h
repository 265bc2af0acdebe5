#pragma once

#include "config/tables/tech.h"
#include "standin/world/Role.h"

#include <map>

namespace standin {

// The trees of the lobby, by their numbers in the tables.
enum TechTree { Airmen = 1, Tankers, Gunners };

// What a role has researched there, by technology.
const std::map<int32_t, int32_t>& TechLevelsOf(Role& role);
// With the most levels.
int32_t BestTreeOf(Role& role, const qv::TTechTreesInfo& techs);

}
