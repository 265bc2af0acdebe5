#pragma once

#include "toolkit/stage/Node.h"

namespace ui {

// A shape of one colour.
class Graph : public Node {
public:
    enum class Shape : uint8_t { Box, Ellipse, Pie };

    void SetColour(Colour value) { colour = value; }
    Colour GetColour() const { return colour; }

    bool Set(std::string_view attribute, const std::string& value) override;
    void Draw(engine::Canvas& canvas) override;
    bool ShowsNothing() const override { return colour.a == 0 || GetAlpha() == 0; }

private:
    Shape shape = Shape::Box;
    Colour colour, line{0, 0, 0, 0};
    float lineWidth = 0, corners = 0;
    float from = 0, to = 360; // degrees of a pie, clockwise from the top
};

}
