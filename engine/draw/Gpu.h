#pragma once

#include "engine/maths/Colour.h"
#include "engine/maths/Vector.h"

#include <cstddef>
#include <cstdint>
#include <initializer_list>
#include <span>
#include <string>
#include <vector>

// What drawing code needs of OpenGL ES 3. Only the code in here and the window's speak to the graphics card. What is
// drawn is told through a Frame; what is made or changed for it is done at once.
namespace engine::gpu {

// Whether there is a window. Without one nothing may be made or drawn here.
bool IsReady();
void SetReady(bool value);

// What the graphics card calls itself. Empty without a window.
struct Card {
    std::string name, maker, version;
};
Card GetCard();

class Program {
public:
    // Sources without their version line. The textures' names stand in the order of their units. Throws when the card
    // refuses it.
    Program(const std::string& vertex, const std::string& fragment, std::initializer_list<const char*> textures = {});
    ~Program();
    Program(const Program&) = delete;

    void Use() const;
    // -1 when the program has no such value; setting it then does nothing.
    int Find(const char* name) const;
    static void Set(int place, float value);
    static void Set(int place, Vector2 value);
    static void Set(int place, Vector3 value);
    static void Set(int place, Vector4 value);
    static void Set(int place, const Matrix& value);

private:
    uint32_t handle;
};

struct Attribute {
    enum class Type : uint8_t { Float, Byte, ByteAsFraction, Short };
    Type type;
    uint8_t count;
    uint8_t offset;
};

// Corners and triangles, and values for each copy when many are drawn at once. Attributes are numbered in order, those
// of the copies after those of the corners.
class Mesh {
public:
    Mesh(size_t cornerSize, std::initializer_list<Attribute> corner, size_t copySize = 0,
         std::initializer_list<Attribute> copy = {});
    ~Mesh();
    Mesh(const Mesh&) = delete;

    void SetCorners(std::span<const std::byte> bytes, bool changesOften = false);
    void SetTriangles(std::span<const uint32_t> indices, bool changesOften = false);

    void Draw(size_t first, size_t count) const;
    // With some of the values that were last given to SetCopies.
    void DrawCopies(size_t count, size_t firstCopy, size_t copies) const;

private:
    uint32_t array = 0, corners = 0, triangles = 0;
    size_t copySize;
    uint32_t firstCopyAttribute;
    std::vector<Attribute> copy;
};

// The values of all copies that are drawn next, for all meshes.
void SetCopies(std::span<const std::byte> bytes);

// From now on all is drawn on this frame buffer: the window's own is 0.
void DrawOn(uint32_t frame, Vector2 size);
void Clear(Colour background);
// What is drawn next lies before all that was drawn so far.
void ClearDepth();

// A picture that is drawn apart from the surface, with several samples a pixel or in another size, and then laid over
// all of it.
class Layer {
public:
    Layer(Vector2 size, int samples);
    ~Layer();
    Layer(const Layer&) = delete;

    Vector2 GetSize() const { return size; }
    int GetSamples() const { return samples; }

    // Everything between goes into it.
    void Begin();
    void End();

private:
    void Attach(int frame, int buffer, uint32_t format, int samples);
    void Lay(uint32_t from, uint32_t to, Vector2 toSize) const;

    Vector2 size;
    int samples;
    // What is drawn into, and what its samples become.
    uint32_t frames[2]{}, buffers[3]{};
    // Where End lays it.
    uint32_t below = 0;
    Vector2 belowSize{};
};

// A picture of depths, as a light sees them.
class DepthPicture {
public:
    explicit DepthPicture(int size);
    ~DepthPicture();
    DepthPicture(const DepthPicture&) = delete;

    // Everything between goes into it.
    void Begin();
    void End();
    // The shader compares with it: sampler2DShadow.
    void Use(int unit) const;

private:
    int size;
    uint32_t texture = 0, frame = 0;
    // Where drawing goes on.
    uint32_t below = 0;
    Vector2 belowSize{};
};

struct State {
    enum class Blend : uint8_t { None, Over, Add };
    enum class Cull : uint8_t { None, Back, Front };
    Blend blend = Blend::None;
    bool depthTest = true;
    bool depthWrite = true;
    Cull cull = Cull::Back;
};
void Set(const State& state);

struct TextureLook {
    bool smooth = true;
    bool repeat = false;
    bool smaller = false; // with ever smaller copies for the distance
    bool quick = false;   // of these the nearest one alone: where one ends and the next begins may show
};
// One byte a pixel (coverage) or four (colours with their alpha worked in).
uint32_t MakeTexture(int width, int height, int bytesPerPixel, const uint8_t* bytes, const TextureLook& look);
// Whole rows of the bytes that the texture was made of.
void ChangeTexture(uint32_t handle, int width, int firstRow, int rows, int bytesPerPixel, const uint8_t* bytes,
                   const TextureLook& look);
void DeleteTexture(uint32_t handle);
void UseTexture(int unit, uint32_t handle);

// Whether anybody looks at the next frames. Without it nothing is drawn, and everything else is done.
void SetSeen(bool value);

// How many pixels wide and high the surface is that is being drawn on.
Vector2 SurfaceSize();

// For measurements: calls to draw since the last time this was asked.
int TakeDrawCalls();

}
