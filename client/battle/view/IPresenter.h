#pragma once

#include "client/names.h"
#include "engine/maths/Quaternion.h"
#include "engine/object/Ref.h"

#include <cstdint>

namespace engine {
class Object;
}
class Actor;
enum class DiplomacyType;

// Draws a map object: turns its state into poses, sounds and effects. The object and its behaviours know their model by
// this alone. A model serves one object after the other.
class IPresenter {
public:
    virtual ~IPresenter() = default;

    // The object that it draws from now on.
    virtual void Init(Actor& actor) = 0;
    // Shown and idle, without anything that belonged to its last object.
    virtual void Reset() = 0;
    // True when the model turns by itself; otherwise its object turns.
    virtual bool Turn(Quaternion) { return false; }

    virtual void ShowModel(bool show) = 0;
    // Whose it is.
    virtual void SetTintColor(DiplomacyType type) = 0;
    virtual void DrawSelected(bool selected) = 0;
    virtual void DrawSpawning(bool spawning) = 0;
    // Decides whether the object is drawn as one that its enemies can't see, and tells the object.
    virtual bool CheckInvisable(Actor& actor) = 0;

    virtual void PlayIdle() = 0;
    virtual void PlayMoving() = 0;
    // At a point of the map, or at an object for as long as it is there.
    virtual void PlayShooting(Vector3 logicTarget) = 0;
    virtual void PlayShooting(Actor& target) = 0;
    // It has five seconds until its object goes.
    virtual void PlayDying() = 0;

    // The top of the model.
    virtual Object& GetGameObject() const = 0;
};
