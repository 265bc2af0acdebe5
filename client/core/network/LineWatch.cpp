#include "client/core/network/LineWatch.h"

static constexpr double Quiet = 20;
static constexpr double Dead = 10;

void LineWatch::OnSent()
{
    if (_silence.IsRunning()) return;
    _silence = _owner.After(Quiet, [this] {
        _silence = _owner.After(Dead, _dead);
        _ask();
    });
}
