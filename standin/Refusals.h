#pragma once

#include <cstdint>

namespace standin {

// Result codes that several features send. The client has a text for each.
enum Refusals : int32_t { LackGem = 168, NotForSale = 1301, LackMoney = 1302 };

// Of a building's next level, times its level.
constexpr int32_t UpgradePrice = 800;

}
