#pragma once

#include <cstdint>
#include <map>
#include <string>

// What the player has: gold, gems and crystals, and in a battle its money and what his cities have in store.
class Wealth {
public:
    using Price = std::map<std::string, int32_t>;

    static Wealth Now();
    // Whether exactly that has gone since then, but for what came in by itself. What comes back has a price below 0.
    bool HasPaid(const Price& price) const;
    // Whether anything has gone since then.
    bool HasLost() const;
    std::string Tell() const;

private:
    struct Owned {
        int32_t count = 0;
        int32_t rate = 0; // in an hour
    };
    std::map<std::string, Owned> owned;
    double time = 0;
};
