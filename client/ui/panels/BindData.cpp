/*
 * Reads from JSON which design a panel has and what is bound in it; a missing key gives an empty
 * text or list.
 */
#include "client/ui/panels/BindData.h"

#include <nlohmann/json.hpp>

using nlohmann::json;

static std::vector<BindDataItem> ParseItems(const json& object, const char* key)
{
    std::vector<BindDataItem> items;
    for (const json& item : object.value(key, json::array()))
        items.push_back({item.value("path", ""), item.value("parmaName", "")});
    return items;
}

BindData BindData::Parse(std::string_view text)
{
    const json object = json::parse(text);
    // A value that is there but of another type throws too, since value() converts what it finds.
    return {object.value("scriptName", ""), object.value("packageName", ""), object.value("componentName", ""),
            ParseItems(object, "EventBindData"), ParseItems(object, "PropertyBindData")};
}
