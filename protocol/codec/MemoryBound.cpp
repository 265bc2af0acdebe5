/*
 * Keeps one allowance of bytes per thread. Constructing a bound replaces it, Take spends from it,
 * and destruction puts the enclosing one back, so bounds may nest.
 */
#include "protocol/codec/MemoryBound.h"

#include "protocol/codec/Octets.h"

#include <string>

namespace qvio {

// A thread reads one message at a time.
static thread_local uint64_t left = UINT64_MAX;

MemoryBound::MemoryBound(uint64_t messageBytes) : outer(left)
{
    constexpr uint64_t Least = 32 << 20, ForEachByte = 8;
    left = Least + ForEachByte * messageBytes;
}

MemoryBound::~MemoryBound()
{
    left = outer;
}

void MemoryBound::Take(uint64_t count, uint64_t bytesEach)
{
    // The largest value marks that no bound is active.
    if (left == UINT64_MAX) return;
    if (count * bytesEach > left)
        throw MarshalException("a count of " + std::to_string(count) + " needs too much memory");
    left -= count * bytesEach;
}

}
