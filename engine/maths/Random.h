#pragma once

#include <cstddef>
#include <random>

// Any number from 0 on, each as likely as the others. The count is at least 1.
inline size_t RandomBelow(size_t count)
{
    static std::mt19937 random{std::random_device{}()};
    return std::uniform_int_distribution<size_t>(0, count - 1)(random);
}

// From 0 to 1. The same ones in each run: good for looks, not for chances.
inline float RandomShare()
{
    static std::minstd_rand random;
    return std::uniform_real_distribution<float>()(random);
}
