#pragma once

#include <algorithm>
#include <cstdint>
#include <set>
#include <utility>
#include <vector>

namespace standin {

// Which battles go on: world.Kept<Battles>(). The first battlefield is learnt on alone; on each other one everybody
// meets.
struct Battles {
    static constexpr int32_t FirstBattlefield = 1;

    // The number of the battle that the role finds there, as clients name it.
    int32_t On(int32_t battlefield, int64_t role) const
    {
        int32_t number = battlefield == FirstBattlefield ? static_cast<int32_t>(role) : Shared + battlefield;
        while (ended.contains(number) || HasGivenUp(role, number))
            number += Next;
        return number;
    }
    // Whoever comes from now on begins another one.
    void End(int32_t number) { ended.insert(number); }
    // So does that role, while others go on.
    void GiveUp(int64_t role, int32_t number) { givenUp.emplace(role, number); }
    bool HasGivenUp(int64_t role, int32_t number) const { return givenUp.contains({role, number}); }
    // Those who go there together pass by the battles that one of them has given up.
    void Gather(int32_t battlefield, const std::vector<int64_t>& roles)
    {
        const auto isOver = [&](int32_t number) {
            return ended.contains(number) ||
                   std::ranges::any_of(roles, [&](int64_t role) { return HasGivenUp(role, number); });
        };
        for (int32_t number = Shared + battlefield; isOver(number); number += Next)
            for (const int64_t role : roles)
                GiveUp(role, number);
    }

private:
    static constexpr int32_t Shared = 1'000'000, Next = 10'000'000;

    std::set<int32_t> ended;
    std::set<std::pair<int64_t, int32_t>> givenUp; // by a role
};

}
