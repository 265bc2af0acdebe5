#pragma once

#include "protocol/codec/Type.h"

#include <functional>
#include <string_view>

// Scripts may stand between a message and its listeners, whom `original` tells. They say so when they start.
struct ReplacedMessages {
    using Original = std::function<void()>;
    using Call = void (*)(std::string_view name, const qvio::Body& body, const Original& original);
    static inline Call HandOut = [](std::string_view, const qvio::Body&, const Original& original) { original(); };
};
