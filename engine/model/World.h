#pragma once

#include "engine/maths/Colour.h"
#include "engine/maths/Vector.h"

#include <memory>
#include <span>

namespace engine {

class Camera;
class DetailLevels;
class Object;
class Renderer;
class Texture;

// Light and air of the scene.
struct Surroundings {
    // Where the sunlight goes.
    Vector3 sunWay{-0.5f, -0.75f, 0.45f};
    Colour sun = Colour::FromBytes(255, 244, 224);
    Colour sky = Colour::FromBytes(150, 178, 205);
    Colour ground = Colour::FromBytes(92, 96, 74);
    // How far from the eye there are shadows; 0 for none.
    float shadows = 150;

    enum class Fog : uint8_t { None, Linear, Exponential };
    Fog fog = Fog::None;
    Colour fogColour = Colour::FromBytes(178, 196, 206);
    float fogFrom = 0, fogTo = 300;
    float fogDensity = 0.01f;

    // Darkens what stands on a part of the land, as far as this picture is opaque there; its edges go on beyond. None
    // for an even light.
    std::shared_ptr<Texture> shade;
    Vector2 shadeCorner{0}, shadeSize{1}; // x and z, from the south-west
    float shadeDarkness = 0;
};

// Draws what the renderers show, for one camera after the other.
class World {
public:
    static Surroundings& GetSurroundings();

    // The loop calls it once a frame.
    static void Draw();
    // Whatever is drawn after this lies over the world and is as sharp as the screen.
    static void End();

    // What the object shows no longer stands in the world, but lies over everything that was drawn before.
    static void PutOver(Object& object);
    static bool HasOver();
    static void DrawOver(const Camera& camera);

    // A line over everything, so many pixels wide. While a camera tells that it has drawn.
    static void DrawLine(std::span<const Vector3> points, float width, Colour colour);

private:
    friend class DetailLevels;
    friend class Renderer;
    static void Draw(const Camera& camera);
    static void Add(Renderer& renderer);
    static void Remove(Renderer& renderer);
    static void Add(DetailLevels& levels);
    static void Remove(DetailLevels& levels);
};

}
