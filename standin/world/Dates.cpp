#include "standin/world/Dates.h"

#include "client/core/time/UtilityTools.h"
#include "config/tables/Table.h"
#include "standin/text/Sum.h"
#include "standin/world/Now.h"

#include <fmt/chrono.h>

#include <algorithm>

namespace standin {

static std::string DateOf(std::string_view sum, int64_t now)
{
    const Sum::Named named = [now](std::string_view) { return std::to_string(now); };
    return fmt::format("{:%Y/%m/%d %H:%M:%S}", fmt::gmtime(std::time_t(Sum(sum, named).Reckon<int64_t>() / 1000)));
}

// True when the table had such dates.
static bool WriteDates(const qvio::Type& type, void* table, int64_t now)
{
    bool hasDates = false;
    const qvio::Field& rows = type.fields[0];
    if (!rows.collection || !rows.collection->record) return false;
    for (uint32_t i = 0; i < rows.collection->size(rows.In(table)); i++)
        for (const qvio::Field& field : rows.collection->record->fields) {
            if (field.kind != qvio::Kind::Text) continue;
            auto& text = *static_cast<std::string*>(field.In(rows.collection->at(rows.In(table), i)));
            if (!text.starts_with("now")) continue;
            text = DateOf(text, now);
            hasDates = true;
        }
    return hasDates;
}

bool IsNow(const std::string& start, const std::string& end)
{
    const auto from = UtilityTools::ReadDate(start), to = UtilityTools::ReadDate(end);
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
        if (!WriteDates(*found->type, table.get(), now)) continue;
        qvio::OctetsStream os;
        found->type->marshal(table.get(), os);
        const auto written = os.Written();
        bytes.assign(reinterpret_cast<const char*>(written.data()), written.size());
    }
}

}
