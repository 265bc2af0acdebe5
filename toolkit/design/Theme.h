#pragma once

#include "engine/draw/Canvas.h"
#include "engine/text/TextLayout.h"

#include <string_view>

namespace ui {

// How a box looks.
struct Skin {
    engine::Paint fill{engine::Colour{0, 0, 0, 0}};
    engine::Colour line{0, 0, 0, 0};
    float lineWidth = 0;
    engine::Corners corners;
    // A soft shadow below it.
    float shadow = 0;
    // A bright bar at its lower edge, as under the chosen tab.
    engine::Colour edge{0, 0, 0, 0};

    void Draw(engine::Canvas& canvas, const engine::Rect& rect) const;
};

// The look that every design gets without asking: colours, text styles, boxes and icons by name.
class Theme {
public:
    enum class State : uint8_t { Up, Down, Selected, Disabled };

    // No text is smaller where a player is to read it: 22 pixels on a screen of 1600 by 900, as on a phone.
    static constexpr float Readable = 26.4f;

    static const engine::Colour* FindColour(std::string_view name);
    static const engine::TextStyle* FindText(std::string_view name);
    // "card", "window", "input"; of buttons "primary", "quiet" and so on, in each state.
    static const Skin* FindSkin(std::string_view name, State state = State::Up);
    // The shape for Canvas::Icon, or empty.
    static std::string_view FindIcon(std::string_view name);

    // Parts that no box can tell.
    static void DrawTrack(engine::Canvas& canvas, const engine::Rect& rect);
    // The part of a track that is full.
    static void DrawReached(engine::Canvas& canvas, const engine::Rect& rect, float share, engine::Colour colour);
    static void DrawMark(engine::Canvas& canvas, const engine::Rect& rect, bool round, bool selected);
};

}
