#pragma once

#include <cstdint>
#include <string>

// What is taken of messages that anybody may have written.
struct ChatLimits {
    static constexpr int32_t Text = 1000; // in the units in which players are told limits
    static constexpr int32_t Name = 40;
    static constexpr size_t Members = 500; // of a group

    static constexpr size_t Medals = 10;

    // The beginning of a text, in one line.
    static std::string Line(std::string text, int32_t limit);

    static constexpr int64_t FirstGroup = int64_t{1} << 57;
    static constexpr bool IsGroupId(int64_t id) { return id >> 32 == FirstGroup >> 32; }
};
