#pragma once

#include "engine/object/Ref.h"

namespace ui {
class Component;
}

// Makes a window as high as what scrolls in it needs, within limits.
void FitHeight(engine::Ref<ui::Component> window, engine::Ref<ui::Component> content, float most, float least = 320);
