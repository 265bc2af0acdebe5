/*
 * Turns dates that are written as sums into plain ones inside the bytes of the tables. WriteDates
 * unpacks each table whose type is known, goes through the text fields of its rows and packs it
 * again if a date was replaced. Sum does the reckoning, in milliseconds. IsNow reads such plain
 * dates again and compares them with the clock.
 */
#include "standin/world/Dates.h"

#include "client/core/time/ServerDate.h"
#include "client/core/time/UtilityTools.h"
#include "config/tables/Table.h"
#include "config/tables/activity.h"
#include "standin/text/Sum.h"
#include "standin/world/Now.h"

#include <fmt/chrono.h>

#include <algorithm>

using namespace qv;

namespace standin {

static constexpr std::string_view Today = "$today";

static std::string DateOf(std::string_view sum, int64_t now)
{
    // Gives midnight UTC for $today and the moment itself for any other name.
    const Sum::Named named = [now](std::string_view name) {
        return std::to_string(name == Today ? now - now % Day : now);
    };
    // "now+2h" adds 7,200,000 milliseconds; the division leaves the seconds that gmtime wants. The
    // result is UTC.
    return fmt::format("{:%Y/%m/%d %H:%M:%S}", fmt::gmtime(std::time_t(Sum(sum, named).Reckon<int64_t>() / 1000)));
}

// The plan of battles shows the months up to its last date.
static void WriteMonths(TActivityBattlefieldCalendar& plan)
{
    for (ActivityBattlefieldCalendar& row : plan._data) {
        // Needs a written-out endTime, so the sums must be replaced before. A date that can't be
        // read counts as 0.
        const ServerDate last = ServerDate::Of(UtilityTools::ReadDate(row.endTime()).value_or(0));
        row.year = last.year;
        row.month = last.month;
    }
}

// True when the table had such dates.
static bool WriteDates(const qvio::Type& type, void* table, int64_t now)
{
    bool hasDates = false;
    // The rows are looked for in the first field only; a table whose first field is no list of
    // records is left as it is.
    const qvio::Field& rows = type.fields[0];
    if (!rows.collection || !rows.collection->record) return false;
    for (uint32_t i = 0; i < rows.collection->size(rows.In(table)); i++)
        for (const qvio::Field& field : rows.collection->record->fields) {
            // The cast below relies on this, as only text fields hold a std::string.
            if (field.kind != qvio::Kind::Text) continue;
            auto& text = *static_cast<std::string*>(field.In(rows.collection->at(rows.In(table), i)));
            if (!text.starts_with("now") && !text.starts_with(Today)) continue;
            text = DateOf(text, now);
            hasDates = true;
        }
    // The type is recognised by the address of its description, which is what the cast rests on.
    if (&type == &TActivityBattlefieldCalendar::TYPE) WriteMonths(*static_cast<TActivityBattlefieldCalendar*>(table));
    return hasDates;
}

bool IsNow(const std::string& start, const std::string& end)
{
    const auto from = UtilityTools::ReadDate(start), to = UtilityTools::ReadDate(end);
    // The start belongs to the span and the end doesn't, so where one row ends as the next begins,
    // only one is current. An unreadable date gives false.
    return from && to && *from <= Now() && Now() < *to;
}

void WriteDates(std::map<std::string, std::string>& tables, int64_t now)
{
    const auto types = config::ConfigFiles();
    for (auto& [name, bytes] : tables) {
        const auto found = std::ranges::find(types, name, &config::ConfigFile::file);
        if (found == types.end()) continue;
        const qvio::Shared<char> table(found->type->make(false));
        qvio::OctetsStream is({reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size()});
        found->type->unmarshal(table.get(), is);
        // A table without such dates keeps its bytes exactly.
        if (!WriteDates(*found->type, table.get(), now)) continue;
        qvio::OctetsStream os;
        found->type->marshal(table.get(), os);
        const auto written = os.Written();
        bytes.assign(reinterpret_cast<const char*>(written.data()), written.size());
    }
}

}
