/*
 * Packs a key and one or two names into JSON after "@@"; an empty second name is left out.
 */
#include "standin/world/TextAbout.h"

#include <nlohmann/json.hpp>

#include <vector>

namespace standin {

std::string TextAbout(const std::string& name, const char* key, const std::string& second)
{
    std::vector<std::string> names{name};
    if (!second.empty()) names.push_back(second);
    return "@@" + nlohmann::json{{"mainKey", key}, {"parameters", names}}.dump();
}

}
