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

    // A list is about to give this row other data, or to take it away. Whoever has a finger on it taps it only if the
    // row under the finger says the same afterwards.
    static void Refill(const Node& row);

    // Where a list stands that was at this position, now that its view is so large and all rows so long. The view may
    // have changed because of what was touched in it: that stays where the finger saw it, or at least in sight.
    static Vector2 KeepInSight(const Container& list, Vector2 position, Vector2 view, Vector2 length);

    static void Click(Node& node, Event& event);
    // The next click is no second one, however soon it comes.
    static void Forget();
    // A finger is down on it, and a click may still come of it.
    static bool IsDown(const Node& node);
    static Vector2 GetPlace();
    // Grows with every touch and every move of a finger, also where the last one was.
    static int Count() { return count; }

private:
    struct Finger;
    static std::vector<Finger> fingers;
    static Vector2 lastPlace;
    static int count;

    static Finger* Find(int finger);
    static void Hold(const std::vector<Ref<Node>>& chain);
    // The list whose bar a mouse takes hold of there.
    static Ref<Container> GripBar(const std::vector<Ref<Node>>& chain, int finger, Vector2 place);
    static Event MakeEvent(const Finger& finger);
    static Ref<Node> Target(const Finger& finger);
    static Finger* FindPinching(const Finger& moving);
    static void Pinch(Finger& moving, Finger& other);
    static void Press(Finger& finger, double now);
    static bool IsSignForWaiting(const Ref<Node>& node);
    static void Finish(int finger, double time, bool mayClick);
};

}
