#pragma once

#include <cstdint>
#include <string>
#include <vector>

// A line of an object's details: what it is, how much of it there is, and what comes on top. Or the title of the lines
// below.
struct RowInfo {
    std::string Title;
    std::string NormalValue, ExtraValue;
    bool IsTitle = false;

    // With the key of its title. What an object can't have at all is "--".
    static RowInfo Of(const char* key, std::string value, std::string extra = {});
    static RowInfo Of(const char* key, int32_t value, int32_t extra);
    static RowInfo Of(const char* key, float value, float extra);
    static RowInfo OfMost(const char* key, int32_t now, int32_t most, int32_t extra);
    static RowInfo Attack(const char* key, int32_t now, int32_t most, int32_t extra);
    static RowInfo Seconds(const char* key, int32_t value, int32_t extra);
    static RowInfo PerHour(const char* key, int32_t value, int32_t extra);
    static RowInfo Heading(const char* key);

    // "+5", "-3", or nothing for 0.
    static std::string Extra(double value, const char* unit = "");
};

using RowInfos = std::vector<RowInfo>;
RowInfos operator+(RowInfos above, const RowInfos& below);
