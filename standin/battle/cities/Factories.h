#pragma once

#include "standin/battle/Depot.h"
#include "standin/world/Role.h"

namespace standin {

// What a factory has in its queue, and one entry of that which is ready at once.
size_t CountProduction(Role& role, const qv::MapObjId& id);
void FinishProduction(Role& role, Depot& depot, const qv::MapObjId& id, int32_t index);

}
