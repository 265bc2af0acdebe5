#pragma once

#include "engine/object/Signal.h"

namespace engine {

// One frame after the other: messages, starts, updates, routines, late updates, drawing, destruction.
class Loop {
public:
    // A whole frame at the clock's time. A test calls it after Clock::Pass.
    static void Frame();

    // Here the network, the input and finished downloads hand over what has arrived.
    static Signal<>& Messages();
    static Signal<>& Drawing();

    // Starts every component that is active and not started yet. The loop does it before and after messages.
    static void RunStarts();
    // Before that: here the UI works out what is active among the nodes that have just been made.
    static Signal<>& Starting();

    // Runs something in the next frame's messages. May be called on any thread.
    static void Post(std::function<void()> call);
};

}
