/*
 * Compares the English texts with those of the other languages, which stand in a subfolder named
 * after the language. Both sides are cut up by TextsIn and matched by key; a missing text gives a
 * warning, different placeholders give a fault.
 */
#include "tools/content/Translations.h"

#include "tools/content/Bundles.h"
#include "tools/content/Data.h"
#include "tools/content/Texts.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <map>
#include <set>
#include <string>
#include <vector>

namespace content {

namespace fs = std::filesystem;

namespace {

// "0" of {0:N0}, "name" of {name=none}. The form of a word beside a number, {0|one=...}, is a language's own affair.
std::set<std::string_view> PlaceholdersOf(std::string_view text)
{
    // A set, so a translation may change the order of placeholders or repeat one. The names point
    // into `text`, which must outlive them.
    std::set<std::string_view> names;
    for (size_t begin = text.find('{'); begin != text.npos; begin = text.find('{', begin + 1)) {
        const std::string_view inside = text.substr(begin + 1, text.find('}', begin) - begin - 1);
        const size_t end = std::min(inside.find_first_of(":=|"), inside.size());
        if (end == inside.size() || inside[end] != '|') names.insert(inside.substr(0, end));
    }
    return names;
}

void CheckFile(const fs::path& folder, const std::string& file, Faults& faults)
{
    const std::vector<Text> texts = TextsIn(ReadFile(folder / file));
    // By line of the English file, so that a text gives one warning with all languages that lack
    // it, not one for each.
    std::map<int, std::vector<std::string_view>> lacking;
    for (const std::string_view language : Languages) {
        if (language == "en") continue;
        const fs::path own = folder / fs::path(file).parent_path() / language / fs::path(file).filename();
        std::map<std::string, Text> theirs;
        // Without a file of its own, the language lacks each of these texts.
        if (fs::exists(own))
            for (const Text& text : TextsIn(ReadFile(own)))
                theirs[text.key] = text;
        for (const Text& text : texts) {
            const auto found = theirs.find(text.key);
            if (found == theirs.end())
                lacking[text.line].push_back(language);
            else if (PlaceholdersOf(found->second.shown) != PlaceholdersOf(text.shown))
                faults.Add(fs::relative(own, folder).generic_string(), found->second.line,
                           fmt::format("{} has other placeholders than in English", text.key));
        }
    }
    for (const auto& [line, languages] : lacking)
        faults.Warn(file, line, fmt::format("this text is missing in {}", fmt::join(languages, ", ")));
}

}

void CheckTranslations(const fs::path& folder, Faults& faults)
{
    // Not recursive: the folders in here are those of the languages, and CheckFile finds them by
    // itself.
    for (const char* texts : {"texts", "maps/texts"})
        if (fs::exists(folder / texts))
            for (const auto& entry : fs::directory_iterator(folder / texts))
                if (entry.path().extension() == ".csv")
                    CheckFile(folder, (fs::path(texts) / entry.path().filename()).generic_string(), faults);
}

}
