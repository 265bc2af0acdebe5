#pragma once

#include "engine/Log.h"
#include "engine/assets/Bundles.h"

#include <concepts>
#include <memory>
#include <string>
#include <string_view>

namespace engine {

class Object;

// A component's field that names an asset. One that is missing leaves it empty.
template <std::derived_from<Asset> T>
bool ReadValue(std::string_view text, Object&, std::shared_ptr<T>& value)
{
    value = Bundles::FindAsset<T>(text);
    if (!value) Log::Once(LogLevel::Warning, "there is no asset " + std::string(text));
    return true;
}

}
