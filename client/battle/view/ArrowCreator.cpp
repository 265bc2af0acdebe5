/*
 * Draws a short-lived mark for an order: an arrow from start to end when the camera's zoom layer
 * is among those asked for, else a ring at the end. The meshes are strips built anew for each
 * order, sized by the distance of the current camera layer. Each gets its own material, whose
 * colour is tweened until it is transparent; then the object destroys itself, so nobody has to
 * keep track of it.
 */
#include "client/battle/view/ArrowCreator.h"

#include "client/battle/camera/TerrainCamera.h"
#include "client/battle/view/Strip.h"
#include "engine/model/Mesh.h"
#include "engine/model/Renderer.h"
#include "engine/object/Tween.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace {

constexpr Colour Colours[] = {{0.93f, 0.27f, 0.2f, 1}, {0.3f, 0.62f, 1, 1}};
// Of the camera's distance: they look equally large from everywhere.
constexpr float ArrowWidth = 0.012f, RingRadius = 0.02f;

void AddPair(Mesh& mesh, Vector3 left, Vector3 right, float share, float alpha)
{
    // The share of the way goes into the texture coordinate. The resize gives the alpha to the two
    // new points and leaves the earlier ones alone.
    AddToStrip(mesh, left, {share, 0}, right, {share, 0});
    mesh.colours.resize(mesh.points.size(), {1, 1, 1, alpha});
}

// A quadratic curve. With `over` halfway between the ends it is a straight line.
Vector3 Bezier(Vector3 from, Vector3 over, Vector3 to, float share)
{
    return glm::mix(glm::mix(from, over, share), glm::mix(over, to, share), share);
}

std::shared_ptr<Mesh> MakeArrow(Vector3 start, Vector3 end, float width, bool high)
{
    const auto mesh = std::make_shared<Mesh>();
    const Vector3 way = end - start;
    // The head takes at most half the arrow, so a short one keeps some shaft. Width 12 and length
    // 400 give a head of 30 and a neck at 0.925.
    const float length = glm::length(way), head = std::min(width * 2.5f, length / 2);
    // At right angles to the way, but flat on the ground, whatever the height of the ends.
    const Vector3 side = Normalized({-way.z, 0, way.x}) * width;
    // The curve rises to half the height of this point: a length of 400 lifts it by 200, and the
    // arrow by 100.
    const Vector3 over = (start + end) / 2.f + Vector3(0, high ? length / 2 : 0, 0);
    const int steps = high ? std::max(30, static_cast<int>(length / 50)) : 1;
    // The lower bound avoids dividing by zero when start and end are the same.
    const float neck = 1 - head / std::max(length, 1.f);
    for (int i = 0; i <= steps; i++) {
        const float share = neck * static_cast<float>(i) / static_cast<float>(steps);
        const Vector3 point = Bezier(start, over, end, share);
        AddPair(*mesh, point + side * 0.4f, point - side * 0.4f, share, 0.15f + 0.75f * share);
    }
    const Vector3 shoulder = Bezier(start, over, end, neck);
    // A second pair at the place where the shaft ends: the width jumps there from 0.4 to the full
    // one, and the next pair narrows it to a point.
    AddPair(*mesh, shoulder + side, shoulder - side, neck, 0.9f);
    AddPair(*mesh, end, end, 1, 0.9f);
    return mesh;
}

std::shared_ptr<Mesh> MakeRing(float radius)
{
    const auto mesh = std::make_shared<Mesh>();
    constexpr int Steps = 40;
    // One pair more than there are steps, so that the last meets the first and closes the ring.
    for (int i = 0; i <= Steps; i++) {
        const float turn = 2 * std::numbers::pi_v<float> * static_cast<float>(i) / Steps;
        const Vector3 out(std::cos(turn), 0, std::sin(turn));
        AddPair(*mesh, out * radius, out * radius * 0.75f, 0, 0.9f);
    }
    return mesh;
}

// In one colour, before the ground and behind nothing.
Ref<MeshRenderer> Show(const char* name, std::shared_ptr<Mesh> mesh, Colour colour)
{
    static const auto shader =
        std::make_shared<Shader>("over\nsides\nfront\norder 3100\ntint _Color #FFFFFF\nreach _CurrTime 1");
    const Ref<MeshRenderer> shown = Object::Make(name)->Add<MeshRenderer>();
    shown->mesh = std::move(mesh);
    shown->material = std::make_shared<Material>(shader);
    shown->material->SetColour("_Color", colour);
    return shown;
}

void Fade(const Ref<MeshRenderer>& shown, Colour colour, float seconds)
{
    Tween::Run(shown.Get(), "alpha", colour, {colour.r, colour.g, colour.b, 0}, seconds,
               [shown](Colour now) { shown->material->SetColour("_Color", now); })
        .SetEase(Ease::QuadIn)
        .OnEnd([shown] { shown->Owner().Destroy(); });
}

}

void ArrowCreator::PlayArrow(Vector3 start, Vector3 end, ArrowType type, int32_t showLayer, bool isParabola)
{
    const Colour colour = Colours[static_cast<int>(type)];
    const int32_t layer = TerrainCamera::Instance()->LayerIndex();
    const float distance = TerrainCamera::Instance()->Layer()._disMiddle;
    start.y = std::max(start.y, Height);
    end.y = std::max(end.y, Height);
    // The bit of the current layer decides: 0b1100 gives an arrow in layers 2 and 3, a ring in 0
    // and 1.
    if (showLayer >> layer & 1) {
        // From an aircraft down to the ground it is no straight line either.
        const bool high = isParabola || start.y != end.y;
        const Ref<MeshRenderer> arrow = Show("Arrow", MakeArrow(start, end, distance * ArrowWidth, high), colour);
        Tween::Run(arrow.Get(), "reach", 0.f, 1.f, 1,
                   [arrow](float reach) { arrow->material->SetNumber("_CurrTime", reach); });
        Fade(arrow, colour, 5);
    } else {
        const Ref<MeshRenderer> ring = Show("Ring", MakeRing(distance * RingRadius), colour);
        // The ring's mesh is built around the origin and has to be moved; the arrow's points
        // already are positions.
        ring->Owner().SetPosition(end);
        Fade(ring, colour, 1);
    }
}
