/*
 * Empties the day's tally when it is first asked for on another UTC day.
 */
#include "standin/world/Deeds.h"

#include "standin/world/Now.h"

#include <utility>

namespace standin {

Tally& Deeds::Today()
{
    const int64_t current = Now() / Day;
    if (std::exchange(day, current) != current) today = {};
    return today;
}

}
