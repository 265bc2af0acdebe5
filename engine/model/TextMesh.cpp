#include "engine/model/TextMesh.h"

#include "engine/draw/Canvas.h"
#include "engine/model/CameraView.h"

namespace engine {

COMPONENT(TextMesh, text, colour, size, enabled);

namespace {

constexpr float Pixels = 32, OutlineWidth = 3;

}

void TextMesh::Show(CameraView& view)
{
    if (text.empty() || !view.Sees(Owner().Position(), size * static_cast<float>(text.size()))) return;
    if (text != shown || !(colour == shownColour)) {
        TextStyle style;
        style.size = Pixels;
        style.colour = colour;
        style.bold = true;
        style.outlineWidth = OutlineWidth; // it stands over anything
        TextFormat format;
        format.align = TextFormat::Align::Centre;
        layout = TextLayout(text, style, format);
        shown = text;
        shownColour = colour;
    }
    view.Add(*this);
}

void TextMesh::Draw(Canvas& canvas, const CameraView& view) const
{
    Matrix place = Owner().World();
    const float unit = size / Pixels;
    place[0] *= unit;
    place[1] *= -unit;
    canvas.Begin(view.GetToClip() * place);
    canvas.Text(layout, layout.GetSize() * -0.5f);
    canvas.End();
}

}
