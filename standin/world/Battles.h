#pragma once

#include <cstdint>
#include <map>

namespace standin {

// Which battles go on: world.Kept<Battles>(). The first battlefield is learnt on alone; on each other one everybody
// meets.
struct Battles {
    static constexpr int32_t FirstBattlefield = 1;

    // The number of the battle, as clients name it.
    int32_t On(int32_t battlefield, int64_t role) const
    {
        const int32_t first = battlefield == FirstBattlefield ? static_cast<int32_t>(role) : Shared + battlefield;
        const auto before = ended.find(first);
        return first + (before == ended.end() ? 0 : before->second * Next);
    }
    // Whoever comes from now on begins another one.
    void End(int32_t number) { ended[number % Next]++; }

private:
    static constexpr int32_t Shared = 1'000'000, Next = 10'000'000;

    std::map<int32_t, int32_t> ended; // how many, by the first number
};

}
