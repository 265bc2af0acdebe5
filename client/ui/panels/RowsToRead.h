#pragma once

#include "client/ui/panels/TimeToRead.h"

#include <algorithm>
#include <utility>
#include <vector>

// Of a list whose rows act at the first tap. News can bring another row under the finger: whoever taps on hastily
// doesn't mean that one.
template <class Id>
class RowsToRead {
public:
    // Row by row, each time the list is drawn.
    void Show(std::vector<Id> rows)
    {
        const auto [old, now] = std::ranges::mismatch(_rows, rows);
        if (old != _rows.end() && now != rows.end()) _toRead.Begin();
        _rows = std::move(rows);
    }
    // The player himself goes on to others.
    void Leave() { _rows.clear(); }
    bool MayTap() const { return _toRead.IsOver(); }

private:
    std::vector<Id> _rows;
    TimeToRead _toRead;
};
