/*
 * Shows one level of a thing by the share of the screen's height it fills. Find collects the
 * renderers at first use, Choose measures, and ShowLevel marks those outside the chosen level as
 * left out. In shown, -1 stands for no level and -2 for no choice yet, so that the next choice is
 * carried out.
 */
#include "engine/model/DetailLevels.h"

#include "engine/device/Screen.h"
#include "engine/model/CameraView.h"
#include "engine/model/Mesh.h"
#include "engine/model/World.h"

namespace engine {

COMPONENT(DetailLevels, levels, heights);

void DetailLevels::Find()
{
    while (renderers.size() < heights.size()) {
        const size_t level = renderers.size();
        renderers.emplace_back();
        if (level < levels.size() && levels[level]) renderers.back() = levels[level]->GetAllBelow<Renderer>(true);
    }
}

void DetailLevels::SetRenderers(size_t level, std::vector<Ref<Renderer>> value)
{
    Find();
    if (level >= renderers.size()) return;
    // Marks the old renderers as left out while they are still listed; nothing here reaches them
    // afterwards.
    ShowLevel(-1);
    renderers[level] = std::move(value);
    shown = -2;
}

const std::vector<Ref<Renderer>>& DetailLevels::GetRenderers(size_t level)
{
    Find();
    return renderers.at(level);
}

void DetailLevels::OnEnable()
{
    World::Add(*this);
}

void DetailLevels::OnDisable()
{
    World::Remove(*this);
    // Without a choice everything shows.
    for (const auto& level : renderers)
        for (const Ref<Renderer>& renderer : level)
            if (renderer) renderer->left = false;
    shown = -2;
}

void DetailLevels::Choose(const CameraView& view)
{
    Find();
    if (forced >= 0) return ShowLevel(forced);
    const Object& object = Owner();
    if (radius == 0)
        for (const auto& level : renderers)
            for (const Ref<Renderer>& renderer : level)
                if (const auto shown = renderer.As<MeshRenderer>(); shown && shown->mesh) {
                    const Mesh::Ball& ball = shown->mesh->GetBall();
                    const Vector3 centre = object.ToLocal(shown->Owner().ToWorld(ball.centre));
                    radius = std::max(radius, glm::length(centre) + ball.radius);
                }
    const float size = 2 * radius * object.Scale().y, pixels = view.PixelAt(object.Position()) * Screen::Size().y;
    // Where a pixel covers 0 units, at or behind the eye, the finest level shows.
    const float height = pixels > 0 ? size / pixels : INFINITY;
    int level = 0;
    // With heights 0.5 and 0.1, a share of 0.3 gives level 1, and 0.05 gives 2, which shows
    // nothing.
    while (level < static_cast<int>(heights.size()) && height < heights[level])
        level++;
    ShowLevel(level);
}

void DetailLevels::ShowLevel(int level)
{
    if (level == shown) return;
    shown = level;
    // All are hidden first, because a renderer of the chosen level may also stand in another.
    for (const auto& each : renderers)
        for (const Ref<Renderer>& renderer : each)
            if (renderer) renderer->left = true;
    if (level < 0 || level >= static_cast<int>(renderers.size())) return;
    for (const Ref<Renderer>& renderer : renderers[level])
        if (renderer) renderer->left = false;
}

}
