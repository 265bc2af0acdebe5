#pragma once

#include "toolkit/stage/Node.h"

namespace ui {

// A shape of one colour, or a free drawing of points.
class Graph : public Node {
public:
    enum class Shape : uint8_t { None, Box, Ellipse, Pie, Polygon, Line };

    void SetShape(Shape value) { shape = value; }
    void SetColour(Colour value) { colour = value; }
    Colour GetColour() const { return colour; }
    void SetLine(float width, Colour value);
    // In the node's own space.
    void SetPoints(std::vector<Vector2> value) { points = std::move(value); }
    // Degrees of a pie, clockwise from the top.
    void SetAngles(double from, double to);

    bool Set(std::string_view attribute, const std::string& value) override;
    void Draw(engine::Canvas& canvas) override;
    bool ShowsNothing() const override { return colour.a == 0 || GetAlpha() == 0; }

private:
    Shape shape = Shape::Box;
    Colour colour, line{0, 0, 0, 0};
    float lineWidth = 0, corners = 0, from = 0, to = 360;
    std::vector<Vector2> points;
};

}
