#pragma once

#include "protocol/messages/common/map.h"

#include <cstddef>

namespace standin {

struct Player;

// The troops that a camp has still to form.
size_t CountForming(Player& player, const qv::MapObjId& camp);

}
