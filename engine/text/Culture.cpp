/*
 * Holds what depends on the language: writing direction, separators and plural rules. SetCulture
 * sets them together and passes the language to the fonts; the other functions read them.
 */
#include "engine/text/Culture.h"

#include "engine/text/Fonts.h"

#include <unicode/uloc.h>
#include <unicode/upluralrules.h>

#include <algorithm>
#include <memory>
#include <string>

namespace engine {

namespace {

struct Close {
    void operator()(UPluralRules* rules) const { uplrules_close(rules); }
};

std::unique_ptr<UPluralRules, Close> plurals;
bool isRightToLeft = false;
bool hasCommas = true; // between thousands; else before decimals

}

void SetCulture(std::string_view language)
{
    const std::string name(language);
    isRightToLeft = uloc_isRightToLeft(name.c_str());
    // Goes by the beginning of the name: "en-GB" writes 1,234.5, while "de" puts a no-break space
    // between thousands and a comma before decimals.
    hasCommas = language.starts_with("en") || language.starts_with("zh") || language.starts_with("ar");
    Fonts::SetLanguage(language);
    UErrorCode error = U_ZERO_ERROR;
    plurals.reset(uplrules_open(name.c_str(), &error));
}

bool IsRightToLeft()
{
    return isRightToLeft;
}

std::string_view PluralOf(int64_t number)
{
    static constexpr std::string_view Forms[] = {"zero", "one", "two", "few", "many", "other"};
    // Without rules English takes over, with its direction, separators and fonts too.
    if (!plurals) SetCulture("en");
    char16_t form[8];
    UErrorCode error = U_ZERO_ERROR;
    const int32_t length = uplrules_select(plurals.get(), static_cast<double>(number), form, 8, &error);
    // ICU writes UTF-16 into a local buffer, so the matching constant is returned, which outlives
    // the call.
    for (const std::string_view each : Forms)
        if (std::equal(each.begin(), each.end(), form, form + length)) return each;
    return "other";
}

std::string_view ThousandsSeparator()
{
    return hasCommas ? "," : "\u00A0";
}

char DecimalPoint()
{
    return hasCommas ? '.' : ',';
}

}
