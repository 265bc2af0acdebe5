/*
 * Answers questions about battlefield settings whose values are packed into texts, and prices the
 * quick end of building. The texts are cut anew on each call with the helpers of Lists, so nothing
 * is cached here.
 */
#include "config/tables/battlefield.h"

#include <algorithm>
#include <cmath>

namespace qv {

// The count of `id` in a list of pairs.
static int32_t CountOf(int32_t id, const std::string& list, char between, char within)
{
    const auto entries = config::ReadGoods(list, between, within);
    const auto entry = std::ranges::find(entries, id, &config::GoodsCount::goodsId);
    return entry == entries.end() ? 0 : entry->count;
}

int32_t InitGConfig::BuildQueues(int32_t centreBuilding) const
{
    return CountOf(centreBuilding, eDistrictBuildNum(), ',', '|');
}

int32_t InitGConfig::FacilityPoints(int32_t facilityClass) const
{
    return CountOf(facilityClass, facilityPointArmyTypeMax(), ';', '_');
}

std::optional<std::pair<float, float>> InitGConfig::StrikePlace(int32_t area) const
{
    std::string places = missileStrikeOrder();
    // Letters become spaces, which ReadInt trims: "x3,y4" turns into " 3, 4" and ends as 300 and
    // 400.
    std::ranges::replace_if(
        places, [](char c) { return c == 'x' || c == 'y'; }, ' ');
    const std::vector<std::string> entries = config::Split(places, '|');
    // Areas count from 1, so area 1 is entries[0]; the check must come before that subtraction.
    if (area < 1 || static_cast<size_t>(area) > entries.size()) return std::nullopt;
    const std::vector<int32_t> place = config::ReadInts(entries[area - 1], ',');
    if (place.size() != 2) return std::nullopt;
    return std::pair(place[0] * 100.0f, place[1] * 100.0f);
}

int32_t InitGConfig::ResourceGrade(int32_t goodsId, int32_t total) const
{
    for (const std::string& entry : config::Split(resourceIconLevel(), ',')) {
        const std::vector<int32_t> levels = config::ReadInts(entry, '|');
        if (levels.size() != 3 || levels[0] != goodsId) continue;
        // The lower bound is tested first: with levels 100 and 500, a total of 100 is grade 1, 101
        // to 499 are 2, and 500 is 3.
        if (total <= levels[1]) return 1;
        return total >= levels[2] ? 3 : 2;
    }
    return 1;
}

int32_t InitGConfig::QuickBuildPrice(int32_t seconds) const
{
    // Each step is cheaper by the minute, and starts where the one before it ends.
    struct Step {
        int32_t seconds;
        float factor;
        float base;
    };
    // The bases fit an eBuildingQuickProductX of 25: at 480 seconds, 25 * 1 * 8 and 25 * 0.7 * 8 +
    // 60 both give 200.
    static constexpr Step steps[] = {
        {480, 1.0f, 0}, {3360, 0.7f, 60}, {8640, 0.45f, 410}, {25920, 0.28f, 1022}, {INT32_MAX, 0.15f, 2426}};

    seconds = std::max(seconds, 0);
    // The last step reaches INT32_MAX, so a step is found for whatever seconds come in.
    const Step& step = *std::ranges::find_if(steps, [=](const Step& s) { return seconds <= s.seconds; });
    // A begun minute counts whole: 61 seconds are 2 minutes.
    const int32_t minutes = seconds / 60 + (seconds % 60 > 0);
    const float price = std::ceil(eBuildingQuickProductX * step.factor * minutes + step.base);
    // Converting a float outside the range of int32_t is undefined, so huge prices end at
    // INT32_MAX.
    return std::abs(price) < 2e9f ? static_cast<int32_t>(price) : INT32_MAX;
}

}
