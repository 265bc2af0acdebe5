/*
 * Turns resource logs into readable lines for one city. LinesOf keeps the logs that name the city,
 * sorts them newest first, chooses a template with TextOf and lets AddLines fill its placeholders.
 * A log with a list among its parameters can give several lines, one for each entry that
 * ParseLogParams returns. Cities are matched by standard name, which is read while a global
 * Localization switch is on.
 */
#include "client/battle/affairs/GangLog.h"

#include "client/core/ConfigSets.h"
#include "client/core/texts/Localization.h"
#include "config/tables/Lists.h"
#include "config/tables/weapon.h"
#include "toolkit/design/Format.h"

#include <fmt/format.h>

#include <algorithm>
#include <map>
#include <optional>

// What the servers call a city, whatever name its owner has given it.
template <class Read>
static std::string StandardName(const Read& read)
{
    // The switch is global, so the name has to be read between these two calls and kept as a copy;
    // left on, it would change every later name.
    Localization::SetTryParseConfigNoOne(true);
    std::string name = read();
    Localization::SetTryParseConfigNoOne(false);
    return name;
}

static bool Names(const GangLogInfo& log, const std::string& city)
{
    return std::ranges::any_of(log.paramMap,
                               [&](const auto& each) { return StandardName([&] { return each->value(); }) == city; });
}

// "name|count|..." or, in other logs, "name|..|..|count|...".
static std::vector<std::string> ParseLogParams(const LogProperty& list, const GangLogInfo& log, bool ofWeapons)
{
    constexpr int32_t InPairs = 7;
    const size_t size = log.type == InPairs ? 2 : 4;
    std::vector<std::string> parts = config::Split(list.value(), '|'), items;
    // Empty parts go first, so a trailing bar adds nothing to the groups.
    std::erase(parts, "");
    // An incomplete group at the end is dropped. With size 4, "a|b|c|3|d" gives only "ax3".
    for (size_t i = 0; i + size <= parts.size(); i += size) {
        std::string name = Localization::TryParse(parts[i]);
        if (ofWeapons)
            if (const auto* weapon = Config<TCombatWeaponInfo>().Get(config::ReadInt(name).value_or(0)))
                name = weapon->name();
        items.push_back(fmt::format("{}x{}", name, parts[i + size - 1]));
    }
    // Pairs become a single text: "a|5|b|2" gives "ax5、bx2". Even an empty list returns one empty
    // text here, while the other logs return no items.
    if (log.type == InPairs) return {fmt::format("{}", fmt::join(items, "、"))};
    return items;
}

using Values = std::map<std::string, std::string>;

static std::string Fill(const std::string& text, const Values& values)
{
    // FillNames passes the bare name, but the values are stored under keys with braces: "0" is
    // looked up as "{0}".
    return ui::FillNames(text, [&](std::string_view name) {
        const auto value = values.find(fmt::format("{{{}}}", name));
        return value == values.end() ? std::nullopt : std::optional(value->second);
    });
}

static std::string TextOf(const GangLogInfo& log, const CityBean& city, const std::string& standardName)
{
    constexpr int32_t Delivery = 601; // to the city, or from it
    const std::string text = Localization::Get("Country_ResourcesLogTemplete_" + std::to_string(log.template_));
    if (log.template_ != Delivery) return text;
    const auto place = std::ranges::find_if(log.paramMap, [](const auto& each) { return each->key() == "{0}"; });
    const std::string name = place == log.paramMap.end() ? "" : (*place)->value();
    // The parameter may hold the name given by the owner or the standard one, so both count as
    // this city.
    const bool isHere = name == city.name() || name == standardName;
    return Localization::Get(isHere ? "Country_ResourcesLogTemplete_title2" : "Country_ResourcesLogTemplete_title1") +
           text;
}

static void AddLines(std::vector<GangLog::Line>& lines, const GangLogInfo& log, const std::string& text)
{
    Values values;
    const LogProperty *main = nullptr, *second = nullptr;
    for (const auto& each : log.paramMap) {
        // Parameters the template doesn't use are skipped, and of two with the same key the first
        // wins.
        if (text.find(each->key()) == text.npos || values.contains(each->key())) continue;
        const bool isList = each->value().find('|') != std::string::npos;
        if (isList) (main ? second : main) = each.get();
        std::string& value = values[each->key()] = each->value();
        if (std::string known; Localization::GetById(value, known)) value = known;
    }
    if (!main) return lines.push_back({Fill(text, values), log.time});
    // Only the first entry of the second list is used, with its name read as a weapon id. If there
    // is none, the raw value stays.
    if (second)
        if (const auto items = ParseLogParams(*second, log, true); !items.empty()) values[second->key()] = items[0];
    for (const std::string& item : ParseLogParams(*main, log, false)) {
        values[main->key()] = item;
        lines.push_back({Fill(text, values), log.time});
    }
}

std::vector<GangLog::Line> GangLog::LinesOf(const CityBean& city, const std::vector<Shared<GangLogInfo>>& logs)
{
    const std::string standardName = StandardName([&] { return city.name(); });
    std::vector<Shared<GangLogInfo>> own;
    std::ranges::copy_if(logs, std::back_inserter(own), [&](const auto& log) { return Names(*log, standardName); });
    // Stable, so logs of the same time keep the order they came in.
    std::ranges::stable_sort(own, std::greater(), &GangLogInfo::time);
    std::vector<Line> lines;
    for (const auto& log : own)
        AddLines(lines, *log, TextOf(*log, city, standardName));
    return lines;
}
