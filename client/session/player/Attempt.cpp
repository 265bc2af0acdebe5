/*
 * Tracks one running wait, with a time limit if wanted; _limit makes a fresh timer whenever Renew
 * needs one.
 */
#include "client/session/player/Attempt.h"

#include <utility>

void Attempt::Begin()
{
    End();
    _running = true;
}

void Attempt::Begin(Component& owner, double seconds, std::function<void()> tooLate)
{
    Begin();
    _limit = [this, &owner, seconds, tooLate = std::move(tooLate)] {
        return owner.After(seconds, [this, tooLate] {
            // Ended first, so that tooLate may begin a new attempt without having it ended here.
            End();
            tooLate();
        });
    };
    Renew();
}

void Attempt::Suspend()
{
    _timer.Stop();
}

void Attempt::Renew()
{
    _timer.Stop();
    if (_running && _limit) _timer = _limit();
}

bool Attempt::End()
{
    _timer.Stop();
    _limit = nullptr;
    return std::exchange(_running, false);
}
