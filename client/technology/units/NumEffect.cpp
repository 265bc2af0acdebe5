#include "client/technology/units/NumEffect.h"

#include "config/tables/Lists.h"
#include "engine/object/Tween.h"
#include "toolkit/Format.h"

#include <fmt/format.h>

void NumEffect::Show(const Ref<ui::Text>& text, float value, float seconds, const char* format)
{
    const auto write = [text, format](const std::string& number) {
        text->SetText(number == "0" ? "" : ui::Format(format, {number}));
    };
    const bool runs = value >= 1 && seconds > 0;
    const float from = runs ? config::ReadFloat(text->GetText()).value_or(0) : value;
    Tween::Run(text.Get(), "number", from, value, runs ? seconds : 0,
               [write](float now) { write(std::to_string(static_cast<int>(now))); })
        .SetEase(Ease::Linear)
        .OnEnd([write, value] { write(fmt::format("{:g}", value)); });
}
