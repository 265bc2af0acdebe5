#include "engine/model/World.h"

#include "engine/device/Screen.h"
#include "engine/draw/Canvas.h"
#include "engine/draw/Gpu.h"
#include "engine/draw/Window.h"
#include "engine/model/CameraView.h"
#include "engine/model/DetailLevels.h"
#include "engine/model/Drawer.h"
#include "engine/model/Quality.h"
#include "engine/model/Renderer.h"
#include "engine/model/TextMesh.h"
#include "engine/space/Camera.h"

#include <algorithm>
#include <utility>

namespace engine {

namespace {

std::vector<Renderer*> renderers;
std::vector<DetailLevels*> levels;
std::vector<Ref<Renderer>> over;
CameraView view;
Surroundings surroundings;

Drawer& GetDrawer()
{
    static auto& drawer = *new Drawer;
    return drawer;
}

Canvas& GetCanvas()
{
    static auto& canvas = *new Canvas;
    return canvas;
}

// None while the world is drawn on the screen itself.
std::unique_ptr<gpu::Layer>& GetLayer()
{
    static auto& layer = *new std::unique_ptr<gpu::Layer>;
    return layer;
}
bool layerIsOpen = false;

void BeginLayer()
{
    const Quality::Look& look = Quality::GetLook();
    std::unique_ptr<gpu::Layer>& layer = GetLayer();
    const Vector2 size = glm::max(glm::round(gpu::SurfaceSize() * look.size), Vector2(1));
    if (look.samples == 0 && look.size == 1)
        layer.reset();
    else if (!layer || layer->GetSize() != size || layer->GetSamples() != look.samples)
        layer = std::make_unique<gpu::Layer>(size, look.samples);
    layerIsOpen = layer != nullptr;
    if (layer) layer->Begin();
}

template <class T>
void Insert(std::vector<T*>& list, T& thing, uint32_t& place)
{
    place = static_cast<uint32_t>(list.size());
    list.push_back(&thing);
}

template <class T, class Place>
void Erase(std::vector<T*>& list, T& thing, Place place)
{
    list[place(thing)] = list.back();
    place(*list.back()) = place(thing);
    list.pop_back();
}

}

Surroundings& World::GetSurroundings()
{
    return surroundings;
}

void World::Add(Renderer& renderer)
{
    Insert(renderers, renderer, renderer.place);
}
void World::Remove(Renderer& renderer)
{
    Erase(renderers, renderer, [](Renderer& each) -> uint32_t& { return each.place; });
}
void World::Add(DetailLevels& added)
{
    Insert(levels, added, added.place);
}
void World::Remove(DetailLevels& removed)
{
    Erase(levels, removed, [](DetailLevels& each) -> uint32_t& { return each.place; });
}

void World::Draw()
{
    if (!Window::Current()) return;
    static std::vector<Ref<Camera>> cameras;
    cameras.assign(Camera::GetActive().begin(), Camera::GetActive().end());
    std::ranges::sort(cameras, {}, [](const Ref<Camera>& camera) { return camera->depth; });
    bool begun = false;
    for (const Ref<Camera>& camera : cameras) {
        if (!camera || !camera->draws) continue;
        if (!std::exchange(begun, true)) BeginLayer();
        Draw(*camera);
        GetCanvas().Begin(Screen::Size());
        camera->drawn.Raise();
        GetCanvas().End();
    }
}

void World::End()
{
    if (std::exchange(layerIsOpen, false)) GetLayer()->End();
}

void World::Draw(const Camera& camera)
{
    view.Begin(camera, surroundings.shadows > 0 && Quality::GetLook().shadows);
    for (DetailLevels* each : levels)
        each->Choose(view);
    for (Renderer* renderer : renderers)
        if (renderer->enabled && !renderer->left) renderer->Show(view);
    view.Sort();
    GetDrawer().Draw(view, surroundings);
    if (!view.texts.empty()) End();
    for (const TextMesh* text : view.texts)
        text->Draw(GetCanvas(), view);
}

void World::PutOver(Object& object)
{
    for (const Ref<Renderer>& renderer : object.GetAllBelow<Renderer>(true)) {
        renderer->left = true;
        over.push_back(renderer);
    }
}

bool World::HasOver()
{
    std::erase_if(over, [](const Ref<Renderer>& renderer) { return !renderer; });
    return !over.empty();
}

void World::DrawOver(const Camera& camera)
{
    if (!Window::Current()) return;
    static const Surroundings clear{.shadows = 0};
    view.Begin(camera, false);
    for (const Ref<Renderer>& renderer : over)
        if (renderer && renderer->enabled && renderer->IsActive()) renderer->Show(view);
    view.Sort();
    gpu::ClearDepth();
    GetDrawer().Draw(view, clear);
}

void World::DrawLine(std::span<const Vector3> points, float width, Colour colour)
{
    const Vector2 size = Screen::Size();
    for (size_t i = 1; i < points.size(); i++) {
        // Only what is before the eye.
        Vector4 ends[] = {view.toClip * Vector4(points[i - 1], 1), view.toClip * Vector4(points[i], 1)};
        constexpr float Least = 0.01f;
        if (ends[0].w < Least && ends[1].w < Least) continue;
        for (int j = 0; j < 2; j++)
            if (ends[j].w < Least)
                ends[j] = glm::mix(ends[j], ends[1 - j], (Least - ends[j].w) / (ends[1 - j].w - ends[j].w));
        Vector2 line[2];
        for (int j = 0; j < 2; j++)
            line[j] = (Vector2(ends[j].x, -ends[j].y) / ends[j].w * 0.5f + 0.5f) * size;
        GetCanvas().Line(line, width, colour);
    }
}

}
