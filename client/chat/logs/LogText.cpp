/*
 * Puts an event's values into template texts in place of their keys. Resolve and ResolveMarked
 * both go through Fill and differ in whether the values are escaped; ResolveCells cuts the filled
 * result.
 */
#include "client/chat/logs/LogText.h"

#include "client/core/texts/Localization.h"
#include "config/tables/Lists.h"
#include "engine/text/Isolate.h"
#include "engine/text/ReplaceAll.h"
#include "toolkit/widgets/RichText.h"

static std::string ReadValue(const std::string& value)
{
    if (value.find('|') == value.npos) return Localization::Get(value);
    std::string joined;
    // Each part is parsed by itself and empty ones are dropped, so "a||b" comes back as two parts
    // with one | between them.
    for (const std::string& part : config::Split(value, '|'))
        if (!part.empty()) joined += (joined.empty() ? "" : "|") + Localization::TryParse(part);
    return joined;
}

std::string LogText::Fill(const std::string& text, bool isMarked) const
{
    if (text.empty()) return {};
    std::string filled = text.find('{') == text.npos ? Localization::Get(text) : text;
    for (const auto& [key, value] : _values) {
        // These say where it happened.
        if (key.empty() || key == "x" || key == "y" || filled.find(key) == filled.npos) continue;
        const std::string words = engine::Isolate(ReadValue(value));
        ReplaceAll(filled, key, isMarked ? ui::RichText::Escape(words) : words);
    }
    return filled;
}

std::string LogText::Resolve(const std::string& text) const
{
    return Fill(text, false);
}

std::vector<ui::Marked> LogText::ResolveCells(const std::string& text) const
{
    std::vector<ui::Marked> cells;
    // Values go in before the cut, so one that holds several texts spreads over several cells.
    for (std::string& cell : config::Split(ResolveMarked(text).text, '|'))
        cells.push_back({std::move(cell)});
    return cells;
}
