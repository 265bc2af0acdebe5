#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

// The version of a bundle: 128 bits, written as 32 hexadecimal digits.
struct BundleHash {
    std::array<uint32_t, 4> words{};

    static std::optional<BundleHash> FromText(std::string_view text);
    std::string Text() const;
    friend auto operator<=>(const BundleHash&, const BundleHash&) = default;
};

}
