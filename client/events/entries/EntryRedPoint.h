#pragma once

#include <cstdint>
#include <string>

// Whether a red point shows on what leads to a row of a table, and that the player has seen it. The row says by which
// rule, and gives a number of hours.
struct EntryRedPoint {
    enum Rule : int32_t { UntilSeen = 1, EachLogin = 2, AfterHours = 3, WhileThereIsSomething = 4 };

    std::string table;
    int32_t id = 0;
    int32_t rule = 0;
    int32_t hours = 0;

    bool IsOn(bool isThereSomething) const;
    void SetSeen() const;
};
