#pragma once

#include "engine/maths/Vector.h"
#include "engine/object/Ref.h"
#include "engine/object/Signal.h"

#include <string>

namespace ui {

using engine::Ref;
using engine::Vector2;

class Node;

// What a handler is told about a touch, a click or a change.
struct Event {
    Event();
    explicit Event(Ref<Node> sender);

    // Whose handlers are being called, and where it began: a click on a picture travels up to its button.
    Ref<Node> sender;
    Ref<Node> origin;
    // Long presses, swipes and pinches begin, go on and end. A long press goes on again and again while the finger
    // rests.
    enum class Phase : uint8_t { Begin, Move, End } phase = Phase::Begin;
    // On the stage, and how far it moved since the last event.
    Vector2 place{};
    Vector2 moved{};
    int finger = 0;
    int clicks = 1; // 0 at the end of a long press that has moved or was cut short
    // At an end: the finger hasn't lifted. Two fingers pinch from now on, or the device has taken the touch away.
    bool isCutShort = false;
    // By how much a pinch enlarges since the last event.
    float scale = 1;
    // What a link carries.
    std::string data;

    // The parents of the sender are not told.
    void Stop() { stopped = true; }
    bool IsStopped() const { return stopped; }
    // The touch stays here: no list scrolls with it, and nobody else is swiped.
    void Keep() { kept = true; }
    bool IsKept() const { return kept; }

private:
    bool stopped = false, kept = false;
};

// Handlers are methods of whoever adds them, and end with it: button->onClick.Add(this, &PanelFriends::OnAddClick);
using Signal = engine::Signal<Event&>;

}
