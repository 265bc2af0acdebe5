/*
 * Keeps a value and two bounds and draws the share that is reached, with an optional text in the
 * child named title. The setters store finite numbers without clamping them, and Show rewrites the
 * text after each; Share clamps when the bar or the percentage needs it.
 */
#include "toolkit/widgets/ProgressBar.h"

#include "engine/object/Tween.h"
#include "toolkit/design/Theme.h"
#include "toolkit/design/Values.h"
#include "toolkit/widgets/Text.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

namespace ui {

void ProgressBar::SetValue(double number)
{
    // Infinity and NaN become 0; the clamp in Share would not stop a NaN.
    value = std::isfinite(number) ? number : 0;
    Show();
}

void ProgressBar::SetMin(double number)
{
    min = std::isfinite(number) ? number : 0;
    Show();
}

void ProgressBar::SetMax(double number)
{
    max = std::isfinite(number) ? number : 0;
    Show();
}

void ProgressBar::RunTo(double number, float seconds)
{
    // Each step goes through SetValue, so the text runs along with the bar.
    engine::Tween::Run(this, "value", static_cast<float>(value), Finite(number), seconds,
                       [this](float now) { SetValue(now); });
}

float ProgressBar::Share() const
{
    // 30 between 20 and 60 gives 10 / 40 = 0.25. Bounds that are equal or reversed give 0 instead
    // of a division by zero.
    return max > min ? static_cast<float>(std::clamp((value - min) / (max - min), 0., 1.)) : 0;
}

void ProgressBar::Show()
{
    if (title == Title::None || !HasChild("title")) return;
    std::string text;
    if (title == Title::Percent) text = fmt::format("{}%", std::lround(Share() * 100));
    // Shows the value as it is: 120 of 100 reads 120/100, while the percentage stops at 100%.
    if (title == Title::ValueAndMax) text = fmt::format("{:.0f}/{:.0f}", value, max);
    if (title == Title::Value) text = fmt::format("{:.0f}", value);
    if (title == Title::Max) text = fmt::format("{:.0f}", max);
    GetChild("title")->SetText(text);
}

bool ProgressBar::Set(std::string_view attribute, const std::string& text)
{
    if (attribute == "value") return SetValue(ReadNumber(text)), true;
    if (attribute == "from") return SetMin(ReadNumber(text)), true;
    if (attribute == "to") return SetMax(ReadNumber(text)), true;
    if (attribute == "colour") return colour = ReadColour(text), true;
    if (attribute == "track") return hasTrack = ReadBool(text), true;
    if (attribute == "shows")
        return title = ReadWord<Title>(text, {"nothing", "percent", "both", "value", "max"}), Show(), true;
    return Container::Set(attribute, text);
}

Vector2 ProgressBar::Measure(float)
{
    // Twice as high when there is a text to hold.
    return {360, title == Title::None ? 20.f : 40.f};
}

void ProgressBar::DrawBack(engine::Canvas& canvas)
{
    const Vector2 size = GetSize();
    if (hasTrack) Theme::DrawTrack(canvas, {0, 0, size.x, size.y});
    Theme::DrawReached(canvas, {0, 0, size.x, size.y}, Share(), colour);
}

}
