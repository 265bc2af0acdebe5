#pragma once

#include <cstdint>
#include <string_view>

namespace engine {

// Where a caret may stand: between whole characters as readers see them, or at the ends of words. Byte offsets into
// UTF-8.
enum class Border : uint8_t { Character, Word };

// The end and the beginning of the text when there is no other.
uint32_t NextBorder(std::string_view text, uint32_t offset, Border kind);
uint32_t PreviousBorder(std::string_view text, uint32_t offset, Border kind);

}
