#pragma once

#include "engine/object/Component.h"

// Does nothing any more, and goes with its last caller.
inline void WhileShown(Component&, const std::function<void()>&) {}
