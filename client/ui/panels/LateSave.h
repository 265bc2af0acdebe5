#pragma once

#include "engine/object/Component.h"

#include <functional>
#include <utility>

// For what the player chooses in a panel that has no button to save it: saves it a moment after his last choice. The
// panel saves it when it goes, too, but a battle can begin or the game end before that.
class LateSave {
public:
    void Plan(engine::Component& panel, std::function<void()> save)
    {
        _next.Stop();
        _next = panel.After(1, std::move(save));
    }

private:
    engine::Timer _next;
};
