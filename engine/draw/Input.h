#pragma once

#include "engine/draw/Window.h"

#include <SDL_events.h>

#include <vector>

namespace engine {

// What fingers, mouse and keyboard do in a window, in the engine's words.
class Input {
public:
    // They are handed to this window.
    explicit Input(Window& taker) : taker(taker) {}

    // Pixels for one of the units in which the mouse is told.
    float density = 1;

    void Read(const SDL_Event& event);
    // All touches are cut short: nobody sees any more what they would do.
    void Cancel();

private:
    void Touch(InputEvent::Kind kind, int finger, Vector2 place);
    void Mouse(InputEvent::Kind kind, int x, int y);
    void FindLostPress(int x, int y);
    void Finger(InputEvent::Kind kind, const SDL_TouchFingerEvent& touch);
    void Press(const SDL_KeyboardEvent& pressed);
    void Type(InputEvent::Kind kind, const char* text);

    Window& taker;
    static constexpr SDL_FingerID NoFinger = -1;
    // The system numbers fingers as it likes: the lowest free number is ours.
    std::vector<SDL_FingerID> fingers;
    bool isMouseDown = false, isNextPressLost = false;
    // As the last key was pressed or let go with them.
    uint16_t modifiers = 0;
    // The event that is being read.
    double happened = 0;
};

}
