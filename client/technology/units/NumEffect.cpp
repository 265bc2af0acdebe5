/*
 * Runs a text from the number it shows to a new one. The steps write whole numbers and OnEnd the
 * exact value, so 12.5 gets its fraction only at the end.
 */
#include "client/technology/units/NumEffect.h"

#include "config/tables/Lists.h"
#include "engine/object/Tween.h"
#include "toolkit/design/Format.h"

std::string NumEffect::Write(double value)
{
    return ui::Format("{0:0.###}", {value});
}

void NumEffect::Show(const Ref<ui::Text>& text, double value, float seconds, const char* format)
{
    // The callbacks outlive this call: the text is captured by copy, but format stays a bare
    // pointer and must live as long, as a literal does.
    const auto write = [text, format](const std::string& number) {
        text->SetText(number == "0" ? "" : ui::Format(format, {number}));
    };
    const bool runs = value >= 1 && seconds > 0;
    const auto to = static_cast<float>(value);
    const float from = runs ? config::ReadFloat(text->GetText()).value_or(0) : to;
    Tween::Run(text.Get(), "number", from, to, runs ? seconds : 0,
               [write](float now) { write(std::to_string(ToInt(now))); })
        .SetEase(Ease::Linear)
        .OnEnd([write, value] { write(Write(value)); });
}
