/*
 * Packs the masks of glyphs and icons into one square image and keeps a texture in step with it.
 * Glyph and Icon draw only what has no place yet; they return null when Add finds no room, until
 * Empty forgets all places. Upload sends what has changed since the last time, so new places show
 * in the texture only after it.
 */
#include "engine/draw/Atlas.h"

#include "engine/draw/Gpu.h"

#include <algorithm>
#include <cmath>
#include <cstring>

namespace engine {

Atlas::~Atlas()
{
    gpu::DeleteTexture(texture);
}

const Atlas::Place* Atlas::Glyph(uint32_t face, uint32_t glyph, const Fonts::Look& look)
{
    // Quarters of a pixel are as fine as eyes are.
    auto quarters = [](float value) { return static_cast<uint32_t>(std::lround(value * 4)); };
    // Sizes 12.25 and 12.3 both round to 49 quarters and share one place.
    const Key key{face, glyph,
                  quarters(look.size) << 16 | quarters(look.outline) << 3 | quarters(look.shift) << 1 | look.italic};
    if (const auto found = glyphs.find(key); found != glyphs.end()) return &found->second;
    Place place;
    if (!Add(Fonts::Draw(face, glyph, look), place)) return nullptr;
    return &glyphs.emplace(key, place).first->second;
}

const Atlas::Place* Atlas::Icon(std::string_view path, float size)
{
    const size_t key = std::hash<std::string_view>()(path) * 31 + std::lround(size * 4);
    if (const auto found = icons.find(key); found != icons.end()) return &found->second;
    Place place;
    if (!Add(Fonts::DrawPath(path, size), place)) return nullptr;
    return &icons.emplace(key, place).first->second;
}

void Atlas::Empty()
{
    // All places handed out before end here.
    glyphs.clear();
    icons.clear();
    std::fill(bytes.begin(), bytes.end(), uint8_t{0});
    x = y = rowHeight = 0;
    changedFrom = 0;
    changedTo = Size;
}

bool Atlas::Add(const Fonts::Mask& mask, Place& place)
{
    // A free pixel on each side keeps neighbours apart.
    const int width = mask.width + 1, height = mask.height + 1;
    // Counts as success and leaves the place as it was made: there is nothing to copy, or not even
    // an empty atlas could hold it.
    if (mask.bytes.empty() || width > Size || height > Size) return true;
    if (x + width > Size) {
        x = 0;
        // The next row starts below the tallest mask of this one.
        y += rowHeight;
        rowHeight = 0;
    }
    if (y + height > Size) return false;
    for (int row = 0; row < mask.height; row++)
        std::memcpy(&bytes[size_t{Size} * (y + row) + x], &mask.bytes[size_t{1} * mask.width * row], mask.width);
    place = {static_cast<int16_t>(x),           static_cast<int16_t>(y),         static_cast<int16_t>(mask.width),
             static_cast<int16_t>(mask.height), static_cast<int16_t>(mask.left), static_cast<int16_t>(mask.top)};
    changedFrom = std::min(changedFrom, y);
    changedTo = std::max(changedTo, y + height);
    x += width;
    rowHeight = std::max(rowHeight, height);
    return true;
}

uint32_t Atlas::Upload()
{
    const gpu::TextureLook look;
    if (!texture)
        texture = gpu::MakeTexture(Size, Size, 1, bytes.data(), look);
    else if (changedFrom < changedTo)
        gpu::ChangeTexture(texture, Size, changedFrom, changedTo - changedFrom, 1, bytes.data(), look);
    // An empty range: the next Add sets both ends through its minimum and maximum, and without one
    // nothing is sent.
    changedFrom = Size;
    changedTo = 0;
    return texture;
}

}
