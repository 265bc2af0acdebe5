/*
 * Calls a connection dead when it stays silent though asked: 20 quiet seconds lead to the
 * question, and 10 more without a message to the end.
 */
#include "client/core/network/LineWatch.h"

#include "engine/Clock.h"

static constexpr double Quiet = 20;
static constexpr double Dead = 10;

// Messages may be many: none of them moves the timer.
void LineWatch::OnHeard()
{
    _heardAt = Clock::Now();
    if (!_silence.IsRunning()) Listen();
}

void LineWatch::Listen()
{
    const double now = Clock::Now(), silence = now - _heardAt;
    // Heard 5 seconds ago, it looks again in 15.
    if (silence < Quiet) {
        _silence = _owner.After(Quiet - silence, [this] { Listen(); });
        return;
    }
    _silence = _owner.After(Dead, [this, now] { _heardAt > now ? Listen() : _dead(); });
    _ask();
}
