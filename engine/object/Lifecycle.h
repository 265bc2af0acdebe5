#pragma once

#include "engine/object/Component.h"

#include <cstdint>
#include <vector>

namespace engine {

// Knows which components are due for what. For the engine's own use.
class Lifecycle {
public:
    static void Create(Component& component);
    static void Enable(Component& component);
    static void Disable(Component& component);

    // What has nothing to do is left out of each frame until it is woken.
    static void Rest(Component& component);
    static void Wake(Component& component);

    // False when there was nothing to start.
    static bool RunStarts();
    static void RunUpdates();
    static void RunLateUpdates();

    // The object's tree is marked already. Its last steps come after the running step.
    static void AddDestroyed(Object& object);
    static void RunLastSteps();
    static void RunLastSteps(Object& object);
    // The memory of everything whose last steps have run. Nothing of it may be on the stack.
    static void Free();

private:
    // What is called each frame, in the order in which it was enabled.
    struct Calls {
        uint32_t Component::*place;
        void (Component::*call)();
        std::vector<Component*> components;
        bool holes = false;

        void Add(Component& component);
        void Remove(Component& component);
        void Run();
        void CloseHoles();
    };
    static Calls updates;
    static Calls lateUpdates;

    static void JoinCalls(Component& component);
    static void DisableTree(Object& object);
    static void DestroyTree(Object& object);
};

}
