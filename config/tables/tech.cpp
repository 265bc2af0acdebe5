/*
 * Holds the key to the row count: with 5 rows, 9 points look up key 5.
 */
#include "config/tables/tech.h"

#include <algorithm>

namespace qv {

const TechTreesCost* TTechTreesCost::Next(int32_t techPoint) const
{
    return Get(std::min(techPoint, static_cast<int32_t>(_data.size()) - 1) + 1);
}

}
