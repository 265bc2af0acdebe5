#pragma once

#include <cstdint>

// What a city can do only from some level on.
namespace FunctionOpening {

// Rows of the table.
enum Function : int32_t { Transport = 2, Supply = 3 };
// 0: always.
int32_t LevelOf(Function function);

}
