#pragma once

#include "engine/object/Object.h"
#include "engine/object/Signal.h"
#include "engine/space/Ray.h"

namespace engine {

// Looks along its object's forward direction. Whoever draws asks it for the matrices.
class Camera : public Component {
public:
    // Upright angle in degrees. A size above zero makes it see without perspective, half that high up and down.
    float fieldOfView = 60;
    float orthographicSize = 0;
    float nearest = 0.3f;
    float farthest = 1000;
    // Of several, the one with the lower depth draws first.
    float depth = 0;
    bool draws = true;
    // Raised each time when it has drawn.
    Signal<> drawn;

    // Those on active objects.
    static const std::vector<Camera*>& GetActive();
    // The first of them that draws.
    static Ref<Camera> Main();

    // From the world to its own space, where z points ahead.
    Matrix View() const;
    // To clip space as OpenGL has it.
    Matrix Projection() const;

    // Through a screen point in pixels, and through a viewport point from 0 to 1; both have their origin at the bottom
    // left.
    Ray RayThrough(Vector2 screen) const;
    Ray RayThroughViewport(Vector2 viewport) const;
    // Pixels, and the distance ahead in z: negative for what is behind.
    Vector3 ToScreen(Vector3 world) const;
    // The point that ToScreen takes there.
    Vector3 ToWorld(Vector3 screen) const;

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    // Half the width and height that it sees so far ahead.
    Vector2 HalfView(float distance) const;
    Vector3 FromViewport(Vector2 viewport, float distance) const;
};

}
