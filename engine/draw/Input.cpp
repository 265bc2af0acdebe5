/*
 * SDL events come in through Read, which works out when they happened and passes them on as
 * touches, wheel turns, keys and text, all pushed into taker. The left mouse button acts as one
 * more finger, and real fingers are numbered after it. Which touches are open and which modifiers
 * were last held is remembered from one event to the next; Cancel ends every open touch.
 */
#include "engine/draw/Input.h"

#include <SDL_mouse.h>
#include <SDL_timer.h>

#include <algorithm>
#include <span>
#include <utility>

namespace engine {

namespace {

struct KeyName {
    SDL_Keycode code;
    Key key;
};
constexpr KeyName Keys[] = {
    {SDLK_ESCAPE, Key::Back},    {SDLK_AC_BACK, Key::Back}, {SDLK_RETURN, Key::Enter},
    {SDLK_KP_ENTER, Key::Enter}, {SDLK_TAB, Key::Tab},      {SDLK_BACKSPACE, Key::Backspace},
    {SDLK_DELETE, Key::Delete},  {SDLK_LEFT, Key::Left},    {SDLK_RIGHT, Key::Right},
    {SDLK_UP, Key::Up},          {SDLK_DOWN, Key::Down},    {SDLK_HOME, Key::Home},
    {SDLK_END, Key::End},
};
constexpr KeyName KeysWithControl[] = {
    {SDLK_a, Key::SelectAll}, {SDLK_c, Key::Copy}, {SDLK_x, Key::Cut}, {SDLK_v, Key::Paste}, {SDLK_g, Key::ControlG},
};

Key FindKey(std::span<const KeyName> names, SDL_Keycode code)
{
    for (const KeyName& each : names)
        if (each.code == code) return each.key;
    return Key::None;
}

// Where a keyboard writes other letters than Latin ones, the place of the key counts.
SDL_Keycode LatinLetter(const SDL_Keysym& pressed)
{
    constexpr SDL_Keycode LastLatin = 0x24f;
    // Letters of other scripts have codes above the Latin ones, while keys without a character
    // carry the mask bit and are left alone. Cyrillic 0x441 on the C key becomes SDLK_a + 2, so
    // Ctrl+C still copies.
    const bool isOther = pressed.sym > LastLatin && !(pressed.sym & SDLK_SCANCODE_MASK);
    const bool isLetter = pressed.scancode >= SDL_SCANCODE_A && pressed.scancode <= SDL_SCANCODE_Z;
    return isOther && isLetter ? SDLK_a + (pressed.scancode - SDL_SCANCODE_A) : pressed.sym;
}

}

void Input::Read(const SDL_Event& event)
{
    using Kind = InputEvent::Kind;
    // The timestamp is in milliseconds on SDL's own clock: with ticks at 5000 and a timestamp of
    // 4980, the event happened 0.02 seconds before now.
    happened = Clock::RealMoment() - (SDL_GetTicks() - event.common.timestamp) / 1000.0;
    switch (event.type) {
    case SDL_MOUSEBUTTONDOWN:
        if (event.button.button != SDL_BUTTON_LEFT) return;
        isMouseDown = true;
        return Mouse(Kind::TouchBegin, event.button.x, event.button.y);
    case SDL_MOUSEBUTTONUP:
        if (event.button.button != SDL_BUTTON_LEFT) return;
        // The press of this release was never told, so both ends are pushed here and the click
        // still counts.
        if (std::exchange(isNextPressLost, false))
            Mouse(Kind::TouchBegin, event.button.x, event.button.y);
        else if (!isMouseDown)
            return;
        isMouseDown = false;
        return Mouse(Kind::TouchEnd, event.button.x, event.button.y);
    case SDL_MOUSEMOTION:
        if (isMouseDown) return Mouse(Kind::TouchMove, event.motion.x, event.motion.y);
        if (event.motion.state & SDL_BUTTON_LMASK) FindLostPress(event.motion.x, event.motion.y);
        return;
    case SDL_MOUSEWHEEL:
        return taker.Push({.kind = Kind::Wheel,
                           .place = Vector2(event.wheel.mouseX, event.wheel.mouseY) * density,
                           .amount = event.wheel.preciseY});
    case SDL_FINGERDOWN:
        return Finger(Kind::TouchBegin, event.tfinger);
    case SDL_FINGERMOTION:
        return Finger(Kind::TouchMove, event.tfinger);
    case SDL_FINGERUP:
        return Finger(Kind::TouchEnd, event.tfinger);
    case SDL_KEYDOWN:
        // Text events carry no modifiers, so those of the last key event are kept for them.
        modifiers = event.key.keysym.mod;
        return Press(event.key);
    case SDL_KEYUP:
        modifiers = event.key.keysym.mod;
        return;
    case SDL_TEXTINPUT:
        // With Ctrl alone a key means no text, whatever stands on it.
        if (!(modifiers & KMOD_CTRL) || (modifiers & (KMOD_ALT | KMOD_MODE))) Type(Kind::Text, event.text.text);
        return;
    case SDL_TEXTEDITING:
        return Type(Kind::Composing, event.edit.text);
    default:
        return;
    }
}

void Input::Cancel()
{
    if (std::exchange(isMouseDown, false)) taker.Push({InputEvent::Kind::TouchCancel, InputEvent::Mouse});
    for (size_t i = 0; i < fingers.size(); i++)
        if (fingers[i] != NoFinger)
            taker.Push({InputEvent::Kind::TouchCancel, InputEvent::Mouse + 1 + static_cast<int>(i)});
    // With the list empty, a later motion or release of a cancelled finger is unknown and Finger
    // drops it.
    fingers.clear();
}

void Input::Touch(InputEvent::Kind kind, int finger, Vector2 place)
{
    taker.Push({.kind = kind, .finger = finger, .place = place, .time = happened});
}

void Input::Mouse(InputEvent::Kind kind, int x, int y)
{
    Touch(kind, InputEvent::Mouse, Vector2(x, y) * density);
}

// A button that was let go while the window was away counts as pressed for SDL, which then tells nothing of the next
// press.
void Input::FindLostPress(int x, int y)
{
    // The system is asked because SDL's own state is what can be wrong. A motion with the button
    // really up notes that the next press will go untold; the motion that then finds it down
    // begins the touch.
    const bool isPressed = SDL_GetGlobalMouseState(nullptr, nullptr) & SDL_BUTTON_LMASK;
    isMouseDown = isPressed && isNextPressLost;
    isNextPressLost = !isPressed;
    if (isMouseDown) Mouse(InputEvent::Kind::TouchBegin, x, y);
}

void Input::Finger(InputEvent::Kind kind, const SDL_TouchFingerEvent& touch)
{
    auto place = std::find(fingers.begin(), fingers.end(), touch.fingerId);
    if (place == fingers.end()) {
        if (kind != InputEvent::Kind::TouchBegin) return;
        // A free place is used again before the list grows, and places don't shift, so a finger
        // keeps its number while it is down: if the first of two lifts, the second stays Mouse + 2
        // and the next to come gets Mouse + 1.
        place = std::find(fingers.begin(), fingers.end(), NoFinger);
        if (place == fingers.end()) place = fingers.insert(place, NoFinger);
        *place = touch.fingerId;
    }
    const int number = InputEvent::Mouse + 1 + static_cast<int>(place - fingers.begin());
    Touch(kind, number, Vector2(touch.x, touch.y) * taker.GetSize());
    if (kind == InputEvent::Kind::TouchEnd) *place = NoFinger;
}

void Input::Press(const SDL_KeyboardEvent& pressed)
{
    InputEvent event{InputEvent::Kind::KeyDown};
    // With Ctrl or GUI held only the second table counts, so Ctrl+Left gives None and nothing is
    // pushed.
    event.key = modifiers & (KMOD_CTRL | KMOD_GUI) ? FindKey(KeysWithControl, LatinLetter(pressed.keysym))
                                                   : FindKey(Keys, pressed.keysym.sym);
    event.shift = modifiers & KMOD_SHIFT;
    // Who holds the back key wants one step back, and not all of them.
    if (event.key != Key::None && !(event.key == Key::Back && pressed.repeat)) taker.Push(event);
}

void Input::Type(InputEvent::Kind kind, const char* text)
{
    InputEvent event{kind};
    event.text = text;
    taker.Push(event);
}

}
