#pragma once

#include "protocol/messages/lobby/login.h"
#include "standin/world/World.h"

namespace standin {

// A role as the lobby tells it of itself, with its alliance.
qv::LobbySynRoleInfoRep::Data DescribeRole(World& world, Role& role);

}
