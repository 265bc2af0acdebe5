/*
 * Converts between a version and its text, eight hexadecimal digits for each word, the first word
 * first. Text fills up with zeros, so FromText can read it back.
 */
#include "engine/assets/BundleHash.h"

#include <fmt/format.h>

#include <charconv>

namespace engine {

std::optional<BundleHash> BundleHash::FromText(std::string_view text)
{
    if (text.size() != 32) return {};
    BundleHash hash;
    for (uint32_t& word : hash.words) {
        const auto [end, error] = std::from_chars(text.data(), text.data() + 8, word, 16);
        // from_chars stops at the first character that is no digit, so a word like "12g45678"
        // gives no error but ends too early.
        if (error != std::errc() || end != text.data() + 8) return {};
        text.remove_prefix(8);
    }
    return hash;
}

std::string BundleHash::Text() const
{
    return fmt::format("{:08x}{:08x}{:08x}{:08x}", words[0], words[1], words[2], words[3]);
}

}
