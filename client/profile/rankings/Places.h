#pragma once

#include "client/names.h"
#include "protocol/codec/Map.h"

#include <algorithm>
#include <vector>

// The rows of a ranking, which servers send by place in any order, from the first on.
template <class Bean>
class Places {
public:
    struct Row {
        int32_t place;
        Shared<Bean> bean;
    };

    Places() = default;
    explicit Places(const Map<int32_t, Shared<Bean>>& byPlace)
    {
        _rows.reserve(byPlace.size());
        for (const auto& [place, bean] : byPlace)
            _rows.push_back({place, bean});
        std::ranges::sort(_rows, {}, &Row::place);
    }

    size_t size() const { return _rows.size(); }
    bool empty() const { return _rows.empty(); }
    const Row& operator[](size_t index) const { return _rows[index]; }
    auto begin() const { return _rows.begin(); }
    auto end() const { return _rows.end(); }

private:
    std::vector<Row> _rows;
};
