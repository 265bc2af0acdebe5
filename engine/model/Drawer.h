#pragma once

#include "engine/draw/Gpu.h"
#include "engine/model/CameraView.h"

namespace engine {

struct Surroundings;

// Puts what a camera sees on the screen: one call for all equal copies, in the order of the view.
class Drawer {
public:
    Drawer();

    void Draw(const CameraView& view, const Surroundings& surroundings);

private:
    using Item = CameraView::Item;

    void DrawShadows(const CameraView& view, const Surroundings& surroundings);
    void SetSurroundings(const CameraView& view, const Surroundings& surroundings) const;
    void DrawOutline(const CameraView& view, const Item& item) const;
    void DrawItem(const Item& item) const;

    gpu::Program program, shadowProgram;
    gpu::DepthPicture shadows;
    uint32_t noise;
    Matrix toShadows{1};
    // Units that a pixel of the shadows covers; 0 without any.
    float shadowStep = 0;

    // Where the values of the programs are.
    int shadowToClip, toClip, eye, outlineWidth, toShadowsPlace, tint, team, glow, flags, shape, part;
    int sunWay, sun, sky, ground, fogColour, fog;
};

}
