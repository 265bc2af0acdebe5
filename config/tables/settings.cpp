/*
 * Looks up client settings by name; Int and Float read through Text, so a missing row and an
 * unreadable number both end in the caller's default.
 */
#include "config/tables/settings.h"

namespace qv {

std::string TClientConfig::Text(const std::string& name, const std::string& otherwise) const
{
    const ClientConfig* setting = Get(name);
    return setting ? setting->value() : otherwise;
}

int32_t TClientConfig::Int(const std::string& name, int32_t otherwise) const
{
    return config::ReadInt(Text(name, "")).value_or(otherwise);
}

float TClientConfig::Float(const std::string& name, float otherwise) const
{
    return config::ReadFloat(Text(name, "")).value_or(otherwise);
}

}
