#pragma once

#include "client/names.h"

#include <cstdint>
#include <string_view>

namespace qv {
struct Goods;
struct OfficerInfoNew;
}

// Looks goods up by what windows know of them.
class GoodsManager {
public:
    // None, with an error in the log, for an id that no table knows.
    static const Goods* GetGoods(int32_t id);
    // A part of a unit's skin; a skin, whole or in parts.
    static bool IsFragment(int32_t id);
    static bool IsSkinItem(int32_t id);
    // Whom such an item brings; none for other goods.
    static const OfficerInfoNew* OfficerOf(int32_t id);
    // By the name of a head frame's picture; none when nothing has it.
    static const Goods* GetFrameIcon(std::string_view name);

    // What experience is worth in the current battle. The battle's missions write it.
    static inline float ExpRate = 1;
};
