#pragma once

#include "protocol/messages/common/map.h"

#include <cstddef>

namespace standin {

struct Player;

// What a factory has in its queue, and one entry of that which is ready at once.
size_t CountProduction(Player& player, const qv::MapObjId& id);
void FinishProduction(Player& player, const qv::MapObjId& id, int32_t index);
// What has become ready since the player has got the list.
size_t CountMade(Player& player, const qv::MapObjId& id);
// The troops that a camp has still to form.
size_t CountForming(Player& player, const qv::MapObjId& camp);

}
