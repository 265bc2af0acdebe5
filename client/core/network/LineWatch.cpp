#include "client/core/network/LineWatch.h"

static constexpr double Quiet = 20;
static constexpr double Dead = 10;

void LineWatch::OnSent()
{
    if (silence.IsRunning()) return;
    silence = owner.After(Quiet, [this] {
        silence = owner.After(Dead, dead);
        ask();
    });
}
