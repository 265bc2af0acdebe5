/*
 * Puts a value into a text of the player's language. The short forms share Fill, which uses a
 * built-in pattern when the key has no text.
 */
#include "client/core/texts/NumberText.h"

#include "client/core/texts/Localization.h"

std::string WithValue(const std::string& key, const ui::Argument& value, const char* between)
{
    const std::string text = Localization::Get(key);
    // Only "{0" is searched, so that "{0:N0}" counts as a placeholder too. A bare "h" with the
    // value 5 becomes "5h".
    return ui::Format(text.find("{0") == text.npos ? "{0}" + (between + text) : text, {value});
}

// Not all servers have texts for these.
static std::string Fill(const char* key, const char* usual, const ui::Argument& number)
{
    std::string text;
    return ui::Format(Localization::GetById(key, text) ? text : usual, {number});
}

std::string LevelText(const ui::Argument& level)
{
    return Fill("LEVEL_SHORT", "Lv.{0}", level);
}

std::string LevelHeading(int32_t level)
{
    return Fill("LEVEL_HEADING", "LV.{0}", level);
}

std::string PlaceText(int32_t place)
{
    return Fill("PLACE_SHORT", "{0}th", place);
}
