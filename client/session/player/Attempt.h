#pragma once

#include "client/names.h"
#include "engine/object/Component.h"

// What the player waits for and what may come to nothing: a login, the way into a battle, the way back into one. It
// ends once. An answer that finds none running belongs to an earlier one.
class Attempt {
public:
    void Begin();
    // One that has not ended by then ends with the call. It belongs to the owner, and so does this.
    void Begin(Component& owner, double seconds, std::function<void()> tooLate);
    // The limit counts anew from the next Renew: what the device itself does says nothing about the servers.
    void Suspend();
    void Renew();
    // False when there is nothing to end.
    bool End();
    bool IsRunning() const { return _running; }

private:
    bool _running = false;
    std::function<Timer()> _limit;
    Timer _timer;
};
