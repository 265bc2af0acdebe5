#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// Rows keep lists as texts. Their definitions say which characters stand between the parts.
namespace config {

struct GoodsCount {
    int32_t goodsId = 0;
    int32_t count = 0;

    bool operator==(const GoodsCount&) const = default;
};

std::vector<std::string> Split(std::string_view list, char between); // empty parts too
std::optional<int32_t> ReadInt(std::string_view text);
std::optional<float> ReadFloat(const std::string& text);

// Parts that are no numbers are left out.
std::vector<int32_t> ReadInts(std::string_view list, char between);

// What is no pair of numbers is left out; the longest entries have `mostParts`, of which the first two count.
std::vector<GoodsCount> ReadGoods(std::string_view list, char between, char within, size_t mostParts = 2);

// Goods that are in the list already keep their place and take the new count.
void SetCount(std::vector<GoodsCount>& goods, int32_t goodsId, int32_t count);

}
