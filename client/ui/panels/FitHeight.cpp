/*
 * Measures the visible children of the content and changes the window's height by what they need
 * more or less.
 */
#include "client/ui/panels/FitHeight.h"

#include "toolkit/stage/Container.h"

#include <algorithm>

void FitHeight(engine::Ref<ui::Container> window, engine::Ref<ui::Container> content, float most, float least)
{
    constexpr int Above = 1, Below = 3;
    // The first visible child replaces both. Without any, bottom - top isn't above 0, and only the
    // padding counts.
    float top = content->GetHeight(), bottom = 0;
    for (int i = 0; i < content->CountChildren(); i++) {
        const engine::Ref<ui::Node> child = content->GetChild(i);
        if (!child->IsVisible()) continue;
        top = std::min(top, child->GetPlace().y);
        bottom = std::max(bottom, child->GetPlace().y + child->GetHeight());
    }
    const auto& padding = content->GetFlow().padding;
    const float needed = std::max(0.f, bottom - top) + padding[Above] + padding[Below];
    // What surrounds the content keeps its height: a window of 600 with content of 400 that needs
    // 500 becomes 700, if the limits allow.
    window->SetHeight(std::clamp(window->GetHeight() + needed - content->GetHeight(), least, most));
}
