#include "client/ui/Countdown.h"

#include "client/core/time/ServerClock.h"
#include "client/core/time/Utility.h"
#include "client/ui/PlayerState.h"

void Countdown::Show(const Ref<ui::Node>& node, int64_t end, std::function<void()> over, Format format)
{
    if (!node) return;
    const Ref<Countdown> countdown = node->Owner().Add<Countdown>();
    countdown->_end = end;
    countdown->_over = std::move(over);
    countdown->_format = std::move(format);
    countdown->_secondsLeft = -1;
    countdown->_isRunning = true;
    countdown->Step();
}

void Countdown::Stop(const Ref<ui::Node>& node)
{
    if (const Ref<Countdown> countdown = node ? node->Owner().Get<Countdown>() : Ref<Countdown>())
        countdown->_isRunning = false;
}

void Countdown::Update()
{
    if (_isRunning) Step();
}

// A part of a second that is left counts as a whole one: whoever asks the server at the end asks after it.
void Countdown::Step()
{
    const int64_t left = std::max<int64_t>(0, _end - ServerClock::Now());
    const int64_t seconds = left / 1000 + (left % 1000 != 0);
    if (seconds != _secondsLeft) {
        _secondsLeft = seconds;
        const auto node = Owner().Get<ui::Node>();
        node->SetText(_format ? _format(seconds) : Utility::SecondsToTimeLeftString(static_cast<double>(seconds)));
    }
    if (seconds > 0) return;
    _isRunning = false;
    // The call may start the next countdown on this node.
    if (const auto over = std::exchange(_over, nullptr)) over();
}
