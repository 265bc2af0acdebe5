#pragma once

#include "engine/model/Renderer.h"
#include "engine/text/TextLayout.h"

#include <string>

namespace engine {

class Canvas;

// A line of text that stands in the world, upright and facing south, around its object's place.
class TextMesh : public Renderer {
public:
    std::string text;
    Colour colour;
    // Units from line to line.
    float size = 1;

    void Show(CameraView& view) override;
    void Draw(Canvas& canvas, const CameraView& view) const;

private:
    TextLayout layout;
    std::string shown;
    Colour shownColour;
};

}
