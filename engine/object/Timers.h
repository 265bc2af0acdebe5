#pragma once

#include "engine/object/Ref.h"
#include "engine/object/Timer.h"

#include <functional>

namespace engine {

// Calls that were put off. For the engine's own use.
class Timers {
public:
    static constexpr double Once = -1;
    static Timer Add(const Tracked& owner, double first, double period, std::function<void()> call);
    static void Run();
};

}
