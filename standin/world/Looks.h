#pragma once

#include "standin/world/Role.h"

#include <set>

namespace standin {

// What others see of a role.
struct Looks {
    std::string head;
    int32_t frame = 0;                 // goods
    std::map<int32_t, int32_t> medals; // worn ones, by place
    std::set<std::string> formerNames; // by which letters and the chat still know it

    static Looks& Of(Role& role)
    {
        auto& looks = role.Kept<Looks>();
        if (looks.head.empty()) looks.head = FirstHead(role.id);
        return looks;
    }
    // Until he chooses another one. Also of those whom only a list knows.
    static std::string FirstHead(int64_t role)
    {
        constexpr int64_t Heads = 8;
        return "head_" + std::to_string(role % Heads + 1);
    }
};

}
