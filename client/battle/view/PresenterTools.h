#pragma once

#include "client/names.h"
#include "engine/object/Object.h"

#include <memory>
#include <string>

namespace engine {
class Prefab;
}
class Actor;

// What all presenters do the same way.
class PresenterTools {
public:
    // From 0 to 1.
    static float Random();

    // Effects take themselves away. One that is missing is not shown.
    static void PlaceEffect(const std::shared_ptr<Prefab>& effect, Vector3 place);
    static void PlaceEffect(const std::string& bundle, const std::string& name, Vector3 place);
    // It moves with the object.
    static Ref<Object> AddEffect(const std::string& bundle, const std::string& name, Object& parent);

    // A unit that can hide, seen by its own side alone.
    static bool IsHidden(const Actor& actor);
    // Models are larger than life, the more so the farther the camera is.
    static Vector3 ModelScale();
};
