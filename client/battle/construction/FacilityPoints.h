#pragma once

#include <cstdint>

// Facilities take up points: there are so many for each kind of them, and for all together.
namespace FacilityPoints {

// On this battlefield. Kinds are those of FacilitiesClassifiedLabels.
int32_t MostOf(int32_t kind);
int32_t CostOf(int32_t weapon, int32_t level);

}
