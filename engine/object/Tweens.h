#pragma once

namespace engine {

// All tweens that run. For the engine's own use.
class Tweens {
public:
    static void Run();
};

}
