#pragma once

#include <cstdint>
#include <span>
#include <vector>

// What a fuzz target gives. The sanitizers say what is wrong.

using FuzzInput = std::vector<uint8_t>;

std::vector<FuzzInput> Seeds();
void TryInput(std::span<const uint8_t> input);
