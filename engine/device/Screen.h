#pragma once

#include "engine/maths/Vector.h"

namespace engine {

struct Box {
    float left = 0, top = 0, right = 0, bottom = 0;
};

// The picture that the client draws into. The window keeps it up to date.
class Screen {
public:
    static Vector2 Size();
    static void SetSize(Vector2 pixels);
    // What notches and rounded corners take from each side, in pixels. Nothing on a desktop.
    static Box SafeMargins();
    static void SetSafeMargins(Box margins);

    // Screen points have their origin at the bottom left, UI points at the top left.
    static Vector2 ToUi(Vector2 screen) { return {screen.x, Size().y - screen.y}; }
    static Vector2 ToScreen(Vector2 ui) { return {ui.x, Size().y - ui.y}; }
};

}
