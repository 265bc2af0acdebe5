/*
 * Checks and cleans what players write against the phrases of the config table, and measures and
 * shortens names. Cleaning and HasBlockWords go through one shared ProfanityFilter, which Filter
 * builds on first use and again when the table's phrases differ. CheckString and
 * RemoveForbidenPhaseByReplace don't use it and compare with the table's rows directly. WidthOf is
 * the one measure behind both LenStr and GetRightString.
 */
#include "client/chat/ForbidenPhaseManager.h"

#include "client/chat/ProfanityFilter.h"
#include "client/core/ConfigSets.h"
#include "client/ui/boxes/Confirm.h"
#include "config/tables/settings.h"

#include <unicode/uchar.h>
#include <unicode/unistr.h>

#include <algorithm>

using icu::UnicodeString;

// Made anew when another config has come.
static const ProfanityFilter& Filter()
{
    static std::vector<std::string> phrases;
    static ProfanityFilter filter{{}};
    const auto& rows = Config<TForbiddenPhrase>()._data;
    // The raw phrases are compared on every call, in order and number, and a copy of them is kept
    // for that. The filter itself is built from phrase(), so a change that leaves _phrase alone
    // doesn't rebuild it.
    if (!std::ranges::equal(rows, phrases, {}, &ForbiddenPhrase::_phrase)) {
        phrases.clear();
        std::vector<std::string> shown;
        for (const ForbiddenPhrase& row : rows) {
            phrases.push_back(row._phrase);
            shown.push_back(row.phrase());
        }
        filter = ProfanityFilter(std::move(shown));
    }
    return filter;
}

std::string ForbidenPhaseManager::RemoveForbidenPhase(const std::string& msg)
{
    return msg.empty() ? msg : Filter().CleanTextProfanityEmpty(msg);
}

std::string ForbidenPhaseManager::ReplaceForbidenPhase(const std::string& msg)
{
    return msg.empty() ? msg : Filter().CleanTextProfanity(msg);
}

bool ForbidenPhaseManager::HasBlockWords(const std::string& msg)
{
    return Filter().HasProfanity(msg);
}

static bool RefuseWithKey(const char* reason)
{
    Tell(reason);
    // True means refused, so that CheckHasForbidenPhase can return this directly.
    return true;
}

static bool IsIdeograph(char16_t unit)
{
    return unit >= 0x4E00 && unit <= 0x9FA5;
}

static bool MayEndName(char16_t unit)
{
    const bool isCyrillic = unit >= 0x0400 && unit <= 0x052F;
    // A name may end in a Cyrillic letter, an ideograph or an ASCII letter or digit. A space, a
    // full stop or "é" (U+00E9) at the end is refused.
    return isCyrillic || IsIdeograph(unit) || (unit < 0x80 && u_isalnum(unit));
}

bool ForbidenPhaseManager::CheckHasForbidenPhase(const std::string& msg, bool isRoleName)
{
    // An empty text passes, as a name too, so there is a last unit to look at below.
    if (msg.empty()) return false;
    if (isRoleName && LenStr(msg) > LIMIT_LEN) return RefuseWithKey("CREATE_CHARACTER_ERROR");
    const UnicodeString text = UnicodeString::fromUTF8(msg);
    const bool isAccepted = !isRoleName || MayEndName(text.charAt(text.length() - 1));
    return isAccepted && !HasBlockWords(msg) ? false : RefuseWithKey("CREATE_CHARACTER_NOT_NULL");
}

static int32_t WidthOf(const UnicodeString& text)
{
    int32_t narrow = 0;
    bool hasIdeographs = false;
    for (int32_t i = 0; i < text.length(); i++) {
        narrow += text.charAt(i) < 0x100;
        hasIdeographs |= IsIdeograph(text.charAt(i));
    }
    // Once there is an ideograph, each unit from 0x100 up counts two. "abж" is 3 wide, but "abж中"
    // has 4 units, 2 of them narrow, and is 2 * 4 - 2 = 6 wide.
    return hasIdeographs ? 2 * text.length() - narrow : text.length();
}

int32_t ForbidenPhaseManager::LenStr(const std::string& str)
{
    return WidthOf(UnicodeString::fromUTF8(str));
}

std::string ForbidenPhaseManager::GetRightString(const std::string& text, int32_t limitNum)
{
    UnicodeString left = UnicodeString::fromUTF8(text);
    // The width is measured anew after each cut, since losing the last ideograph makes the other
    // wide units narrow again: "abж中" with limit 3 becomes "abж" in one step.
    while (!left.isEmpty() && WidthOf(left) > limitNum)
        left.truncate(left.moveIndex32(left.length(), -1)); // never half a character
    std::string utf8;
    return left.toUTF8String(utf8);
}

// Unit by unit, so that places stay where they are.
static UnicodeString Lower(UnicodeString text)
{
    // A full lowercase conversion may change the length of a text, and CheckString uses a place
    // found in the lowered text to cut from the original.
    for (int32_t i = 0; i < text.length(); i++)
        text.setCharAt(i, static_cast<char16_t>(u_tolower(text.charAt(i))));
    return text;
}

std::string ForbidenPhaseManager::CheckString(const std::string& msg, const std::string& phrase)
{
    const char first = phrase.empty() ? '\0' : phrase[0];
    const bool isLatin = static_cast<uint8_t>(first) < 0x80 && u_isalpha(first);
    // Other phrases are found anywhere in the text, with their case as it stands. An empty phrase
    // also comes here and gives an empty result.
    if (!isLatin) return msg.find(phrase) == msg.npos ? "" : phrase;
    // Only as a word of its own.
    const UnicodeString text = UnicodeString::fromUTF8(" " + msg + " ");
    // The spaces make the word's borders part of the search. "bad" is found in "Bad luck" and
    // comes back as " Bad ", in the writer's own case and with its spaces, but it is not found in
    // "badly" or "bad!".
    const UnicodeString word = Lower(UnicodeString::fromUTF8(" " + phrase + " "));
    const int32_t place = Lower(text).indexOf(word);
    std::string found;
    return place < 0 ? found : text.tempSubString(place, word.length()).toUTF8String(found);
}

std::string ForbidenPhaseManager::RemoveForbidenPhaseByReplace(const std::string& msg)
{
    const auto& rows = Config<TForbiddenPhrase>()._data;
    const bool isFound = std::ranges::any_of(rows, [&](const ForbiddenPhrase& row) {
        const std::string phrase = row.phrase();
        return !phrase.empty() && !CheckString(msg, phrase).empty();
    });
    // One phrase is enough to drop the whole text; nothing is cut out of it.
    return isFound ? "" : msg;
}
