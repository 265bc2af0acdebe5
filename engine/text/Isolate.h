#pragma once

#include <string>

namespace engine {

// For whatever players have written, before it goes into a sentence: a name that runs from right to left turns no word
// beside it, and marks in it that would turn the rest end with it. Other texts stay as they are.
std::string Isolate(std::string text);

}
