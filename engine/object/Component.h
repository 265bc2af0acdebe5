#pragma once

#include "engine/object/Ref.h"
#include "engine/object/Routine.h"
#include "engine/object/Timer.h"

#include <concepts>
#include <cstdint>
#include <functional>
#include <memory>

namespace engine {

class ComponentClass;
class Object;

// A behaviour of an object. The engine calls its virtual functions: OnCreate, OnEnable, Start, Update and LateUpdate
// each frame, OnDisable, OnDestroy.
class Component : public Tracked {
public:
    virtual ~Component();

    Object& Owner() const { return *owner; }
    const ComponentClass& GetClass() const { return *type; }
    // Its object is active, and so are all objects above.
    bool IsActive() const;

    // Runs a routine up to its first wait, or on from where it stood. It ends with this component, and when this is
    // deactivated.
    Routine StartRoutine(Routine routine);
    // A lambda is kept with its captures as long as the routine needs them.
    template <std::invocable Function>
    Routine StartRoutine(Function function)
    {
        auto kept = std::make_shared<Function>(std::move(function));
        Routine routine = (*kept)();
        routine.Keep(kept);
        return StartRoutine(routine);
    }
    void StopRoutines();

    // Calls of scaled time that end with this component, but run on while it is hidden.
    Timer After(double seconds, std::function<void()> call);
    Timer Every(double first, double period, std::function<void()> call);

    // Once a frame while it is active. Public, so that a class without one is recognised and costs nothing.
    virtual void Update() {}
    // After all updates of the frame.
    virtual void LateUpdate() {}

protected:
    // Inside the call that adds or copies it. Nothing is bound yet.
    virtual void OnCreate() {}
    // Right after, and at each later activation.
    virtual void OnEnable() {}
    // Once, before its first frame, after its owner has handed it data.
    virtual void Start() {}
    // At each deactivation, and before OnDestroy when it was enabled.
    virtual void OnDisable() {}
    virtual void OnDestroy() {}

private:
    friend class Object;
    friend class Lifecycle;
    friend class Routines;

    const ComponentClass* type = nullptr;
    Object* owner = nullptr;
    // Places in the lists of what the loop calls, counted from one.
    uint32_t updatePlace = 0;
    uint32_t lateUpdatePlace = 0;
    uint32_t routines = 0;
    // Its methods that others run.
    uint32_t lentRoutines = 0;
    bool created = false;
    bool enabled = false;
    bool started = false;
};

}
