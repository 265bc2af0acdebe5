#pragma once

#include "protocol/codec/Map.h"

namespace standin {

// What a player has chosen for his battles, in lobby and battle alike: role.Kept<BattleSettings>().
struct BattleSettings {
    qvio::Map<int32_t, int32_t> values;
};

}
