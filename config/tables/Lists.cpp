/*
 * Takes apart the texts in which rows keep lists. ReadInts and ReadGoods cut with Split and pass
 * each piece to ReadInt, so a piece that is no number drops out while the rest is still read.
 * SetCount keeps one entry for an id.
 */
#include "config/tables/Lists.h"

#include <algorithm>
#include <charconv>
#include <cstdlib>

namespace config {

std::vector<std::string> Split(std::string_view list, char between)
{
    std::vector<std::string> parts;
    // The end itself is a valid begin, so "a," gives "a" and an empty part, and an empty text
    // gives one empty part.
    for (size_t begin = 0; begin <= list.size();) {
        const size_t end = std::min(list.find(between, begin), list.size());
        parts.emplace_back(list.substr(begin, end - begin));
        begin = end + 1;
    }
    return parts;
}

std::optional<int32_t> ReadInt(std::string_view text)
{
    const size_t first = std::min(text.find_first_not_of(' '), text.size());
    // With nothing but spaces, npos + 1 wraps to 0 and first is the size, so the text becomes
    // empty and from_chars refuses it.
    text = text.substr(first, text.find_last_not_of(' ') + 1 - first);
    int32_t value = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    // The number must fill the text: "12x", "+5" and values beyond int32_t give nothing.
    if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
    return value;
}

std::optional<float> ReadFloat(const std::string& text)
{
    char* end = nullptr;
    const float value = std::strtof(text.c_str(), &end);
    if (end == text.c_str() || *end != '\0') return std::nullopt;
    return value;
}

std::vector<int32_t> ReadInts(std::string_view list, char between)
{
    std::vector<int32_t> numbers;
    for (const std::string& part : Split(list, between))
        if (const auto number = ReadInt(part)) numbers.push_back(*number);
    return numbers;
}

std::vector<GoodsCount> ReadGoods(std::string_view list, char between, char within, size_t mostParts)
{
    std::vector<GoodsCount> goods;
    for (const std::string& entry : Split(list, between)) {
        const std::vector<std::string> parts = Split(entry, within);
        if (parts.size() < 2 || parts.size() > mostParts) continue;
        const auto id = ReadInt(parts[0]);
        const auto count = ReadInt(parts[1]);
        if (id && count) goods.push_back({*id, *count});
    }
    return goods;
}

void SetCount(std::vector<GoodsCount>& goods, int32_t goodsId, int32_t count)
{
    const auto known = std::ranges::find(goods, goodsId, &GoodsCount::goodsId);
    if (known == goods.end())
        goods.push_back({goodsId, count});
    else
        known->count = count;
}

}
