#pragma once

#include "engine/draw/Atlas.h"
#include "engine/draw/Canvas.h"
#include "engine/draw/Gpu.h"
#include "engine/text/TextLayout.h"

#include <cmath>
#include <span>
#include <vector>

namespace engine {

// Moves, turns and scales points of a plane.
struct Flat {
    Vector2 x{1, 0}, y{0, 1}, origin{0, 0};

    Vector2 operator()(Vector2 point) const { return x * point.x + y * point.y + origin; }
    // Neither turned nor mirrored.
    bool IsUpright() const { return x.y == 0 && y.x == 0 && x.x >= 0 && y.y >= 0; }
    float Size() const { return std::sqrt(std::abs(x.x * y.y - x.y * y.x)); }
};

// Gathers what canvases draw: one list of triangles for shapes, glyphs and one picture at a time. The card works out
// the smooth edges of boxes and ellipses, and large plain parts apart from them; clips cut the triangles, so that they
// end no list.
class Batch {
public:
    enum class Mode : uint8_t { Plain, Box, Ellipse, Mask, Image };

    struct Corner {
        Vector2 place;
        // From the middle of a shape, or in the texture.
        Vector2 inside;
        uint8_t colour[4];
        Vector2 extent;
        uint16_t radii[4]; // eighths
        uint16_t line, blur;
        uint8_t mode, grey;
        uint16_t unused;
    };

    // A rectangle after a transform.
    struct Quad {
        Vector2 origin, right, down;
        Rect Box() const;
    };

    // What Push keeps and Pop brings back.
    struct Look {
        Flat place;
        Rect clip;
        std::vector<Quad> aslant; // clips that fill no such box
        bool clipped = false;
        bool grey = false;
        Colour tint;
    };
    Look now;
    std::vector<Look> stack;

    Batch();
    void Begin(const Matrix& toClip, bool onScreen, float density);
    void Flush();

    // Pixels for one unit.
    float GetDensity() const { return density; }

    // Where a rectangle lies after the transform: crisp edges fall between pixels.
    Quad Place(const Rect& rect, bool crisp = true) const;

    void AddShape(Mode mode, const Rect& rect, const Paint& paint, const Corners& radii, float line, float blur);
    void AddPicture(Texture& texture, const Rect& source, const Rect& rect, Colour tint);
    void AddGlyph(const TextLayout::Glyph& glyph, Vector2 place, const TextStyle& style, float outline, Colour colour);
    void AddIcon(std::string_view path, Vector2 bottomLeft, float side, const Paint& paint);

    // By what the card has to do for each pixel.
    enum class Kind : uint8_t { All, Plain, Picture };
    // Corners in order round a shape that has no dents. Other kinds than All are for rectangles.
    void Add(std::span<const Corner> shape, Kind least = Kind::All);
    // A corner in plain colour, as the paint has it at this place of the box; the outer ones of an edge are clear.
    Corner MakeCorner(Vector2 place, const Paint& paint, const Rect& box, bool clear) const;

private:
    std::span<const Corner> Clip(std::span<const Corner> shape);
    template <class Distance>
    std::span<const Corner> CutOff(std::span<const Corner> shape, Distance distance);
    Corner Make(Mode mode) const;
    void SetColour(Corner& corner, Colour colour) const;
    float Snap(float value) const { return std::round(value * density) / density; }
    bool IsCrisp() const { return onScreen && now.place.IsUpright(); }
    void AddTextured(Mode mode, const Quad& quad, const Rect& source, const Paint& paint);
    void AddMask(const Atlas::Place& mask, Vector2 pen, const Paint& paint);
    template <class Get>
    const Atlas::Place* Fetch(Get get);

    struct Way {
        explicit Way(const std::string& kind);
        gpu::Program program;
        int toClip;
    };
    // By kind.
    Way ways[3];
    gpu::Mesh mesh;
    Atlas atlas;

    Matrix toClip{1};
    bool onScreen = true;
    float density = 1;
    Texture* image = nullptr;
    std::vector<Corner> corners;
    std::vector<uint32_t> triangles;
    // Triangles of one kind, from the first on.
    struct Run {
        Kind kind;
        size_t first;
    };
    std::vector<Run> runs;
    // Kept for their memory.
    std::vector<Corner> cut, left;
};

Colour Mix(Colour a, Colour b, float t);
Colour Times(Colour a, Colour b);

}
