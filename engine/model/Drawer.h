#pragma once

#include "engine/draw/Gpu.h"
#include "engine/model/CameraView.h"

#include <memory>
#include <unordered_map>

namespace engine {

struct Surroundings;

// Puts what a camera sees on the screen: one call for all equal copies, in the order of the view.
class Drawer {
public:
    Drawer();

    void Draw(const CameraView& view, const Surroundings& surroundings);

private:
    using Item = CameraView::Item;

    // A program that does a part of what looks can need, and where its values are.
    struct Way {
        explicit Way(uint32_t parts);
        gpu::Program program;
        int toClip, eye, nearer, outlineWidth, toShadows, aside, tint, team, glow, brightness, grain, reach;
        int sunWay, sun, sky, ground, fogColour, fog, shadePart, darkness;
        // It knows the surroundings of this picture.
        bool isReady = false;
    };

    void DrawShadows();
    const Way& Use(uint32_t parts);
    void SetSurroundings(const Way& way) const;
    void DrawOutline(const Item& item);
    void DrawItem(const Item& item);

    // By their parts, made when a look first needs them.
    std::unordered_map<uint32_t, std::unique_ptr<Way>> ways;
    gpu::Program shadowProgram;
    gpu::DepthPicture shadows;
    uint32_t noise;
    int shadowToClip;

    // What is being drawn.
    const CameraView* view = nullptr;
    const Surroundings* surroundings = nullptr;
    const Way* used = nullptr;
    Matrix toShadows{1};
    // Units that a pixel of the shadows covers; 0 without any.
    float shadowStep = 0;
};

}
