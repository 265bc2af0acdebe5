#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace GameUtils {

// The number in a store's price: 4.99 of "US$4.99". The whole text when there is none.
std::string ExtractPriceFromLocalPrice(const std::string& price);
// 1023B, 1KB, 1.05MB.
std::string GetComputeSize(uint64_t size);
std::string ToFirstUpperStr(const std::string& text);
bool ContainsChinese(std::string_view text);

}
