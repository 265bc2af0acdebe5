/*
 * Opens a window on a real screen through SDL, with an OpenGL ES 3 context, and turns SDL's events
 * into the engine's. ReadEvents empties SDL's queue: what concerns the window itself, such as its
 * size or full screen, is dealt with here, and the rest goes to Input, which hands its results
 * back to this window. Drawing counts in pixels while SDL places the mouse and the typing area in
 * units of its own, so size and density are read together whenever the size changes.
 */
#include "engine/device/Screen.h"
#include "engine/draw/Frame.h"
#include "engine/draw/Gpu.h"
#include "engine/draw/Input.h"
#include "engine/draw/Texture.h"

#include <SDL.h>
#include <epoxy/gl.h>

#include <algorithm>
#include <stdexcept>
#include <string_view>

namespace engine {

namespace {

// The base class claims the place of the current window before this constructor's body runs, so a
// second window throws before SDL is touched.
class ScreenWindow final : public Window {
public:
    ScreenWindow(const std::string& title, int width, int height, bool exactly)
    {
        // Touches come as touches alone, and the mouse as one.
        SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
        SDL_SetHint(SDL_HINT_ORIENTATIONS, "LandscapeLeft LandscapeRight");
        // What the system's bar of open programs calls it.
        for (const char* name : {"SDL_VIDEO_X11_WMCLASS", "SDL_VIDEO_WAYLAND_WMCLASS"})
            SDL_setenv(name, title.c_str(), 0);
        Check(SDL_InitSubSystem(SDL_INIT_VIDEO) == 0);
        CheckScreen();
        // The attributes only count for windows made after them.
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
        SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 24);
        // HasRoom may shrink width and height, so the flags have to be worked out before the
        // window is made. With exactly set it isn't called, and both stay as they were asked for.
        const uint32_t flags = SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI |
                               (!exactly && !HasRoom(width, height) ? SDL_WINDOW_MAXIMIZED : 0);
        window = SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height, flags);
        // Without a window no context is tried, so that SDL's error still tells why the window
        // failed.
        context = window ? SDL_GL_CreateContext(window) : nullptr;
        Check(context);
        SDL_GL_SetSwapInterval(1);
        // SDL turns text input on by itself where there is no keyboard on the screen. Here it is
        // meant to be on only between StartTyping and StopTyping.
        SDL_StopTextInput();
        gpu::SetReady(true);
        ReadSize();
    }
    ~ScreenWindow() override
    {
        gpu::SetReady(false);
        Close();
    }

    void Resize(int width, int height) override
    {
        SDL_SetWindowSize(window, width, height);
        ReadSize();
    }

    void BeginFrame(Colour background) override
    {
        gpu::Frame::Begin();
        gpu::DrawOn(0, size);
        gpu::Clear(background);
    }
    void EndFrame() override
    {
        // Without a swap the picture that was shown last stays on the screen.
        if (gpu::Frame::End()) SDL_GL_SwapWindow(window);
    }

    bool HasKeys() const override { return !SDL_HasScreenKeyboardSupport(); }
    void StartTyping(const Rect& place) override
    {
        const float density = Density();
        // The place comes in pixels, but SDL wants its own units: at density 2 a caret at 300 is
        // told as 150.
        const SDL_Rect rect{static_cast<int>(place.x / density), static_cast<int>(place.y / density),
                            static_cast<int>(place.width / density), static_cast<int>(place.height / density)};
        SDL_SetTextInputRect(&rect);
        SDL_StartTextInput();
    }
    void StopTyping() override { SDL_StopTextInput(); }

    std::string GetClipboard() const override
    {
        char* text = SDL_GetClipboardText();
        // The text belongs to the caller and goes back through SDL_free once it is copied. Null
        // becomes an empty string.
        std::string result = text ? text : "";
        SDL_free(text);
        return result;
    }
    void SetClipboard(const std::string& text) override { SDL_SetClipboardText(text.c_str()); }

    bool IsShown() const override { return !(SDL_GetWindowFlags(window) & (SDL_WINDOW_MINIMIZED | SDL_WINDOW_HIDDEN)); }
    void SetIcon(Texture& icon) override
    {
        // The surface only borrows the texture's bytes. SDL_SetWindowIcon makes a copy, so the
        // surface can go at once.
        SDL_Surface* picture = SDL_CreateRGBSurfaceWithFormatFrom(
            icon.GetBytes().data(), icon.GetWidth(), icon.GetHeight(), 32, 4 * icon.GetWidth(), SDL_PIXELFORMAT_RGBA32);
        if (picture) SDL_SetWindowIcon(window, picture);
        SDL_FreeSurface(picture);
    }

private:
    // Makes it smaller than the screen when it would not fit into what the system's own bars leave, with a frame around
    // it. False then: it is to fill the screen.
    static bool HasRoom(int& width, int& height)
    {
        constexpr int Frame = 48;
        SDL_Rect room;
        // When the bounds can't be read, the wish stands. For 1280 x 720 in a room of 1280 x 700,
        // 720 + 48 is too high, so the window becomes 1152 x 630 and is opened maximised.
        if (SDL_GetDisplayUsableBounds(0, &room) != 0 || (width <= room.w && height + Frame <= room.h)) return true;
        width = std::min(width, room.w * 9 / 10);
        height = std::min(height, room.h * 9 / 10);
        return false;
    }
    // Some of the system's ways to draw need none, and nobody would see the window.
    void CheckScreen()
    {
        // SDL knows its driver only after the video part has started; before that it returns null,
        // from which no string_view may be made.
        const std::string_view driver = SDL_GetCurrentVideoDriver();
        const bool hasScreen = driver != "offscreen" && driver != "dummy";
        if (!hasScreen) SDL_SetError("there is no screen");
        Check(hasScreen);
    }
    void Check(bool done)
    {
        if (done) return;
        // The reason is copied first, as the calls in Close may replace SDL's error. Close is
        // needed here because a constructor that throws never reaches its own destructor.
        const std::string reason = SDL_GetError();
        Close();
        throw std::runtime_error("the window does not open: " + reason);
    }
    // Also clears up after a start that broke off halfway: what was not made yet is still null.
    // The context goes before the window it belongs to.
    void Close()
    {
        if (context) SDL_GL_DeleteContext(context);
        if (window) SDL_DestroyWindow(window);
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
    }
    void ReadSize()
    {
        int width = 0, height = 0;
        SDL_GL_GetDrawableSize(window, &width, &height);
        // Must be set before Density is asked, which divides it by the window's width: 1600 pixels
        // across 800 units give 2.
        size = {width, height};
        input.density = Density();
        Screen::SetSize(size);
        Push({InputEvent::Kind::Resize});
    }
    // Pixels for one of the units in which the mouse is told.
    float Density() const
    {
        int width = 0, height = 0;
        SDL_GetWindowSize(window, &width, &height);
        // A width of 0 counts as 1, so that nothing is divided by zero.
        return size.x / static_cast<float>(std::max(1, width));
    }

    void ReadEvents() override
    {
        for (SDL_Event event; SDL_PollEvent(&event);)
            Read(event);
    }
    void Read(const SDL_Event& event)
    {
        switch (event.type) {
        case SDL_KEYDOWN:
            // Input never sees these keys go down, though it is still told when they are let go.
            return IsForFullScreen(event.key.keysym) ? ToggleFullScreen(event.key.repeat) : input.Read(event);
        case SDL_WINDOWEVENT:
            return Changed(event.window.event);
        case SDL_APP_WILLENTERBACKGROUND:
            // Touches are cut short first, so that whatever Cancel pushes stands before Pause.
            input.Cancel();
            return Push({InputEvent::Kind::Pause});
        case SDL_APP_DIDENTERFOREGROUND:
            gpu::Frame::Differs();
            return Push({InputEvent::Kind::Resume});
        case SDL_QUIT:
            return Push({InputEvent::Kind::Quit});
        default:
            return input.Read(event);
        }
    }
    void Changed(uint8_t how)
    {
        // What was on the screen may be lost.
        gpu::Frame::Differs();
        // SDL tells of this for changes by the player and by the program alike, so
        // ToggleFullScreen needn't read the size itself.
        if (how == SDL_WINDOWEVENT_SIZE_CHANGED) ReadSize();
        if (how == SDL_WINDOWEVENT_MINIMIZED) input.Cancel();
    }
    static bool IsForFullScreen(const SDL_Keysym& pressed)
    {
        return pressed.sym == SDLK_F11 || (pressed.sym == SDLK_RETURN && (pressed.mod & KMOD_ALT));
    }
    void ToggleFullScreen(bool isHeld)
    {
        // The flag for desktop full screen contains this bit, so the test finds it too.
        const bool isFull = SDL_GetWindowFlags(window) & SDL_WINDOW_FULLSCREEN;
        // A held key repeats its event; without the test the window would flip to and fro.
        if (!isHeld) SDL_SetWindowFullscreen(window, isFull ? 0 : SDL_WINDOW_FULLSCREEN_DESKTOP);
    }
    void ReadPixels(uint8_t* bytes) override
    {
        glReadPixels(0, 0, static_cast<int>(size.x), static_cast<int>(size.y), GL_RGBA, GL_UNSIGNED_BYTE, bytes);
    }

    SDL_Window* window = nullptr;
    SDL_GLContext context = nullptr;
    // Input only keeps the reference, so it may be given the window while that is still being
    // built.
    Input input{*this};
};

}

std::unique_ptr<Window> Window::Open(const std::string& title, int width, int height, bool exactly)
{
    return std::make_unique<ScreenWindow>(title, width, height, exactly);
}

}
