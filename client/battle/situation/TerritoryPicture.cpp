/*
 * Paints territories into a texture bit by bit. SetColour queues the territories whose colour is
 * new, and Paint works through the queue from the front, up to a fixed number of pixels a call,
 * with _painted as the place to go on from.
 */
#include "client/battle/situation/TerritoryPicture.h"

#include "client/battle/situation/TerritoryPixels.h"
#include "engine/draw/Texture.h"

#include <algorithm>
#include <bit>
#include <cstring>

void TerritoryPicture::Continue(std::shared_ptr<Texture> painted, std::unordered_map<int32_t, Colour> colours)
{
    _texture = std::move(painted);
    _texture->SetFilter(Texture::Filter::Quick);
    // These must match what the texture shows, as SetColour skips a territory whose colour is
    // already known.
    _colours = std::move(colours);
}

void TerritoryPicture::SetColour(int32_t territory, Colour colour)
{
    const auto [known, isNew] = _colours.try_emplace(territory, colour);
    if (!isNew && known->second == colour) return;
    known->second = colour;
    _work.push_back({territory, colour});
}

static uint32_t ToPixel(Colour colour)
{
    uint8_t bytes[4];
    const float parts[] = {colour.r, colour.g, colour.b, colour.a};
    // Adding a half rounds to the nearest: 0.5 gives 128.
    for (int i = 0; i < 4; i++)
        bytes[i] = static_cast<uint8_t>(parts[i] * 255 + 0.5f);
    return std::bit_cast<uint32_t>(bytes);
}

bool TerritoryPicture::Paint()
{
    if (_work.empty()) return false;
    if (!_texture) {
        _texture = std::make_shared<Texture>(MAP_SIZE, MAP_SIZE);
        _texture->SetFilter(Texture::Filter::Quick);
    }
    uint8_t* bytes = _texture->GetBytes().data();
    const uint32_t line = ToPixel(_border);
    for (size_t left = PaintedAtOnce; left > 0 && !_work.empty();) {
        const auto pixels = TerritoryPixels::Of(_work.front().territory).subspan(_painted);
        const auto now = pixels.first(std::min(pixels.size(), left));
        const uint32_t fill = ToPixel(_work.front().colour);
        for (const int32_t packed : now) {
            const TerritoryPixels::Pixel pixel(packed);
            if (pixel.x >= MAP_SIZE || pixel.y >= MAP_SIZE) continue;
            // The texture's rows run the other way: x 5, y 0 lands at 5 + 1023 * 1024 = 1047557.
            const int32_t place = pixel.x + (MAP_SIZE - 1 - pixel.y) * MAP_SIZE;
            std::memcpy(bytes + size_t(place) * 4, pixel.kind == TerritoryPixels::Border ? &line : &fill, 4);
        }
        left -= now.size();
        _painted += now.size();
        // The budget ran out within this territory. One of 200000 pixels gets 150000 now and 50000
        // next time.
        if (now.size() < pixels.size()) break;
        _work.pop_front();
        _painted = 0;
    }
    if (_work.empty()) _texture->Changed();
    return _work.empty();
}
