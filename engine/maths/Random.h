#pragma once

#include <cstddef>
#include <random>

// All chance of the process. Whoever wants runs that are alike seeds it.
inline std::mt19937& Chance()
{
    static std::mt19937 random{std::random_device{}()};
    return random;
}

// Any number from 0 on, each as likely as the others. The count is at least 1.
inline size_t RandomBelow(size_t count)
{
    return std::uniform_int_distribution<size_t>(0, count - 1)(Chance());
}

// From 0 to 1. The same ones in each run: good for looks, not for chances.
inline float RandomShare()
{
    static std::minstd_rand random;
    return std::uniform_real_distribution<float>()(random);
}
