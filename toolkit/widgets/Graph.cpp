/*
 * Draws a box, an ellipse or a pie sized by the node, from colours and measures that Set reads out
 * of the design.
 */
#include "toolkit/widgets/Graph.h"

#include "engine/draw/Canvas.h"
#include "toolkit/design/Values.h"

#include <algorithm>

namespace ui {

bool Graph::Set(std::string_view attribute, const std::string& value)
{
    if (attribute == "shape") return shape = ReadWord<Shape>(value, {"box", "ellipse", "pie"}), true;
    if (attribute == "colour") return colour = ReadColour(value), true;
    if (attribute == "line") return line = ReadColour(value), lineWidth = std::max(lineWidth, 2.f), true;
    if (attribute == "linewidth") return lineWidth = ReadNumber(value), true;
    if (attribute == "corners") return corners = ReadNumber(value), true;
    if (attribute == "from") return from = ReadNumber(value), true;
    if (attribute == "to") return to = ReadNumber(value), true;
    return Node::Set(attribute, value);
}

void Graph::Draw(engine::Canvas& canvas)
{
    const Vector2 size = GetSize();
    const Rect rect{0, 0, size.x, size.y};
    switch (shape) {
    case Shape::Box:
        if (colour.a > 0) canvas.Fill(rect, colour, corners);
        if (lineWidth > 0) canvas.Outline(rect, lineWidth, line, corners);
        break;
    case Shape::Ellipse:
        if (colour.a > 0) canvas.Ellipse(rect, colour);
        if (lineWidth > 0) canvas.Ellipse(rect, line, lineWidth);
        break;
    case Shape::Pie:
        // The pie is a circle across the shorter side: 100 by 60 gives a radius of 30. Line and
        // corners have no effect on it.
        canvas.Pie(rect.Centre(), std::min(size.x, size.y) / 2, from, to, colour);
        break;
    }
}

}
