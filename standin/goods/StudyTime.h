#pragma once

#include <cstdint>

namespace standin {

// By how much a role can shorten its research without paying.
struct StudyTime {
    int64_t left = 60'000; // milliseconds
};

}
