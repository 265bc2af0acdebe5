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

// What an address leads to: a picture ("ui://package/name"), one that is handed over as pixels, or an icon of the theme.
class Picture {
public:
    Picture() = default;
    explicit Picture(std::string address);
    explicit Picture(std::shared_ptr<engine::Texture> texture);

    const std::string& GetAddress() const { return address; }
    bool IsEmpty() const { return !texture && icon.empty(); }
    engine::Vector2 GetSize() const;
    void Draw(engine::Canvas& canvas, const engine::Rect& rect, engine::Colour colour) const;

private:
    std::string address;
    std::shared_ptr<engine::Texture> texture;
    engine::Rect middle;
    std::string_view icon;
};

}
