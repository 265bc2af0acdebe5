#pragma once

#include "engine/object/Ref.h"

namespace ui {
class Container;
}

// Moves the rows and columns of a screen away from the part that a camera cuts out of it, on either side. Pictures may
// go below.
void KeepClearOfCutOut(engine::Ref<ui::Container> screen);
