/*
 * Looks for listed phrases in a text and can replace them with stars or with nothing. Each phrase
 * is turned into a regular expression by ToRegexPattern and compiled by Match at every call, so
 * nothing is kept between calls but the list. Searching stops at the first hit, while Replace runs
 * through the whole list, each phrase working on the result of those before it.
 */
#include "client/chat/ProfanityFilter.h"

#include "engine/text/ReplaceAll.h"

#include <unicode/regex.h>
#include <unicode/uchar.h>

#include <stdexcept>

using icu::UnicodeString;

ProfanityFilter::ProfanityFilter(std::vector<std::string> words) : blackListWords(std::move(words)) {}

std::string ProfanityFilter::ToRegexPattern(const std::string& wildcardSearch)
{
    std::string pattern;
    for (const char each : wildcardSearch) {
        const auto byte = static_cast<uint8_t>(each);
        // Bytes from 0x80 up belong to multibyte UTF-8 characters, and a backslash between them
        // would break the character. Other signs are escaped, so "a.b" finds a real dot.
        const bool isPlain = byte >= 0x80 || u_isalnum(byte);
        if (!isPlain) pattern += '\\';
        pattern += each;
    }
    // The wildcards were escaped above, so they are looked for with their backslash: "a*b?" became
    // "a\*b\?" and ends as "\ba.*?b.\b".
    ReplaceAll(pattern, "\\*", ".*?");
    ReplaceAll(pattern, "\\?", ".");
    // What stands before the phrase still has to end there.
    if (pattern.starts_with(".*?")) pattern.replace(0, 3, "(^\\b)*?");
    return "\\b" + pattern + "\\b";
}

// None for a phrase that would match every text.
static std::unique_ptr<icu::RegexMatcher> Match(const std::string& phrase, const UnicodeString& text)
{
    // Covers the empty phrase too. Callers skip a phrase without a matcher, which is also what a
    // pattern that fails to compile gives.
    if (phrase.find_first_not_of("* \t") == phrase.npos) return {};
    UErrorCode error = U_ZERO_ERROR;
    auto matcher = std::make_unique<icu::RegexMatcher>(UnicodeString::fromUTF8(ProfanityFilter::ToRegexPattern(phrase)),
                                                       text, UREGEX_CASE_INSENSITIVE, error);
    return U_SUCCESS(error) ? std::move(matcher) : nullptr;
}

static void RequireText(const std::string& text)
{
    if (text.empty()) throw std::invalid_argument("Text is required");
}

bool ProfanityFilter::HasProfanity(const std::string& text) const
{
    RequireText(text);
    const UnicodeString searched = UnicodeString::fromUTF8(text);
    for (const std::string& phrase : blackListWords)
        if (const auto matcher = Match(phrase, searched); matcher && matcher->find()) return true;
    return false;
}

std::string ProfanityFilter::Replace(const std::string& text, bool stars) const
{
    RequireText(text);
    UnicodeString cleaned = UnicodeString::fromUTF8(text);
    for (const std::string& phrase : blackListWords) {
        const auto matcher = Match(phrase, cleaned);
        if (!matcher || !matcher->find()) continue;
        UnicodeString result;
        int32_t end = 0;
        UErrorCode error = U_ZERO_ERROR;
        // The first match was found above, hence the loop tests at its end. For "a bad day" and
        // "bad", begin is 2 and end 5, which gives "a *** day", or both spaces in a row without
        // stars.
        do {
            const int32_t begin = matcher->start(error);
            result.append(cleaned, end, begin - end);
            end = matcher->end(error);
            if (stars) result.append(UnicodeString(end - begin, '*', end - begin));
        } while (matcher->find());
        result.append(cleaned, end, cleaned.length() - end);
        // The matcher refers to cleaned rather than copying it, so the text may change only after
        // the last find.
        cleaned = result;
    }
    std::string utf8;
    return cleaned.toUTF8String(utf8);
}

std::string ProfanityFilter::CleanTextProfanity(const std::string& text) const
{
    return Replace(text, true);
}

std::string ProfanityFilter::CleanTextProfanityEmpty(const std::string& text) const
{
    return Replace(text, false);
}
