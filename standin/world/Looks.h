#pragma once

#include "standin/world/Role.h"

namespace standin {

// What others see of a role.
struct Looks {
    std::string head;
    int32_t frame = 0;                 // goods
    std::map<int32_t, int32_t> medals; // worn ones, by place

    static Looks& Of(Role& role)
    {
        constexpr int64_t Heads = 8;
        auto& looks = role.Kept<Looks>();
        if (looks.head.empty()) looks.head = "head_" + std::to_string(role.id % Heads + 1);
        return looks;
    }
};

}
