#pragma once

#include <cstdint>

// Weapon types of the centres around which players build: cities and their like.
namespace Centre {

constexpr int32_t Village = 2001, ResourcePoint = 2002, Force = 2004, City = 2005, Port = 2020, GangCity = 2023,
                  GangMiracle = 2027;

}
