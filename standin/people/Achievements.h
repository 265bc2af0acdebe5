#pragma once

#include "standin/world/World.h"

namespace standin {

// Does a step of an achievement wait for the role to take its reward?
bool CanReceiveAchievement(World& world, Role& role);

}
