#include "client/ui/panels/FitHeight.h"

#include "toolkit/stage/Component.h"

#include <algorithm>

void FitHeight(engine::Ref<ui::Component> window, engine::Ref<ui::Component> content, float most)
{
    constexpr float Least = 320;
    constexpr int Below = 3;
    float needed = 0;
    for (int i = 0; i < content->CountChildren(); i++) {
        const engine::Ref<ui::Node> child = content->GetChild(i);
        if (child->IsVisible()) needed = std::max(needed, child->GetPlace().y + child->GetSize().y);
    }
    needed += content->GetFlow().padding[Below];
    const ui::Vector2 size = window->GetSize();
    window->SetSize({size.x, std::clamp(size.y + needed - content->GetSize().y, Least, most)});
}
