#pragma once

#include "toolkit/stage/Node.h"

namespace ui {

// Turns the fingers on the screen into what nodes are told. Places are on the stage, times are those at which the
// fingers moved: late frames don't make a tap a long press.
class Touch {
public:
    static void Begin(int finger, Vector2 place, double time);
    static void Move(int finger, Vector2 place, double time);
    static void End(int finger, Vector2 place, double time);
    // The touch is cut short: its node is told of the end, but nothing is clicked.
    static void Cancel(int finger);
    // A pad that knows pinches itself.
    static void Pinch(Vector2 place, float scale);
    // Moves the nearest list there, unless something that can be pinched is nearer.
    static void Wheel(Vector2 place, float notches);
    // Once a frame: a finger that rests long enough presses long.
    static void Rest();

    // A list is about to give this row other data, or to take it away: the finger that is on it taps nothing.
    static void Refill(const Node& row);

    static void Click(Node& node, Event& event);
    // The next tap stands by itself, however soon it comes.
    static void Forget();
    // A finger is down on it, and a click may still come of it.
    static bool IsDown(const Node& node);
    static bool IsAny();
    static Vector2 GetPlace();

private:
    struct Finger;
    static std::vector<Finger> fingers;
    static Vector2 lastPlace;

    static Finger* Find(int finger);
    // The list whose bar a mouse takes hold of there.
    static Ref<Container> GripBar(const std::vector<Ref<Node>>& chain, int finger, Vector2 place);
    static Event MakeEvent(const Finger& finger);
    static Finger* FindPinching(const Finger& moving);
    static void Pinch(Finger& moving, Finger& other);
    static void Press(Finger& finger, double now);
    static void Finish(int finger, double time, bool mayClick);
};

}
