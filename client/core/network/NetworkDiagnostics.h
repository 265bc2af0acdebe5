#pragma once

#include "client/names.h"
#include "engine/object/Routine.h"

namespace GameUtils {

// Measures the way to the lobby, over and over. A lost echo shows as 999.
Routine PingIp();

// What a player can ask for: each measures the way to the current server once and tells it in a message box.
Routine Ping();
Routine PerformMTR();

}
