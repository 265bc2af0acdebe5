#include "client/session/player/Attempt.h"

#include <utility>

void Attempt::Begin()
{
    End();
    running = true;
}

void Attempt::Begin(Component& owner, double seconds, std::function<void()> tooLate)
{
    Begin();
    limit = [this, &owner, seconds, tooLate = std::move(tooLate)] {
        return owner.After(seconds, [this, tooLate] {
            End();
            tooLate();
        });
    };
    Renew();
}

void Attempt::Suspend()
{
    timer.Stop();
}

void Attempt::Renew()
{
    timer.Stop();
    if (running && limit) timer = limit();
}

bool Attempt::End()
{
    timer.Stop();
    limit = nullptr;
    return std::exchange(running, false);
}
