/*
 * Finds how the client may say an English text in the language that is set. The English tables are
 * gone through format by format; FilledIn holds each against the text and takes out what stands in
 * its places. The key of a format that fits leads to the own wording, and the same values are
 * filled into that, once as they are and once translated. The result is a set of guesses without
 * invisible marks, to be compared with whole texts that went through AsRead.
 */
#include "app/InOwnLanguage.h"

#include "client/core/texts/Localization.h"
#include "client/core/texts/TextFile.h"
#include "client/core/time/TimeText.h"
#include "engine/files/Files.h"
#include "engine/text/Culture.h"
#include "engine/text/ReplaceAll.h"

#include <algorithm>
#include <cctype>
#include <filesystem>
#include <functional>
#include <optional>
#include <vector>

using Found = std::function<void(const std::string& key, const std::string& format)>;

static void EachEnglishText(const Found& found)
{
    const auto read = [&](const std::filesystem::path& file) {
        // A table that can't be read counts as an empty one.
        ReadTexts(Files::Read(file).value_or(""), true, found);
    };
    for (const char* file : {"txt_client_en.csv", "txt_data_en.csv"})
        read(Files::DataFolder() / file);
    // Of the battlefields that the player has seen.
    std::error_code none;
    // With the error code a missing folder gives no files instead of an exception.
    for (const auto& file : std::filesystem::directory_iterator(Files::DataFolder() / "map_texts", none))
        if (file.path().stem().string().ends_with("_en")) read(file.path());
}

// A place of a format, and the words up to the next one.
struct Piece {
    std::optional<size_t> place;
    std::string words;
};

// "{0} of {1}" becomes three pieces: no place and no words, place 0 with " of ", place 1 with no
// words. The first piece never has a place, so there is one piece more than there are brackets.
static std::vector<Piece> Parted(std::string_view format)
{
    std::vector<Piece> pieces(1);
    for (size_t begin; (begin = format.find('{')) != format.npos && format.find('}', begin) != format.npos;) {
        pieces.back().words = format.substr(0, begin);
        const std::string_view inside = format.substr(begin + 1, format.find('}', begin) - begin - 1);
        // Other brackets hold the word that goes with a number.
        const bool isPlace = inside.find('|') == inside.npos && std::isdigit(static_cast<uint8_t>(inside[0]));
        // One digit is read, so a place is from 0 to 9.
        pieces.push_back({isPlace ? std::optional(static_cast<size_t>(inside[0] - '0')) : std::nullopt, ""});
        format.remove_prefix(begin + inside.size() + 2);
    }
    pieces.back().words = format;
    return pieces;
}

static bool AreNumbers(const std::vector<ui::Argument>& filled)
{
    // An empty value passes too, so places that a format doesn't use don't count against it.
    return std::ranges::all_of(filled, [](const ui::Argument& each) {
        return std::ranges::all_of(std::get<std::string>(each.value), [](uint8_t sign) { return std::isdigit(sign); });
    });
}

// What stands in the places of a format where a text says the same; nothing when it says something else.
static std::optional<std::vector<ui::Argument>> FilledIn(std::string_view format, std::string_view text)
{
    // Ten, one for each digit that Parted can give.
    std::vector<ui::Argument> filled(10, "");
    const std::vector<Piece> pieces = Parted(format);
    size_t letters = 0;
    for (const auto& [place, words] : pieces) {
        const bool isFirst = &words == &pieces.front().words, isLast = &words == &pieces.back().words;
        // The first words have to open the text and the last have to close it; those between are
        // taken where they come first. "5 min" against "{0} min": the last words have 4 letters,
        // begin is 5 - 4 = 1, and place 0 gets "5".
        const size_t begin = isFirst  ? 0
                             : isLast ? text.size() - std::min(text.size(), words.size())
                                      : text.find(words);
        // The last words are compared up to the end. A format without brackets is first and last
        // at once, so it fits only the very same text.
        if (begin == text.npos || text.substr(begin, isLast ? text.npos : words.size()) != words) return {};
        if (place) filled[*place] = text.substr(0, begin);
        text.remove_prefix(begin + words.size());
        letters += words.size();
    }
    // What is hardly more than its places fits nearly any text. "2D" is short for a number of days.
    const bool saysMore = letters > 2 || (letters > 0 && AreNumbers(filled));
    // "{0}D" has one letter of its own: it fits "12D", but not "RED", where place 0 would hold
    // "RE".
    return pieces.size() == 1 || saysMore ? std::optional(filled) : std::nullopt;
}

// "Windmills", "5 min".
static std::string Translated(const std::string& name)
{
    // A name that no table knows stays as it is. Where several formats fit, the last one read
    // wins.
    std::string own = name;
    EachEnglishText([&](const std::string& key, const std::string& text) {
        if (const auto filled = FilledIn(text, name); filled && AreNumbers(*filled))
            own = ui::Format(Localization::Get(key), *filled);
    });
    return own;
}

std::set<std::string> InOwnLanguage(const std::string& english)
{
    std::set<std::string> texts{english};
    if (Localization::CurLanguage() == Language::en) return texts;
    // "23H59M"
    if (english.find_first_not_of("0123456789DHMS") == english.npos) {
        std::string time;
        for (const char sign : english)
            time += std::isdigit(static_cast<uint8_t>(sign)) ? std::string(1, sign) : TimeUnit(sign);
        texts.insert(time);
    }
    // "EUR 0.99"
    std::string price = english;
    // Gives "EUR 0,99" where a comma is used. The English form stays in the set beside it.
    std::ranges::replace(price, '.', engine::DecimalPoint());
    texts.insert(price);
    // "Gunners (1)"
    if (const size_t count = english.find(" ("); count != english.npos)
        texts.insert(Translated(english.substr(0, count)) + english.substr(count));
    // "Belongs to: Windmills"
    if (const size_t colon = english.find(": "); colon != english.npos)
        texts.insert(Translated(english.substr(0, colon)) + ": " + Translated(english.substr(colon + 2)));
    EachEnglishText([&](const std::string& key, const std::string& format) {
        // " (capital)" goes behind a name.
        if (format.starts_with(' ') && english.ends_with(format))
            texts.insert(Translated(english.substr(0, english.size() - format.size())) + Localization::Get(key));
        auto filled = FilledIn(format, english);
        if (!filled) return;
        texts.insert(ui::Format(Localization::Get(key), *filled));
        for (ui::Argument& each : *filled)
            each = Translated(std::get<std::string>(each.value));
        // A value can be a word from the tables or a name that is the same in all languages, so
        // both ways are kept. Equal ones fall together in the set.
        texts.insert(ui::Format(Localization::Get(key), *filled));
    });
    std::set<std::string> read;
    for (const std::string& text : texts)
        read.insert(AsRead(text));
    return read;
}

std::string AsRead(std::string text)
{
    // U+2068 and U+2069 set a stretch apart in its writing direction. Nobody sees them, but a
    // comparison would fail on them.
    for (const char* mark : {"\u2068", "\u2069"})
        ReplaceAll(text, mark, "");
    return text;
}
