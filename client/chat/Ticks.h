#pragma once

#include <algorithm>
#include <cstdint>
#include <set>

// What the player has ticked in a list, by ids: a row exists only while he sees it.
class Ticks {
public:
    bool Has(int32_t id) const { return _ids.contains(id); }
    void Set(int32_t id, bool isTicked)
    {
        if (isTicked)
            _ids.insert(id);
        else
            _ids.erase(id);
    }
    // Ticks all of these. When they are ticked already, no tick stays.
    void Toggle(std::set<int32_t> all)
    {
        _ids = std::ranges::includes(_ids, all) ? std::set<int32_t>() : std::move(all);
    }

private:
    std::set<int32_t> _ids;
};
