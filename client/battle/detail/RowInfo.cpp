/*
 * Turns plain values into the texts of a detail row. The named builders choose the format and end
 * in the Of that takes texts, which looks up the title; Extra gives the added part its sign.
 */
#include "client/battle/detail/RowInfo.h"

#include "client/core/texts/Localization.h"
#include "client/core/texts/NumberText.h"
#include "client/ui/Utility.h"

#include <fmt/format.h>

#include <cmath>

static constexpr const char* None = "--";
// Matches the four decimals of the format: anything smaller would read as 0.
static constexpr float Least = 0.0001f; // of a value that is no whole number

std::string RowInfo::Extra(double value, const char* unit)
{
    if (value == 0) return "";
    // The sign is written by hand and the number without one, so 2.5 with "%" gives "+2.5%".
    return (value > 0 ? "+" : "-") + ui::Format("{0:0.####}", {std::abs(value)}) + unit;
}

RowInfo RowInfo::Of(const char* key, std::string value, std::string extra)
{
    return {Localization::Get(key), std::move(value), std::move(extra)};
}

RowInfo RowInfo::Of(const char* key, int32_t value, int32_t extra)
{
    return Of(key, std::to_string(value), Extra(extra));
}

RowInfo RowInfo::Of(const char* key, float value, float extra)
{
    if (std::abs(value) < Least) return Of(key, None);
    return Of(key, ui::Format("{0:0.####}", {value}), std::abs(extra) < Least ? "" : Extra(extra));
}

RowInfo RowInfo::OfMost(const char* key, int32_t now, int32_t most, int32_t extra)
{
    // 80 of 100 with 20 extra reads "80/100" and "+20".
    return most == 0 ? Of(key, None) : Of(key, fmt::format("{}/{}", now, most), Extra(extra));
}

RowInfo RowInfo::Attack(const char* key, int32_t now, int32_t most, int32_t extra)
{
    // The maximum only decides whether there is a value: 0 of 50 reads "0", 0 of 0 reads "--".
    return most == 0 ? Of(key, None) : Of(key, now, extra);
}

RowInfo RowInfo::Seconds(const char* key, int32_t value, int32_t extra)
{
    // The time is formatted without its sign, which goes in front: -90 becomes "-" and the text
    // for 90 seconds.
    const std::string more =
        extra == 0 ? "" : (extra > 0 ? "+" : "-") + Utility::SecondsToTimeLeftString(std::abs(extra));
    return Of(key, Utility::SecondsToTimeLeftString(value), more);
}

RowInfo RowInfo::PerHour(const char* key, int32_t value, int32_t extra)
{
    return Of(key, WithValue("ACTOR_DETAIL_HOUR", value, "/"), Extra(extra));
}

RowInfo RowInfo::Heading(const char* key)
{
    return {.Title = Localization::Get(key), .IsTitle = true};
}

// Takes the upper rows by value, so the caller's own list stays unchanged unless it is moved in.
RowInfos operator+(RowInfos above, const RowInfos& below)
{
    above.insert(above.end(), below.begin(), below.end());
    return above;
}
