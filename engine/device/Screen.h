#pragma once

#include "engine/maths/Vector.h"

namespace engine {

// The picture that the client draws into. The window tells its size.
class Screen {
public:
    static Vector2 Size();
    static void SetSize(Vector2 pixels);

    // Screen points have their origin at the bottom left, UI points at the top left.
    static Vector2 ToUi(Vector2 screen) { return {screen.x, Size().y - screen.y}; }
    static Vector2 ToScreen(Vector2 ui) { return {ui.x, Size().y - ui.y}; }
};

}
