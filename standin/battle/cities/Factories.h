#pragma once

#include "standin/battle/Depot.h"
#include "standin/world/Role.h"

#include <optional>

namespace standin {

// A factory has all that it makes ready at once, or that one entry of its queue.
void FinishProduction(Role& role, Depot& depot, const qv::MapObjId& id, std::optional<int32_t> only = {});

}
