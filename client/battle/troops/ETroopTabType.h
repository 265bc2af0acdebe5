#pragma once

#include <cstdint>

// The pages of the troops window.
enum ETroopTabType : int32_t { e_troopList, e_train, e_refill, e_expand, e_allied };
