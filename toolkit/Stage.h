#pragma once

#include "toolkit/Component.h"

#include <span>

namespace engine {
struct InputEvent;
}

namespace ui {

class Host;
class TextInput;

// What all hosts stand on: as large as the screen, in the units in which panels are designed.
class Stage {
public:
    // Takes part in the engine's loop: input, drawing, scripts of nodes.
    static void Start();

    static void SetReference(Vector2 size);
    static Vector2 GetSize();
    // Pixels for one unit.
    static float GetScale();

    // Over all hosts: tooltips, drop-down lists and whatever has no window of its own.
    static Ref<ui::Component> GetRoot();

    static void Take(const engine::InputEvent& event);
    // The nearest node there that can be touched.
    static Ref<Node> NodeAt(Vector2 place);
    // Where the last touch was.
    static Vector2 GetTouchPlace();

    static Ref<TextInput> GetFocus();
    static void SetFocus(Ref<TextInput> input);

    static void Draw();

private:
    friend class Host;
    friend class Node;
    friend class ui::Component;
};

}
