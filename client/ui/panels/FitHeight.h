#pragma once

#include "engine/object/Ref.h"

namespace ui {
class Container;
}

// Makes a window as high as what scrolls in it needs, within limits.
void FitHeight(engine::Ref<ui::Container> window, engine::Ref<ui::Container> content, float most, float least = 320);
