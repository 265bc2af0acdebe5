#include "engine/draw/Window.h"

#include "engine/device/Screen.h"
#include "engine/draw/Frame.h"
#include "engine/draw/Gpu.h"
#include "engine/draw/Texture.h"

#include <SDL.h>
#include <epoxy/egl.h>
#include <epoxy/gl.h>

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <cstring>
#include <span>
#include <stdexcept>
#include <utility>

namespace engine {

namespace {

Window* current = nullptr;

// A context lives as long as the process: what was drawn with it may be used by the next surface.
void MakeContextWithoutScreen()
{
    static EGLContext context = EGL_NO_CONTEXT;
    static EGLDisplay display = EGL_NO_DISPLAY;
    if (context == EGL_NO_CONTEXT) {
        display = eglGetPlatformDisplayEXT(EGL_PLATFORM_SURFACELESS_MESA, EGL_DEFAULT_DISPLAY, nullptr);
        const EGLint wanted[] = {EGL_CONTEXT_MAJOR_VERSION, 3, EGL_NONE};
        if (!eglInitialize(display, nullptr, nullptr) || !eglBindAPI(EGL_OPENGL_ES_API) ||
            (context = eglCreateContext(display, EGL_NO_CONFIG_KHR, EGL_NO_CONTEXT, wanted)) == EGL_NO_CONTEXT)
            throw std::runtime_error("there is no OpenGL ES 3 for drawing without a screen");
    }
    if (!eglMakeCurrent(display, EGL_NO_SURFACE, EGL_NO_SURFACE, context))
        throw std::runtime_error("drawing without a screen does not start");
}

class Surface final : public Window {
public:
    Surface(int width, int height)
    {
        MakeContextWithoutScreen();
        gpu::SetReady(true);
        glGenFramebuffers(1, &frame);
        glGenRenderbuffers(2, buffers);
        Resize(width, height);
    }
    ~Surface() override
    {
        glDeleteFramebuffers(1, &frame);
        glDeleteRenderbuffers(2, buffers);
    }

    void Resize(int width, int height) override
    {
        size = {width, height};
        gpu::Frame::Differs();
        glBindFramebuffer(GL_FRAMEBUFFER, frame);
        Attach(GL_COLOR_ATTACHMENT0, buffers[0], GL_RGBA8);
        Attach(GL_DEPTH_ATTACHMENT, buffers[1], GL_DEPTH_COMPONENT24);
        Screen::SetSize(size);
        Push({InputEvent::Kind::Resize});
    }

    void BeginFrame(Colour background) override
    {
        gpu::Frame::Begin();
        gpu::DrawOn(frame, size);
        gpu::Clear(background);
    }
    // The next one waits until this one is drawn, as on a screen.
    void EndFrame() override
    {
        if (gpu::Frame::End()) glFinish();
    }

    void StartTyping(const Rect&) override {}
    void StopTyping() override {}
    std::string GetClipboard() const override { return clipboard; }
    void SetClipboard(const std::string& text) override { clipboard = text; }

private:
    void Attach(GLenum place, uint32_t buffer, GLenum format) const
    {
        glBindRenderbuffer(GL_RENDERBUFFER, buffer);
        glRenderbufferStorage(GL_RENDERBUFFER, format, static_cast<int>(size.x), static_cast<int>(size.y));
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, place, GL_RENDERBUFFER, buffer);
    }
    void ReadEvents() override {}
    void ReadPixels(uint8_t* bytes) override
    {
        glBindFramebuffer(GL_FRAMEBUFFER, frame);
        glReadPixels(0, 0, static_cast<int>(size.x), static_cast<int>(size.y), GL_RGBA, GL_UNSIGNED_BYTE, bytes);
    }

    uint32_t frame = 0, buffers[2]{};
    std::string clipboard;
};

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
    {SDLK_a, Key::SelectAll},
    {SDLK_c, Key::Copy},
    {SDLK_x, Key::Cut},
    {SDLK_v, Key::Paste},
};

Key FindKey(std::span<const KeyName> names, SDL_Keycode code)
{
    for (const KeyName& each : names)
        if (each.code == code) return each.key;
    return Key::None;
}

class ScreenWindow final : public Window {
public:
    ScreenWindow(const std::string& title, int width, int height, bool fullScreen)
    {
        // Touches come as touches alone, and the mouse as one.
        SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
        SDL_SetHint(SDL_HINT_ORIENTATIONS, "LandscapeLeft LandscapeRight");
        Check(SDL_InitSubSystem(SDL_INIT_VIDEO) == 0);
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
        SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 24);
        const uint32_t flags = SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI |
                               (fullScreen ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0);
        window = SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height, flags);
        context = window ? SDL_GL_CreateContext(window) : nullptr;
        Check(context);
        SDL_GL_SetSwapInterval(1);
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
        if (gpu::Frame::End()) SDL_GL_SwapWindow(window);
    }

    void StartTyping(const Rect& place) override
    {
        const float density = Density();
        const SDL_Rect rect{static_cast<int>(place.x / density), static_cast<int>(place.y / density),
                            static_cast<int>(place.width / density), static_cast<int>(place.height / density)};
        SDL_SetTextInputRect(&rect);
        SDL_StartTextInput();
    }
    void StopTyping() override { SDL_StopTextInput(); }

    std::string GetClipboard() const override
    {
        char* text = SDL_GetClipboardText();
        std::string result = text ? text : "";
        SDL_free(text);
        return result;
    }
    void SetClipboard(const std::string& text) override { SDL_SetClipboardText(text.c_str()); }

private:
    void Check(bool done)
    {
        if (done) return;
        const std::string reason = SDL_GetError();
        Close();
        throw std::runtime_error("the window does not open: " + reason);
    }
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
        size = {width, height};
        Screen::SetSize(size);
        Push({InputEvent::Kind::Resize});
    }
    // Pixels for one of the units in which the mouse is told.
    float Density() const
    {
        int width = 0, height = 0;
        SDL_GetWindowSize(window, &width, &height);
        return size.x / static_cast<float>(std::max(1, width));
    }

    void ReadEvents() override
    {
        for (SDL_Event event; SDL_PollEvent(&event);) {
            happened = Clock::RealMoment() - (SDL_GetTicks() - event.common.timestamp) / 1000.0;
            Read(event);
        }
    }
    void Read(const SDL_Event& event)
    {
        switch (event.type) {
        case SDL_MOUSEBUTTONDOWN:
            return Mouse(InputEvent::Kind::TouchBegin, event.button.x, event.button.y, event.button.button);
        case SDL_MOUSEBUTTONUP:
            return Mouse(InputEvent::Kind::TouchEnd, event.button.x, event.button.y, event.button.button);
        case SDL_MOUSEMOTION:
            if (event.motion.state & SDL_BUTTON_LMASK)
                Mouse(InputEvent::Kind::TouchMove, event.motion.x, event.motion.y, SDL_BUTTON_LEFT);
            return;
        case SDL_MOUSEWHEEL:
            return Wheel(event.wheel);
        case SDL_FINGERDOWN:
            return Finger(InputEvent::Kind::TouchBegin, event.tfinger);
        case SDL_FINGERMOTION:
            return Finger(InputEvent::Kind::TouchMove, event.tfinger);
        case SDL_FINGERUP:
            return Finger(InputEvent::Kind::TouchEnd, event.tfinger);
        case SDL_KEYDOWN:
            return Press(InputEvent::Kind::KeyDown, event.key.keysym);
        case SDL_TEXTINPUT:
            return Type(InputEvent::Kind::Text, event.text.text);
        case SDL_TEXTEDITING:
            return Type(InputEvent::Kind::Composing, event.edit.text);
        case SDL_WINDOWEVENT:
            if (event.window.event == SDL_WINDOWEVENT_SIZE_CHANGED) ReadSize();
            // What was on the screen may be lost.
            return gpu::Frame::Differs();
        case SDL_APP_WILLENTERBACKGROUND:
            return Pause();
        case SDL_APP_DIDENTERFOREGROUND:
            gpu::Frame::Differs();
            return Push({InputEvent::Kind::Resume});
        case SDL_QUIT:
            return Push({InputEvent::Kind::Quit});
        default:
            return;
        }
    }
    void Mouse(InputEvent::Kind kind, int x, int y, uint8_t button)
    {
        if (button == SDL_BUTTON_LEFT) Touch(kind, MouseFinger, Vector2(x, y) * Density());
    }
    void Touch(InputEvent::Kind kind, int finger, Vector2 place)
    {
        Push({.kind = kind, .finger = finger, .place = place, .time = happened});
    }
    void Wheel(const SDL_MouseWheelEvent& wheel)
    {
        InputEvent event{InputEvent::Kind::Pinch, MouseFinger, Vector2(wheel.mouseX, wheel.mouseY) * Density()};
        event.amount = std::pow(1.1f, wheel.preciseY);
        Push(event);
    }
    // The system numbers fingers as it likes: the lowest free number is ours.
    void Finger(InputEvent::Kind kind, const SDL_TouchFingerEvent& touch)
    {
        auto place = std::find(fingers.begin(), fingers.end(), touch.fingerId);
        if (place == fingers.end()) {
            if (kind != InputEvent::Kind::TouchBegin) return;
            place = std::find(fingers.begin(), fingers.end(), NoFinger);
            if (place == fingers.end()) place = fingers.insert(place, NoFinger);
            *place = touch.fingerId;
        }
        Touch(kind, MouseFinger + 1 + static_cast<int>(place - fingers.begin()), Vector2(touch.x, touch.y) * size);
        if (kind == InputEvent::Kind::TouchEnd) *place = NoFinger;
    }
    void Pause()
    {
        for (size_t i = 0; i < fingers.size(); i++)
            if (fingers[i] != NoFinger) Push({InputEvent::Kind::TouchCancel, MouseFinger + 1 + static_cast<int>(i)});
        fingers.clear();
        Push({InputEvent::Kind::Pause});
    }
    void Press(InputEvent::Kind kind, const SDL_Keysym& pressed)
    {
        InputEvent event{kind};
        event.key =
            pressed.mod & (KMOD_CTRL | KMOD_GUI) ? FindKey(KeysWithControl, pressed.sym) : FindKey(Keys, pressed.sym);
        event.shift = pressed.mod & KMOD_SHIFT;
        if (event.key != Key::None) Push(event);
    }
    void Type(InputEvent::Kind kind, const char* text)
    {
        InputEvent event{kind};
        event.text = text;
        Push(event);
    }
    void ReadPixels(uint8_t* bytes) override
    {
        glReadPixels(0, 0, static_cast<int>(size.x), static_cast<int>(size.y), GL_RGBA, GL_UNSIGNED_BYTE, bytes);
    }

    static constexpr int MouseFinger = 0;
    static constexpr SDL_FingerID NoFinger = -1;
    SDL_Window* window = nullptr;
    SDL_GLContext context = nullptr;
    std::vector<SDL_FingerID> fingers;
    // The event that is being read.
    double happened = 0;
};

}

Window::Window()
{
    if (current) throw std::logic_error("there is a window already");
    current = this;
}

Window::~Window()
{
    current = nullptr;
}

Window* Window::Current()
{
    return current;
}

std::unique_ptr<Window> Window::Open(const std::string& title, int width, int height, bool fullScreen)
{
    return std::make_unique<ScreenWindow>(title, width, height, fullScreen);
}

std::unique_ptr<Window> Window::OpenWithoutScreen(int width, int height)
{
    return std::make_unique<Surface>(width, height);
}

const std::vector<InputEvent>& Window::TakeEvents()
{
    ReadEvents();
    taken.swap(events);
    events.clear();
    return taken;
}

void Window::Push(InputEvent event)
{
    events.push_back(std::move(event));
}

std::shared_ptr<Texture> Window::TakePicture()
{
    const int width = static_cast<int>(size.x), height = static_cast<int>(size.y);
    auto picture = std::make_shared<Texture>(width, height);
    const size_t row = size_t{4} * width;
    std::vector<uint8_t> bytes(row * height);
    gpu::Frame::Differs();
    ReadPixels(bytes.data());
    for (int y = 0; y < height; y++)
        std::memcpy(&picture->GetBytes()[row * y], &bytes[row * (height - 1 - y)], row);
    for (size_t i = 3; i < bytes.size(); i += 4)
        picture->GetBytes()[i] = 255;
    return picture;
}

void Window::SetSeen(bool value)
{
    if (std::exchange(isSeen, value) == value) return;
    // The last picture that was drawn isn't that of the last frame.
    gpu::Frame::Differs();
    value ? glDisable(GL_RASTERIZER_DISCARD) : glEnable(GL_RASTERIZER_DISCARD);
}

bool Window::SavePng(const std::string& file)
{
    const std::vector<uint8_t> png = TakePicture()->ToPng();
    FILE* out = std::fopen(file.c_str(), "wb");
    if (!out) return false;
    const bool written = std::fwrite(png.data(), 1, png.size(), out) == png.size();
    return std::fclose(out) == 0 && written;
}

}
