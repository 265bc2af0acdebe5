/*
 * Writes a running time on a node, either left until a moment or passed since one. Show and
 * ShowSince hand their values to Run, which resets the state and takes the first step; Update then
 * repeats Step until the end. Step reads the clock each time and touches the text only when the
 * whole second has changed.
 */
#include "client/ui/Countdown.h"

#include "client/core/texts/Localization.h"
#include "client/core/time/ServerClock.h"
#include "client/core/time/UtilityTools.h"
#include "client/ui/Utility.h"
#include "toolkit/design/Format.h"

#include <algorithm>

Countdown::Format Countdown::In(const char* key)
{
    return [key](int64_t seconds) { return ui::Format(Localization::Get(key), {UtilityTools::SetTimeText(seconds)}); };
}

std::string Countdown::InLargestPart(int64_t secondsLeft)
{
    return UtilityTools::TimeParseToDOrHOrMOrS(std::max<int64_t>(1, secondsLeft));
}

std::string Countdown::WithoutZeros(int64_t secondsLeft)
{
    return Utility::SecondsToTimeLeftString(static_cast<double>(secondsLeft));
}

void Countdown::Show(const Ref<ui::Node>& node, int64_t end, std::function<void()> over, Format format)
{
    // Without a node nothing starts, and the callback is never called.
    if (node) node->Owner().Add<Countdown>()->Run(end, false, std::move(over), std::move(format));
}

void Countdown::ShowSince(const Ref<ui::Node>& node, int64_t begin)
{
    if (node) node->Owner().Add<Countdown>()->Run(begin, true, {}, {});
}

void Countdown::Run(int64_t moment, bool isPast, std::function<void()> over, Format format)
{
    _moment = moment;
    _isPast = isPast;
    _over = std::move(over);
    _format = std::move(format);
    // No reckoned second is below 0, so the first step is sure to write the text.
    _seconds = -1;
    _isRunning = true;
    // For a moment that has already passed, the callback runs in here, before Show returns.
    Step();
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
    const int64_t now = ServerClock::Now();
    // Time left is rounded up, time passed down: 2500 ms left gives 3499 / 1000 = 3, 2500 ms
    // passed gives 2. With 1 ms left it is still 1, and at the moment itself 999 / 1000 = 0.
    const int64_t seconds = std::max<int64_t>(0, _isPast ? now - _moment : _moment - now + 999) / 1000;
    if (seconds != _seconds) {
        _seconds = seconds;
        const auto node = Owner().Get<ui::Node>();
        node->SetText(_format ? _format(seconds) : UtilityTools::SetTimeText(seconds));
    }
    if (seconds > 0 || _isPast) return;
    _isRunning = false;
    // The call may start the next countdown on this node.
    if (const auto over = std::exchange(_over, nullptr)) over();
}
