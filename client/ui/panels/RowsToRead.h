#pragma once

#include "client/ui/panels/TimeToRead.h"

#include <vector>

// Does nothing any more, and goes.
template <class Id>
class RowsToRead {
public:
    void Show(std::vector<Id>) {}
    void Leave() {}
    bool MayTap() const { return true; }
};
