#pragma once

#include <cstdint>
#include <string_view>

namespace engine {

// The language in which texts are shown, as "pl", "ar" or "zh-Hant". In one that is written from right to left, texts
// run so even when they begin with a foreign name; those without any letter of such a language stay as they are.
void SetCulture(std::string_view language);
bool IsRightToLeft();

// Which form of a word stands beside a number: "zero", "one", "two", "few", "many" or "other".
std::string_view PluralOf(int64_t number);

// Stands between thousands: 1,234,567, or a gap where readers take a comma or a point for that of decimals.
std::string_view ThousandsSeparator();
// Stands before decimals.
char DecimalPoint();

}
