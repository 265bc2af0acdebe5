/*
 * Drawing is wrapped in small calls that carry their values and go through Frame::Tell, which may
 * run them later or drop them. Making and deleting objects and changing textures speaks to OpenGL
 * directly, after Frame::Differs has run whatever was kept, so that the order on the card stays
 * the order in the code. The current surface and its size are tracked here at once; Layer and
 * DepthPicture save them in Begin and go back to them in End. Destructors do nothing once the
 * ready flag is off.
 */
#include "engine/draw/Gpu.h"

#include "engine/draw/Frame.h"

#include <epoxy/gl.h>

#include <glm/gtc/type_ptr.hpp>

#include <stdexcept>
#include <utility>

namespace engine::gpu {

namespace {

bool ready = false;
// Read when a call runs, not when it is told, so SetSeen has the kept calls run before it changes
// this.
bool seen = true;
int drawCalls = 0;

// What is being drawn on.
uint32_t surface = 0;
Vector2 surfaceSize{};

uint32_t Compile(GLenum kind, const std::string& source)
{
    const std::string whole = "#version 300 es\nprecision highp float;\nprecision highp int;\n" + source;
    const char* text = whole.c_str();
    const uint32_t shader = glCreateShader(kind);
    glShaderSource(shader, 1, &text, nullptr);
    glCompileShader(shader);
    int compiled = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &compiled);
    if (compiled) return shader;
    char message[1024] = "";
    glGetShaderInfoLog(shader, sizeof message, nullptr, message);
    glDeleteShader(shader);
    throw std::runtime_error(std::string("a shader does not compile: ") + message);
}

// Byte and ByteAsFraction share the default; the normalising flag in Bind tells them apart and
// makes 255 arrive as 1.0 instead of 255.0.
GLenum TypeOf(Attribute::Type type)
{
    switch (type) {
    case Attribute::Type::Float:
        return GL_FLOAT;
    case Attribute::Type::Short:
        return GL_UNSIGNED_SHORT;
    default:
        return GL_UNSIGNED_BYTE;
    }
}

// Describes attributes in the array buffer and vertex array that are bound at this moment,
// numbered upwards from number. With copies at 0 a value moves on with each corner, with 1 at each
// drawn copy.
void Bind(std::span<const Attribute> attributes, size_t size, uint32_t number, size_t offset, uint32_t copies)
{
    for (const Attribute& each : attributes) {
        glEnableVertexAttribArray(number);
        glVertexAttribPointer(number, each.count, TypeOf(each.type), each.type == Attribute::Type::ByteAsFraction,
                              static_cast<GLsizei>(size), reinterpret_cast<void*>(offset + each.offset));
        glVertexAttribDivisor(number++, copies);
    }
}

uint32_t GetCopyBuffer()
{
    static uint32_t buffer = 0;
    if (!buffer) glGenBuffers(1, &buffer);
    return buffer;
}

GLenum FormatOf(int bytesPerPixel)
{
    return bytesPerPixel == 1 ? GL_RED : GL_RGBA;
}

// Works on the texture bound to the active unit. Its pixels must be in place before, because the
// smaller copies are generated from them here.
void SetLook(const TextureLook& look)
{
    const int smooth = look.smooth ? GL_LINEAR : GL_NEAREST;
    const int edge = look.repeat ? GL_REPEAT : GL_CLAMP_TO_EDGE;
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, smooth);
    const int smaller = look.quick ? GL_LINEAR_MIPMAP_NEAREST : GL_LINEAR_MIPMAP_LINEAR;
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, look.smaller ? smaller : smooth);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, edge);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, edge);
    if (look.smaller) glGenerateMipmap(GL_TEXTURE_2D);
}

}

bool IsReady()
{
    return ready;
}
void SetReady(bool value)
{
    ready = value;
}

Card GetCard()
{
    if (!ready) return {};
    const auto text = [](GLenum what) { return std::string(reinterpret_cast<const char*>(glGetString(what))); };
    return {text(GL_RENDERER), text(GL_VENDOR), text(GL_VERSION)};
}

Program::Program(const std::string& vertex, const std::string& fragment, std::initializer_list<const char*> textures)
{
    Frame::Differs();
    handle = glCreateProgram();
    const uint32_t parts[] = {Compile(GL_VERTEX_SHADER, vertex), Compile(GL_FRAGMENT_SHADER, fragment)};
    for (uint32_t part : parts) {
        glAttachShader(handle, part);
        // An attached shader is only marked for deletion here and goes away together with the
        // program.
        glDeleteShader(part);
    }
    glLinkProgram(handle);
    int linked = 0;
    glGetProgramiv(handle, GL_LINK_STATUS, &linked);
    if (!linked) {
        char message[1024] = "";
        glGetProgramInfoLog(handle, sizeof message, nullptr, message);
        throw std::runtime_error(std::string("a shader does not link: ") + message);
    }
    // glUniform1i acts on the program in use, so this must come before the units are set: the
    // first name gets unit 0, the second unit 1.
    glUseProgram(handle);
    int unit = 0;
    for (const char* texture : textures)
        glUniform1i(Find(texture), unit++);
}

Program::~Program()
{
    // With no card to speak to there is nothing to delete. Otherwise kept calls that still name
    // this handle must run first.
    if (!ready) return;
    Frame::Differs();
    glDeleteProgram(handle);
}

void Program::Use() const
{
    // The handle is copied instead of this: the call may run after the method has returned, and
    // its hashed bytes must tell one program from another.
    Frame::Tell([handle = handle] { glUseProgram(handle); });
}
int Program::Find(const char* name) const
{
    return glGetUniformLocation(handle, name);
}
void Program::Set(int place, float value)
{
    Frame::Tell([place, value] { glUniform1f(place, value); });
}
void Program::Set(int place, Vector2 value)
{
    Frame::Tell([place, value] { glUniform2fv(place, 1, glm::value_ptr(value)); });
}
void Program::Set(int place, Vector3 value)
{
    Frame::Tell([place, value] { glUniform3fv(place, 1, glm::value_ptr(value)); });
}
void Program::Set(int place, Vector4 value)
{
    Frame::Tell([place, value] { glUniform4fv(place, 1, glm::value_ptr(value)); });
}
void Program::Set(int place, const Matrix& value)
{
    Frame::Tell([place, value] { glUniformMatrix4fv(place, 1, false, glm::value_ptr(value)); });
}

Mesh::Mesh(size_t cornerSize, std::initializer_list<Attribute> corner, size_t copySize,
           std::initializer_list<Attribute> copy)
    : copySize(copySize), firstCopyAttribute(static_cast<uint32_t>(corner.size())), copy(copy)
{
    Frame::Differs();
    glGenVertexArrays(1, &array);
    // The vertex array comes first because it records the element buffer bound after it and, for
    // each attribute, the array buffer that is bound when Bind runs. The attributes of the copies
    // wait for DrawCopies.
    glBindVertexArray(array);
    glGenBuffers(1, &triangles);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, triangles);
    glGenBuffers(1, &corners);
    glBindBuffer(GL_ARRAY_BUFFER, corners);
    Bind({corner.begin(), corner.size()}, cornerSize, 0, 0, 0);
}

Mesh::~Mesh()
{
    if (!ready) return;
    Frame::Differs();
    const uint32_t buffers[] = {corners, triangles};
    glDeleteBuffers(2, buffers);
    glDeleteVertexArrays(1, &array);
}

void Mesh::SetCorners(std::span<const std::byte> bytes, bool changesOften)
{
    const GLenum use = changesOften ? GL_STREAM_DRAW : GL_STATIC_DRAW;
    Frame::Tell(
        [corners = corners, use](std::span<const std::byte> bytes) {
            glBindBuffer(GL_ARRAY_BUFFER, corners);
            glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(bytes.size()), bytes.data(), use);
        },
        bytes);
}

void Mesh::SetTriangles(std::span<const uint32_t> indices, bool changesOften)
{
    const GLenum use = changesOften ? GL_STREAM_DRAW : GL_STATIC_DRAW;
    Frame::Tell(
        [array = array, use](std::span<const std::byte> bytes) {
            // The element buffer is reached through the vertex array that holds its binding;
            // without this line the indices would land in whichever mesh was bound last.
            glBindVertexArray(array);
            glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(bytes.size()), bytes.data(), use);
        },
        std::as_bytes(indices));
}

// Only the address of the mesh is carried, so a kept draw needs the mesh alive; the destructor
// therefore has kept calls run before it deletes anything. first counts indices, not triangles or
// bytes: 6 becomes a byte offset of 24.
void Mesh::Draw(size_t first, size_t count) const
{
    Frame::Tell([first, count, mesh = this] {
        drawCalls++;
        if (!seen) return;
        glBindVertexArray(mesh->array);
        glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(count), GL_UNSIGNED_INT,
                       reinterpret_cast<void*>(first * sizeof(uint32_t)));
    });
}

// OpenGL ES 3.0 can't start an instanced draw at a later copy, so the attributes of the copies are
// pointed anew for each draw: firstCopy 3 with a copySize of 16 starts at byte 48. SetCopies must
// come before, with at least firstCopy + copies entries.
void Mesh::DrawCopies(size_t count, size_t firstCopy, size_t copies) const
{
    Frame::Tell([count, firstCopy, copies, mesh = this] {
        drawCalls++;
        if (!seen) return;
        glBindVertexArray(mesh->array);
        glBindBuffer(GL_ARRAY_BUFFER, GetCopyBuffer());
        Bind(mesh->copy, mesh->copySize, mesh->firstCopyAttribute, firstCopy * mesh->copySize, 1);
        glDrawElementsInstanced(GL_TRIANGLES, static_cast<GLsizei>(count), GL_UNSIGNED_INT, nullptr,
                                static_cast<GLsizei>(copies));
    });
}

void SetCopies(std::span<const std::byte> bytes)
{
    Frame::Tell(
        [](std::span<const std::byte> bytes) {
            glBindBuffer(GL_ARRAY_BUFFER, GetCopyBuffer());
            glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(bytes.size()), bytes.data(), GL_STREAM_DRAW);
        },
        bytes);
}

void DrawOn(uint32_t frame, Vector2 size)
{
    // Set now and not inside the call, so that a Begin that follows saves the right surface
    // although the binding itself may still be waiting.
    surface = frame;
    surfaceSize = size;
    Frame::Tell([frame, width = static_cast<int>(size.x), height = static_cast<int>(size.y)] {
        glBindFramebuffer(GL_FRAMEBUFFER, frame);
        glViewport(0, 0, width, height);
    });
}

void SetSeen(bool value)
{
    if (seen == value) return;
    // The last picture that was drawn isn't that of the last frame.
    Frame::Differs();
    seen = value;
    value ? glDisable(GL_RASTERIZER_DISCARD) : glEnable(GL_RASTERIZER_DISCARD); // for all that clears
}

void Clear(Colour background)
{
    // glClear obeys the depth mask, so after a State without depthWrite the old depths would stay.
    // The mask is left on afterwards. Alpha is written as 1, whatever the colour's own is.
    Frame::Tell([r = background.r, g = background.g, b = background.b] {
        glDepthMask(true);
        glClearColor(r, g, b, 1);
        glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
    });
}

void ClearDepth()
{
    Frame::Tell([] {
        glDepthMask(true);
        glClear(GL_DEPTH_BUFFER_BIT);
    });
}

// buffers holds colour, depth and, only with several samples, the plain colour that they are mixed
// into. Attach binds frame buffers directly, past Frame, so the current surface is bound again at
// the end.
Layer::Layer(Vector2 size, int samples) : size(size), samples(samples)
{
    Frame::Differs();
    glGenFramebuffers(2, frames);
    glGenRenderbuffers(3, buffers);
    Attach(0, 0, GL_RGBA8, samples);
    Attach(0, 1, GL_DEPTH_COMPONENT24, samples);
    if (samples > 0) Attach(1, 2, GL_RGBA8, 0);
    glBindFramebuffer(GL_FRAMEBUFFER, surface);
}

void Layer::Attach(int frame, int buffer, uint32_t format, int samples)
{
    glBindFramebuffer(GL_FRAMEBUFFER, frames[frame]);
    glBindRenderbuffer(GL_RENDERBUFFER, buffers[buffer]);
    glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, format, static_cast<int>(size.x),
                                     static_cast<int>(size.y));
    const GLenum place = format == GL_RGBA8 ? GL_COLOR_ATTACHMENT0 : GL_DEPTH_ATTACHMENT;
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, place, GL_RENDERBUFFER, buffers[buffer]);
}

Layer::~Layer()
{
    if (!ready) return;
    Frame::Differs();
    glDeleteFramebuffers(2, frames);
    glDeleteRenderbuffers(3, buffers);
}

void Layer::Begin()
{
    // There is room for one surface, so a Layer can't be begun again before its End; different
    // layers may be nested.
    below = surface;
    belowSize = surfaceSize;
    DrawOn(frames[0], size);
    Clear({0, 0, 0, 1});
}

void Layer::End()
{
    // Samples are mixed in the same size and format, which the surface may not have.
    if (samples > 0) Lay(frames[0], frames[1], size);
    // The comparison serves as the index: with 4 samples the mixed frames[1] is laid, with 0
    // frames[0] itself.
    Lay(frames[samples > 0], below, belowSize);
    DrawOn(below, belowSize);
}

void Layer::Lay(uint32_t from, uint32_t to, Vector2 toSize) const
{
    const glm::ivec2 fromPixels(size), toPixels(toSize);
    Frame::Tell([from, to, fromPixels, toPixels] {
        if (!seen) return;
        glBindFramebuffer(GL_READ_FRAMEBUFFER, from);
        glBindFramebuffer(GL_DRAW_FRAMEBUFFER, to);
        glBlitFramebuffer(0, 0, fromPixels.x, fromPixels.y, 0, 0, toPixels.x, toPixels.y, GL_COLOR_BUFFER_BIT,
                          fromPixels == toPixels ? GL_NEAREST : GL_LINEAR);
        constexpr GLenum done[] = {GL_COLOR_ATTACHMENT0, GL_DEPTH_ATTACHMENT};
        // The contents of the source are given up after the copy, so it has to be drawn anew
        // before it is laid again.
        glInvalidateFramebuffer(GL_READ_FRAMEBUFFER, 2, done);
    });
}

DepthPicture::DepthPicture(int size) : size(size)
{
    Frame::Differs();
    glGenTextures(1, &texture);
    glBindTexture(GL_TEXTURE_2D, texture);
    glTexStorage2D(GL_TEXTURE_2D, 1, GL_DEPTH_COMPONENT16, size, size);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    // With this mode a lookup gives the result of a comparison instead of the depth: it passes
    // where the reference is less than or equal to what is stored.
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_FUNC, GL_LEQUAL);
    glGenFramebuffers(1, &frame);
    glBindFramebuffer(GL_FRAMEBUFFER, frame);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, texture, 0);
    glBindFramebuffer(GL_FRAMEBUFFER, surface);
}

DepthPicture::~DepthPicture()
{
    if (!ready) return;
    Frame::Differs();
    glDeleteFramebuffers(1, &frame);
    glDeleteTextures(1, &texture);
}

void DepthPicture::Begin()
{
    below = surface;
    belowSize = surfaceSize;
    DrawOn(frame, Vector2(size));
    Frame::Tell([] {
        glDepthMask(true);
        glClear(GL_DEPTH_BUFFER_BIT);
    });
}

void DepthPicture::End()
{
    DrawOn(below, belowSize);
}

void DepthPicture::Use(int unit) const
{
    UseTexture(unit, texture);
}

void Set(const State& state)
{
    Frame::Tell([state] {
        auto turn = [](GLenum what, bool on) { on ? glEnable(what) : glDisable(what); };
        turn(GL_BLEND, state.blend != State::Blend::None);
        // Colours come with their alpha worked in, hence GL_ONE for the source. With Over, 0.5 at
        // alpha 0.5 on 0.4 gives 0.5 + 0.4 * 0.5 = 0.7; Add gives 0.9.
        glBlendFunc(GL_ONE, state.blend == State::Blend::Add ? GL_ONE : GL_ONE_MINUS_SRC_ALPHA);
        turn(GL_DEPTH_TEST, state.depthTest);
        glDepthFunc(GL_LEQUAL);
        glDepthMask(state.depthWrite);
        turn(GL_CULL_FACE, state.cull != State::Cull::None);
        glCullFace(state.cull == State::Cull::Front ? GL_FRONT : GL_BACK);
        // Seen from the front, corners go round clockwise.
        glFrontFace(GL_CW);
    });
}

// What is drawn has its pictures on the first places. This one is for changing them, also in the middle of a drawing.
void BindForChange(uint32_t texture)
{
    // Kept draws must run before the change, so that they still see the old pixels. This unit
    // stays active afterwards; UseTexture picks its own each time.
    constexpr GLenum Workbench = GL_TEXTURE7;
    Frame::Differs();
    glActiveTexture(Workbench);
    glBindTexture(GL_TEXTURE_2D, texture);
}

uint32_t MakeTexture(int width, int height, int bytesPerPixel, const uint8_t* bytes, const TextureLook& look)
{
    uint32_t handle = 0;
    glGenTextures(1, &handle);
    BindForChange(handle);
    // Rows lie without gaps: one-byte pixels at a width of 5 take 5 bytes, where the default
    // alignment of 4 would step by 8.
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glTexImage2D(GL_TEXTURE_2D, 0, bytesPerPixel == 1 ? GL_R8 : GL_RGBA8, width, height, 0, FormatOf(bytesPerPixel),
                 GL_UNSIGNED_BYTE, bytes);
    SetLook(look);
    return handle;
}

void ChangeTexture(uint32_t handle, int width, int firstRow, int rows, int bytesPerPixel, const uint8_t* bytes,
                   const TextureLook& look)
{
    BindForChange(handle);
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    // bytes points at the whole picture, not at the first changed row: row 2 at a width of 10 and
    // four bytes a pixel starts at byte 80. size_t{1} keeps the product out of int.
    glTexSubImage2D(GL_TEXTURE_2D, 0, 0, firstRow, width, rows, FormatOf(bytesPerPixel), GL_UNSIGNED_BYTE,
                    bytes + size_t{1} * firstRow * width * bytesPerPixel);
    SetLook(look);
}

void DeleteTexture(uint32_t handle)
{
    if (!ready || !handle) return;
    Frame::Differs();
    glDeleteTextures(1, &handle);
}

void UseTexture(int unit, uint32_t handle)
{
    Frame::Tell([unit, handle] {
        glActiveTexture(GL_TEXTURE0 + unit);
        glBindTexture(GL_TEXTURE_2D, handle);
    });
}

Vector2 SurfaceSize()
{
    return surfaceSize;
}

// Calls count when they run, so those that a matching frame drops are not in it, while those of
// unseen frames are.
int TakeDrawCalls()
{
    return std::exchange(drawCalls, 0);
}

}
