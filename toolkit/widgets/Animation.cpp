/*
 * Shows one picture out of a row and moves on by the clock. Update counts from the time the
 * present picture was put up, and SetPlaying and SetFrame start that wait anew; Draw takes
 * whichever picture is current.
 */
#include "toolkit/widgets/Animation.h"

#include "engine/Clock.h"
#include "toolkit/design/Package.h"
#include "toolkit/design/Values.h"

#include <algorithm>

namespace ui {

void Animation::SetPlaying(bool value)
{
    playing = value;
    shownAt = engine::Clock::Now();
}

// Out of range goes to the nearest end; without pictures the frame is 0.
void Animation::SetFrame(int value)
{
    frame = std::clamp(value, 0, std::max(CountFrames() - 1, 0));
    shownAt = engine::Clock::Now();
}

bool Animation::Set(std::string_view attribute, const std::string& value)
{
    if (attribute == "frames") {
        frames.clear();
        for (std::string_view each : Split(value))
            frames.emplace_back(Package::Resolve(std::string(each), GetPackageName()));
        // A shorter row may have left the frame outside: 5 becomes 2 when three pictures remain.
        return SetFrame(frame), Resize(), true;
    }
    if (attribute == "seconds") return seconds = std::max(ReadNumber(value), 0.01f), true;
    if (attribute == "playing") return SetPlaying(ReadBool(value)), true;
    if (attribute == "frame") return SetFrame(ReadWhole(value)), true;
    if (attribute == "colour") return colour = ReadColour(value), true;
    return Node::Set(attribute, value);
}

void Animation::Update()
{
    const double now = engine::Clock::Now();
    if (!playing || frames.size() < 2 || now - shownAt < seconds) return;
    // Lost time is not made up: after a late update the next picture still gets its full wait.
    shownAt = now;
    if (++frame < CountFrames()) return;
    // Back at the start before anyone is told, so a listener's SetFrame stays in force.
    frame = 0;
    Event event(this);
    onRound.Raise(event);
}

Vector2 Animation::Measure(float)
{
    return frames.empty() ? Vector2(0) : frames[0].GetSize();
}

void Animation::Draw(engine::Canvas& canvas)
{
    const Vector2 size = GetSize();
    if (!frames.empty()) frames[frame].Draw(canvas, {0, 0, size.x, size.y}, colour);
}

}
