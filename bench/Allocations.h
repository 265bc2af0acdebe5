#pragma once

#include <benchmark/benchmark.h>

#include <cstdlib>
#include <new>

// Counts what a benchmark allocates. Include it in one source of a program.

inline uint64_t allocations = 0;

#pragma GCC diagnostic ignored "-Wmismatched-new-delete" // the compiler looks into one of the two alone

void* operator new(std::size_t size)
{
    ++allocations;
    if (void* memory = std::malloc(size)) return memory;
    throw std::bad_alloc();
}

void operator delete(void* memory) noexcept
{
    std::free(memory);
}

void operator delete(void* memory, std::size_t) noexcept
{
    std::free(memory);
}

class CountAllocations {
public:
    explicit CountAllocations(benchmark::State& state) : state(state), before(allocations) {}
    ~CountAllocations()
    {
        state.counters["allocations"] =
            benchmark::Counter(static_cast<double>(allocations - before), benchmark::Counter::kAvgIterations);
    }

private:
    benchmark::State& state;
    uint64_t before;
};
