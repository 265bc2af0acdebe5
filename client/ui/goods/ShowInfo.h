#pragma once

#include <cstdint>
#include <string>

// Something that the player receives: so many of a kind.
struct ShowInfo {
    enum class InfoType { Goods, Officer, Medal, Policy };

    int32_t id = 0;
    int32_t num = 0;
    InfoType type = InfoType::Goods;
    std::string msg{};
};
