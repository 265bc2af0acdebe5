/*
 * Draws a picture, or the part of it that the fill leaves, over the node's area.
 */
#include "toolkit/widgets/Image.h"

#include "toolkit/design/Values.h"

#include <algorithm>

namespace ui {

void Image::SetIcon(const std::string& address)
{
    picture = Picture(address);
    // Measure answers with the picture's size, so a new picture may change the size of the node.
    Resize();
}

void Image::SetFill(double amount)
{
    // 1.5 becomes 1 and -0.2 becomes 0, so Draw gets a share from none to all.
    fill = std::clamp(Finite(amount), 0.f, 1.f);
}

bool Image::Set(std::string_view attribute, const std::string& value)
{
    if (attribute == "colour") return colour = ReadColour(value), true;
    if (attribute == "fill") return SetFill(ReadNumber(value)), true;
    if (attribute == "fillfrom") return fillFrom = ReadWord<FillFrom>(value, {"left", "right", "top", "bottom"}), true;
    return Node::Set(attribute, value);
}

Vector2 Image::Measure(float)
{
    return picture.GetSize();
}

void Image::Draw(engine::Canvas& canvas)
{
    const Vector2 size = GetSize();
    picture.DrawPart(canvas, {0, 0, size.x, size.y}, colour, fillFrom, fill);
}

}
