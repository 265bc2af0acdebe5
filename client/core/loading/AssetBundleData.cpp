/*
 * Derives a bundle's bare name and a decimal hash of a name.
 */
#include "client/core/loading/AssetBundleData.h"

#include "engine/text/ReplaceAll.h"
#include "protocol/codec/Text.h"

std::string AssetBundleData::BareName() const
{
    std::string name = packageName;
    ReplaceAll(name, "Skein/", "");
    ReplaceAll(name, "hd/", "");
    return name;
}

// Hashes the UTF-16 units in two lanes, even and odd positions, and then joins them. The sums wrap
// as uint32_t; the signed cast means that the text may begin with a minus.
std::string AssetBundleData::SwitchNumber(std::string_view name)
{
    const uint32_t count = qvio::Utf16Length(name);
    std::string units(count * 2, '\0');
    qvio::EncodeUtf16(name, count, reinterpret_cast<uint8_t*>(units.data()));
    uint32_t hashes[] = {5381, 5381};
    for (uint32_t i = 0; i < count; ++i) {
        const uint32_t unit = static_cast<uint8_t>(units[2 * i]) | static_cast<uint8_t>(units[2 * i + 1]) << 8;
        hashes[i % 2] = hashes[i % 2] * 33 ^ unit;
    }
    return std::to_string(static_cast<int32_t>(hashes[0] + hashes[1] * 1566083941));
}
