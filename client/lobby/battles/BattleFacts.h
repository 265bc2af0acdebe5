#pragma once

#include "engine/object/Ref.h"

#include <cstdint>
#include <string>

namespace qv {
struct Battlefield;
}
namespace ui {
class Label;
}

// What a battlefield's row says, as players read it.
class BattleFacts {
public:
    static std::string Minutes(int32_t minutes); // 1H30M
    // Fewest and most players: 10-40.
    static std::string Range(const qv::Battlefield& battlefield);
    // The address of its picture, or of a map when it has none.
    static std::string Picture(const qv::Battlefield& battlefield);

    // The rank levels that may enter.
    struct Levels {
        int32_t lowest = 0;
        int32_t highest = 0; // 0: no limit
        bool Has(int32_t level) const { return level >= lowest && (highest == 0 || level <= highest); }
    };
    static Levels LevelsOf(const qv::Battlefield& battlefield);
    // The lowest and, if there is a limit, the highest rank. Red when the role's own lies outside.
    static void ShowLevels(const Levels& levels, engine::Ref<ui::Label> lowest, engine::Ref<ui::Label> highest);
};
