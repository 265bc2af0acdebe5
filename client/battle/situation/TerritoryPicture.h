#pragma once

#include "client/names.h"
#include "engine/maths/Colour.h"

#include <cstdint>
#include <deque>
#include <memory>
#include <unordered_map>

namespace engine {
class Texture;
}

// A picture of the battlefield on which each territory has a colour. There may be thousands of them: each frame paints
// a part, and the picture changes when all is done.
class TerritoryPicture {
public:
    static constexpr int32_t MAP_SIZE = 1024;        // pixels a side
    static constexpr size_t PaintedAtOnce = 150'000; // pixels

    // Of the line that parts territories.
    explicit TerritoryPicture(Colour border) : _border(border) {}

    // Goes on from one that was painted before, on which the territories have these colours.
    void Continue(std::shared_ptr<Texture> painted, std::unordered_map<int32_t, Colour> colours);
    void SetColour(int32_t territory, Colour colour);
    // Once a frame. True when the last of the work is done, and the picture is a new one.
    bool Paint();
    const std::shared_ptr<Texture>& GetTexture() const { return _texture; }

private:
    struct Work {
        int32_t territory;
        Colour colour;
    };

    Colour _border;
    std::shared_ptr<Texture> _texture;
    std::unordered_map<int32_t, Colour> _colours;
    std::deque<Work> _work;
    size_t _painted = 0; // pixels of the first one
};
