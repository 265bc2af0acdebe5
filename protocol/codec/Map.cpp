#include "protocol/codec/Map.h"

namespace qvio {

void HashIndex::Rebuild(uint32_t expected)
{
    slots.assign(std::bit_ceil(4 * expected), {});
}

void HashIndex::Add(uint32_t hash, uint32_t position)
{
    const uint32_t mask = static_cast<uint32_t>(slots.size()) - 1;
    uint32_t at = hash & mask;
    while (slots[at].position != None)
        at = (at + 1) & mask;
    slots[at] = {hash, position};
}

}
