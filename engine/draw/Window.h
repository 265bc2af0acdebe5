#pragma once

#include "engine/Clock.h"
#include "engine/maths/Colour.h"
#include "engine/maths/Rect.h"

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace engine {

class Texture;

enum class Key : uint8_t {
    None,
    Back, // also the escape key
    Enter,
    Tab,
    Backspace,
    Delete,
    Left,
    Right,
    Up,
    Down,
    Home,
    End,
    SelectAll,
    Copy,
    Cut,
    Paste,
    ControlG, // for developers
};

// Places are pixels from the top left.
struct InputEvent {
    enum class Kind : uint8_t {
        TouchBegin,
        TouchMove,
        TouchEnd,
        TouchCancel,
        Pinch, // amount: by how much to enlarge
        Wheel, // amount: notches, away from the player's hand
        KeyDown,
        Text,      // typed, or finished in an input method
        Composing, // not finished yet: stands at the caret until the next one
        Resize,
        Pause,
        Resume,
        Quit,
    };

    static constexpr int Mouse = 0;

    Kind kind;
    int finger = Mouse;
    Vector2 place{};
    float amount = 1;
    Key key = Key::None;
    bool shift = false;
    std::string text;
    // When it happened, as Clock::RealNow counts: the frame that takes it in may come much later.
    double time = Clock::RealMoment();
};

// What is drawn on: a window on a screen, or a surface of any size without one. Both show the same pictures. There is
// one at a time, and all drawing happens on its thread. Screen tells its size and safe margins.
class Window {
public:
    // Throws when there is no screen or no OpenGL ES 3. On a smaller screen it fills that, unless its size is meant
    // exactly.
    static std::unique_ptr<Window> Open(const std::string& title, int width, int height, bool exactly = false);
    static std::unique_ptr<Window> OpenWithoutScreen(int width, int height);
    // None when there is no window: then nothing is drawn.
    static Window* Current();

    virtual ~Window();

    Vector2 GetSize() const { return size; }
    virtual void Resize(int width, int height) = 0;

    // Not while it is minimised, nor without a screen.
    virtual bool IsShown() const = 0;
    virtual void SetIcon(Texture& icon) = 0;

    // What has come in since the last call, in order. Without a screen only what Push has added.
    const std::vector<InputEvent>& TakeEvents();
    void Push(InputEvent event);

    // Whether anybody looks at the next frames. All but their pixels is done without it.
    void SetSeen(bool value);
    virtual void BeginFrame(Colour background = {0, 0, 0, 1}) = 0;
    virtual void EndFrame() = 0;
    // What has been drawn since BeginFrame. Before EndFrame, which may clear it.
    std::shared_ptr<Texture> TakePicture();
    // The same as a file. False when it can't be written.
    bool SavePng(const std::string& file);

    // Whoever types has keys for it. A keyboard on the screen would cover half of what he sees.
    virtual bool HasKeys() const { return false; }
    // Text events come only between these two. The place is where the caret is, so that nothing covers it.
    virtual void StartTyping(const Rect& place) = 0;
    virtual void StopTyping() = 0;

    virtual std::string GetClipboard() const = 0;
    virtual void SetClipboard(const std::string& text) = 0;

protected:
    Window();
    virtual void ReadEvents() = 0;
    // Four bytes a pixel, the bottom row first.
    virtual void ReadPixels(uint8_t* bytes) = 0;

    Vector2 size{};

private:
    std::vector<InputEvent> events, taken;
};

}
