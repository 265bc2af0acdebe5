#pragma once

#include "engine/object/Routine.h"

namespace engine {

// All routines that run. For the engine's own use.
class Routines {
public:
    static void Start(Component& owner, const Routine& routine);
    static void StopAll(Component& owner);
    // Of those that others run, once it is destroyed.
    static void EndMethods(Component& self);
    static void Run();

private:
    friend class Routine;
    using State = std::shared_ptr<Routine::State>;

    static void Remove(Routine::State& state);
    static void Resume(State state);
    static void Finish(const State& state);
    static bool IsDue(Routine::State& state);
};

}
