#pragma once

#include "engine/maths/Colour.h"
#include "engine/maths/Vector.h"

#include <cmath>
#include <string>
#include <string_view>
#include <vector>

namespace ui {

// Attributes of designs as values. Each throws when the text is none.
float ReadNumber(std::string_view text);
int ReadWhole(std::string_view text);
bool ReadBool(std::string_view text);
// "1200 800", or one number for both.
engine::Vector2 ReadPair(std::string_view text);
// "#RRGGBB", "#RRGGBBAA" or the name of a colour of the theme.
engine::Colour ReadColour(std::string_view text);

// One of the words, as its place among them.
template <class Enum>
Enum ReadWord(std::string_view text, std::initializer_list<std::string_view> words);
size_t FindWord(std::string_view text, std::initializer_list<std::string_view> words);
template <class Enum>
Enum ReadWord(std::string_view text, std::initializer_list<std::string_view> words)
{
    return static_cast<Enum>(FindWord(text, words));
}

// The parts between spaces or commas.
std::vector<std::string_view> Split(std::string_view text, std::string_view dividers = " ,");

// What servers send may be infinite or no number: it draws as 0.
inline float Finite(double number)
{
    return std::isfinite(static_cast<float>(number)) ? static_cast<float>(number) : 0;
}
inline engine::Vector2 Finite(engine::Vector2 pair)
{
    return {Finite(pair.x), Finite(pair.y)};
}

}
