/*
 * Turns an address or a texture into something drawable, either pixels or a one-coloured icon
 * shape. The constructor resolves the address once, and the drawing methods then choose by whether
 * there is a texture. What it took from a package stays usable after that package is gone.
 */
#include "toolkit/design/Picture.h"

#include "engine/draw/Canvas.h"
#include "engine/draw/Texture.h"
#include "engine/text/Fonts.h"
#include "toolkit/design/Package.h"
#include "toolkit/design/Theme.h"

namespace ui {

Picture::Picture(std::string value) : address(std::move(value))
{
    const auto [package, resource] = Package::Follow(address);
    if (const auto found = package ? package->GetPicture(resource) : nullptr) {
        texture = found->texture;
        middle = found->middle;
        icon = found->icon;
        // The icon is only a view into the package's Picture, so this must hold that Picture for
        // as long as the view is used. It also keeps the Picture from counting as hidden.
        keeper = found;
        own = found->colour;
    } else {
        icon = Theme::FindIcon(address);
    }
}

Picture::Picture(std::shared_ptr<engine::Texture> texture) : texture(std::move(texture)) {}

engine::Vector2 Picture::GetSize() const
{
    if (texture) return {texture->GetWidth(), texture->GetHeight()};
    return icon.empty() ? engine::Vector2(0) : engine::Vector2(40);
}

// An icon is drawn into a new texture on each call, so callers should keep the result.
std::shared_ptr<engine::Texture> Picture::GetTexture(int side) const
{
    if (texture || icon.empty()) return texture;
    const auto drawn = std::make_shared<engine::Texture>(side, side);
    const auto mask = engine::Fonts::DrawPath(icon, static_cast<float>(side));
    for (int y = 0; y < mask.height; y++)
        for (int x = 0; x < mask.width; x++) {
            const float covered = static_cast<float>(mask.bytes[x + static_cast<size_t>(y) * mask.width]) / 255;
            // Mask rows run against the texture's: with a top of 100, row 0 lands at y 99 and row
            // 1 at 98.
            drawn->SetPixel(mask.left + x, mask.top - 1 - y, {own.r, own.g, own.b, own.a * covered});
        }
    return drawn;
}

void Picture::Draw(engine::Canvas& canvas, const engine::Rect& rect, engine::Colour colour) const
{
    if (!texture) {
        // The caller's tint multiplies the icon's own colour, alpha included.
        const engine::Colour both{colour.r * own.r, colour.g * own.g, colour.b * own.b, colour.a * own.a};
        return icon.empty() ? void() : canvas.Icon(icon, rect, both);
    }
    const engine::Rect whole{0, 0, GetSize().x, GetSize().y};
    if (middle.IsEmpty())
        canvas.Image(*texture, rect, colour);
    else
        canvas.NineParts(*texture, whole, middle, rect, colour);
}

void Picture::DrawPart(engine::Canvas& canvas, const engine::Rect& rect, engine::Colour colour, FillFrom from,
                       float share) const
{
    if (share >= 1) return Draw(canvas, rect, colour);
    engine::Rect part = rect;
    if (from == FillFrom::Left || from == FillFrom::Right)
        part.width *= share;
    else
        part.height *= share;
    if (from == FillFrom::Right) part.x = rect.Right() - part.width;
    if (from == FillFrom::Bottom) part.y = rect.Bottom() - part.height;
    // Clipping keeps the picture at full size instead of squeezing it. With x 100, width 200 and a
    // share of 0.25 from the right, only 250 to 300 shows.
    canvas.Push();
    canvas.Clip(part);
    Draw(canvas, rect, colour);
    canvas.Pop();
}

}
