#pragma once

#include "engine/maths/Colour.h"
#include "engine/maths/Rect.h"

#include <memory>
#include <string>
#include <string_view>

namespace engine {
class Canvas;
class Texture;
}

namespace ui {

enum class FillFrom : uint8_t { Left, Right, Top, Bottom };

// What an address leads to: a picture ("ui://package/name") or an icon of the theme. Or pixels that code hands over.
class Picture {
public:
    Picture() = default;
    explicit Picture(std::string address);
    explicit Picture(std::shared_ptr<engine::Texture> texture);

    const std::string& GetAddress() const { return address; }
    bool IsEmpty() const { return !texture && icon.empty(); }
    engine::Vector2 GetSize() const;
    // Its pixels, for what is drawn on no canvas, such as a model. An icon has so many on each side. None when empty.
    std::shared_ptr<engine::Texture> GetTexture(int side = 128) const;
    void Draw(engine::Canvas& canvas, const engine::Rect& rect, engine::Colour colour) const;
    // Only so much of it, from 0 to 1, beginning at that side.
    void DrawPart(engine::Canvas& canvas, const engine::Rect& rect, engine::Colour colour, FillFrom from,
                  float share) const;

private:
    std::string address;
    std::shared_ptr<engine::Texture> texture;
    engine::Rect middle;
    std::string_view icon;
    std::shared_ptr<const void> keeper; // of the icon, when it is none of the theme
    engine::Colour own;
};

}
