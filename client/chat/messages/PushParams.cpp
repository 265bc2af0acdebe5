/*
 * Reads what a push message's actions need out of its JSON text. A field is filled only when its
 * key is present with a fitting type, so one bad entry keeps its default and doesn't spoil the
 * others.
 */
#include "client/chat/messages/PushParams.h"

#include <nlohmann/json.hpp>

using nlohmann::json;

// The servers may leave entries out, or send null.
template <class T>
static void Take(const json& from, const char* key, T& value)
{
    const auto entry = from.find(key);
    if (entry == from.end()) return;
    if constexpr (std::is_same_v<T, std::string>) {
        if (entry->is_string()) value = entry->get<std::string>();
    } else if (entry->is_number_integer()) {
        // Only whole numbers get here: 1.5, "7" and null leave the default.
        value = entry->get<T>();
    }
}

PushParams PushParams::Parse(const std::string& text)
{
    PushParams params;
    // With exceptions off, bad text gives a discarded value, which fails the object check below.
    const json object = json::parse(text, nullptr, false);
    if (!object.is_object()) return params;
    Take(object, "fromRoleId", params.fromRoleId);
    Take(object, "fromRoleName", params.fromRoleName);
    Take(object, "toGangId", params.toGangId);
    Take(object, "toGangName", params.toGangName);
    Take(object, "battleInstanceId", params.battleInstanceId);
    Take(object, "battlePrototypeId", params.battlePrototypeId);
    Take(object, "personalRelationType", params.personalRelationType);
    Take(object, "relationReqToken", params.relationReqToken);
    return params;
}
