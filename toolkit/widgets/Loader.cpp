/*
 * Shows either a component built from a design or a picture, never both: Clear lets the old one go
 * before the new one comes in. SetUrl tries the address as a design first and takes it as a
 * picture when there is none.
 */
#include "toolkit/widgets/Loader.h"

#include "engine/draw/Canvas.h"
#include "engine/draw/Texture.h"
#include "toolkit/design/Package.h"
#include "toolkit/design/Values.h"
#include "toolkit/widgets/Builder.h"

#include <algorithm>

namespace ui {

void Loader::SetUrl(const std::string& address)
{
    // The address that it has is tried again if nothing came of it before.
    if (address == url && (address.empty() || container || !picture.IsEmpty())) return;
    Clear();
    // Has to follow Clear, which empties the address too.
    url = address;
    container = Builder::CreateFrom(address, &Owner());
    if (container)
        Add(*container);
    else
        picture = Picture(address);
    Resize();
}

void Loader::SetTexture(std::shared_ptr<engine::Texture> texture)
{
    Clear();
    picture = Picture(std::move(texture));
    Resize();
}

void Loader::Clear()
{
    if (container) container->Destroy();
    container = {};
    picture = {};
    url.clear();
}

void Loader::SetFill(double amount)
{
    fill = std::clamp(Finite(amount), 0.f, 1.f);
}

bool Loader::Set(std::string_view attribute, const std::string& value)
{
    if (attribute == "url") return SetUrl(Package::Resolve(value, GetPackageName())), true;
    if (attribute == "colour") return colour = ReadColour(value), true;
    if (attribute == "fill") return SetFill(ReadNumber(value)), true;
    if (attribute == "fillfrom") return fillFrom = ReadWord<FillFrom>(value, {"left", "right", "top", "bottom"}), true;
    if (attribute == "fit") return fit = ReadWord<Fit>(value, {"inside", "stretch", "cover", "none"}), true;
    return Container::Set(attribute, value);
}

Vector2 Loader::Measure(float width)
{
    return container ? Container::Measure(width) : picture.GetSize();
}

Rect Loader::PlaceOf(Vector2 wanted) const
{
    // At least 1 each way, so that an empty picture causes no division by zero.
    const Vector2 size = GetSize(), scales = size / glm::max(wanted, Vector2(1));
    if (fit == Fit::Stretch) wanted = size;
    // For a node of 200 by 100 and a picture of 100 by 100 the scales are 2 and 1: Inside keeps
    // 100 by 100 at x 50, Cover makes 200 by 200 at y -50.
    if (fit == Fit::Inside) wanted *= std::min(scales.x, scales.y);
    if (fit == Fit::Cover) wanted *= std::max(scales.x, scales.y);
    return {(size.x - wanted.x) / 2, (size.y - wanted.y) / 2, wanted.x, wanted.y};
}

void Loader::DrawBack(engine::Canvas& canvas)
{
    Container::DrawBack(canvas);
    if (picture.IsEmpty()) return;
    const Vector2 size = GetSize();
    canvas.Push();
    // Only Cover is clipped. With None a picture larger than the node sticks out on both sides.
    if (fit == Fit::Cover) canvas.Clip({0, 0, size.x, size.y});
    picture.DrawPart(canvas, PlaceOf(picture.GetSize()), colour, fillFrom, fill);
    canvas.Pop();
}

}
