/*
 * Holds what both kinds of window share: the pointer to the one that exists, the events waiting to
 * be taken, and the way from drawn pixels to a picture or a PNG file. It also holds the kind
 * without a screen, which draws into a framebuffer of its own in an EGL context that has no
 * surface. Events gather through Push until TakeEvents hands them over; pictures are read through
 * ReadPixels, which each kind does in its own way.
 */
#include "engine/draw/Window.h"

#include "engine/device/Screen.h"
#include "engine/draw/Frame.h"
#include "engine/draw/Gpu.h"
#include "engine/draw/Texture.h"

#include <epoxy/egl.h>
#include <epoxy/gl.h>

#include <cstdio>
#include <cstring>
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
    // The steps stand in the order EGL needs: the display is started, the API chosen, then the
    // context made for that API. If one fails, context is still EGL_NO_CONTEXT and the next call
    // tries again.
    if (context == EGL_NO_CONTEXT) {
        display = eglGetPlatformDisplayEXT(EGL_PLATFORM_SURFACELESS_MESA, EGL_DEFAULT_DISPLAY, nullptr);
        const EGLint wanted[] = {EGL_CONTEXT_MAJOR_VERSION, 3, EGL_NONE};
        if (!eglInitialize(display, nullptr, nullptr) || !eglBindAPI(EGL_OPENGL_ES_API) ||
            (context = eglCreateContext(display, EGL_NO_CONFIG_KHR, EGL_NO_CONTEXT, wanted)) == EGL_NO_CONTEXT)
            throw std::runtime_error("there is no OpenGL ES 3 for drawing without a screen");
    }
    // With no EGL surface there is no default framebuffer to draw on, which is why Surface makes
    // one.
    if (!eglMakeCurrent(display, EGL_NO_SURFACE, EGL_NO_SURFACE, context))
        throw std::runtime_error("drawing without a screen does not start");
}

class Surface final : public Window {
public:
    Surface(int width, int height)
    {
        // The GL calls below need a current context, so this comes first.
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
        // Attach takes the storage's measures from size, so it must be set first. The two buffers
        // keep their names and only get new storage.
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
    bool IsShown() const override { return false; }
    void SetIcon(Texture&) override {}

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
        // Drawing may have left another framebuffer bound, and glReadPixels reads from the bound
        // one.
        glBindFramebuffer(GL_FRAMEBUFFER, frame);
        glReadPixels(0, 0, static_cast<int>(size.x), static_cast<int>(size.y), GL_RGBA, GL_UNSIGNED_BYTE, bytes);
    }

    // The first buffer holds the colours, the second the depth.
    uint32_t frame = 0, buffers[2]{};
    std::string clipboard;
};

}

Window::Window()
{
    // A second window throws here before it changes anything. As it was never built, its
    // destructor doesn't run either, and the first one stays current.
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

std::unique_ptr<Window> Window::OpenWithoutScreen(int width, int height)
{
    return std::make_unique<Surface>(width, height);
}

const std::vector<InputEvent>& Window::TakeEvents()
{
    ReadEvents();
    // The lists trade places, so the memory of both is used again. The list returned stays as it
    // is until the next call, even if Push adds events while somebody walks through it; those come
    // with the next call.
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
    // GL gives the bottom row first and Texture keeps the top one first: with a height of 3, row 0
    // is copied from row 2.
    for (int y = 0; y < height; y++)
        std::memcpy(&picture->GetBytes()[row * y], &bytes[row * (height - 1 - y)], row);
    // A screen shows no transparency, so each fourth byte becomes 255, whatever drawing has left
    // there. Changed needn't be called, as a new texture starts out marked.
    for (size_t i = 3; i < bytes.size(); i += 4)
        picture->GetBytes()[i] = 255;
    return picture;
}

void Window::SetSeen(bool value)
{
    gpu::SetSeen(value);
}

bool Window::SavePng(const std::string& file)
{
    const std::vector<uint8_t> png = TakePicture()->ToPng();
    FILE* out = std::fopen(file.c_str(), "wb");
    if (!out) return false;
    const bool written = std::fwrite(png.data(), 1, png.size(), out) == png.size();
    // fclose stands first so that the file is closed after a short write too. It can fail itself,
    // when the last buffered bytes don't reach the file.
    return std::fclose(out) == 0 && written;
}

}
