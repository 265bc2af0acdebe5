#include "standin/world/TextAbout.h"

#include <nlohmann/json.hpp>

namespace standin {

std::string TextAbout(const std::string& name, const char* key)
{
    return "@@" + nlohmann::json{{"mainKey", key}, {"parameters", {name}}}.dump();
}

}
