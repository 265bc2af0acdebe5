#pragma once

#include <cstdint>

namespace qvio {

// How much may be made of the message that is being read. A few packed bytes can announce millions of records that hold
// nothing: no honest sender needs them, and they would fill the device. Without a bound nothing is counted.
class MemoryBound {
public:
    explicit MemoryBound(uint64_t messageBytes);
    ~MemoryBound();
    MemoryBound(const MemoryBound&) = delete;
    MemoryBound& operator=(const MemoryBound&) = delete;

    // Called before the records are made. Throws when they need too much.
    static void Take(uint64_t count, uint64_t bytesEach);

private:
    const uint64_t outer;
};

}
