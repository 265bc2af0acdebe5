#pragma once

#include "engine/assets/Asset.h"
#include "engine/maths/Colour.h"

#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

namespace engine {

// A picture for canvases and materials. It goes to the graphics card when it is first drawn, and again once a frame
// after its pixels have changed. It can be made, read and written without any window.
class Texture : public Asset {
public:
    // Quick is smooth too, for a large picture that changes while it is shown; much smaller than it is, it flickers.
    enum class Filter : uint8_t { Smooth, Quick, Sharp };

    // Transparent black at first.
    Texture(int width, int height);
    ~Texture() override;
    Texture(const Texture&) = delete;

    // Null for what is no PNG picture, or one of more than 8192 pixels a side.
    static std::shared_ptr<Texture> FromPng(std::span<const uint8_t> file);
    std::vector<uint8_t> ToPng() const;

    int GetWidth() const { return width; }
    int GetHeight() const { return height; }

    // Rows count from the bottom. What lies outside is ignored and reads as transparent.
    void SetPixel(int x, int y, Colour colour);
    Colour GetPixel(int x, int y) const;
    void Fill(Colour colour);

    // Four bytes a pixel (red, green, blue, alpha), the top row first. Whoever writes says so with Changed.
    std::span<uint8_t> GetBytes() { return bytes; }
    std::span<const uint8_t> GetBytes() const { return bytes; }
    void Changed() { changed = true; }

    void SetFilter(Filter value);

    // The name on the graphics card, up to date. For drawing code.
    uint32_t Upload();

private:
    int width, height;
    std::vector<uint8_t> bytes;
    uint32_t handle = 0;
    Filter filter = Filter::Smooth;
    bool changed = true;
};

}
