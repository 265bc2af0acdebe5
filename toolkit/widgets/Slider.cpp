/*
 * Lets the player drag a knob along a track to choose a number between two limits. A touch goes
 * through Grip, which turns its place into a value and raises onChange if that differs; DrawBack
 * goes the other way and puts the knob where Share says. The stored value is left as it was set,
 * and clamping happens on reading.
 */
#include "toolkit/widgets/Slider.h"

#include "engine/draw/Canvas.h"
#include "toolkit/design/Theme.h"
#include "toolkit/design/Values.h"

#include <algorithm>
#include <cmath>

namespace ui {

namespace {

constexpr float Knob = 52;

}

double Slider::GetValue() const
{
    // The inner max keeps the bounds in order for clamp: with the limits reversed the answer is
    // min.
    return std::clamp(value, min, std::max(min, max));
}

void Slider::SetValue(double number)
{
    value = std::isfinite(number) ? number : 0;
}

void Slider::SetMin(double number)
{
    min = std::isfinite(number) ? number : 0;
}

void Slider::SetMax(double number)
{
    max = std::isfinite(number) ? number : 0;
}

float Slider::Share() const
{
    return max > min ? static_cast<float>((GetValue() - min) / (max - min)) : 0;
}

bool Slider::Set(std::string_view attribute, const std::string& text)
{
    if (attribute == "value") return SetValue(ReadNumber(text)), true;
    if (attribute == "from") return SetMin(ReadNumber(text)), true;
    if (attribute == "to") return SetMax(ReadNumber(text)), true;
    if (attribute == "whole") return SetWholeNumbers(ReadBool(text)), true;
    return Container::Set(attribute, text);
}

void Slider::Grip(Vector2 place)
{
    const float track = GetWidth() - Knob;
    // The knob's middle travels from half a knob to the width less half a knob. At a width of 360
    // the track is 308, so a touch at 180 gives (180 - 26) / 308 = 0.5, which is 50 between 0 and
    // 100.
    const float share = track > 0 ? std::clamp((FromStage(place).x - Knob / 2) / track, 0.f, 1.f) : 0;
    double wanted = min + share * (max - min);
    if (wholeNumbers) wanted = std::round(wanted);
    if (wanted == value) return;
    value = wanted;
    Event event(this);
    onChange.Raise(event);
}

void Slider::TouchBegan(Event& event)
{
    event.Keep();
    gripped = true;
    Grip(event.place);
}

void Slider::TouchMoved(Event& event)
{
    if (gripped) Grip(event.place);
}

void Slider::TouchEnded(Event&)
{
    // An end without a grip raises nothing. The flag is down before the listeners run.
    if (!std::exchange(gripped, false)) return;
    Event event(this);
    onGripEnd.Raise(event);
}

Vector2 Slider::Measure(float)
{
    return {360, 88};
}

void Slider::DrawBack(engine::Canvas& canvas)
{
    const Vector2 size = GetSize();
    const float middle = size.y / 2, knob = Knob / 2 + (size.x - Knob) * Share();
    const Rect track{0, middle - 11, size.x, 22};
    Theme::DrawTrack(canvas, track);
    Theme::DrawReached(canvas, track, knob / std::max(size.x, 1.f), *Theme::FindColour("good"));
    const Rect grip{knob - Knob / 2, middle - Knob / 2, Knob, Knob};
    canvas.Shadow(grip.Moved({0, 3}), 10, {0, 0, 0, 0.5f}, Knob / 2);
    canvas.Ellipse(grip, *Theme::FindColour("text"));
    canvas.Ellipse(grip.Inset(gripped ? 12 : 16), *Theme::FindColour(gripped ? "accent" : "good"));
}

}
