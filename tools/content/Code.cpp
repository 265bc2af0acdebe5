/*
 * Compares the string literals of C++ sources with the keys of texts, by scanning characters and
 * not by parsing. CheckTextsOfCode goes from code to texts: it reports literals given to certain
 * functions for which no csv file has a key. NamedIn goes from the code's literals to a test that
 * tells whether a given key may be used, also when the code puts it together from parts. Both read
 * the sources through SourcesIn and find a literal's end with EndOfLiteral.
 */
#include "tools/content/Code.h"

#include "engine/files/Files.h"
#include "tools/content/Texts.h"

#include <fmt/format.h>

#include <algorithm>
#include <set>
#include <string>
#include <vector>

namespace content {

namespace fs = std::filesystem;

namespace {

// Functions whose literal arguments are keys of texts.
constexpr std::string_view TakeKeys[] = {"Localization::Get(",
                                         "Localization::GetById(",
                                         "(UIWaitingEndType::",
                                         "ShowConnectionError(",
                                         "ReLoginForError(",
                                         "Confirm(",
                                         "Tell("};

size_t EndOfLiteral(std::string_view code, size_t quote)
{
    size_t end = quote + 1;
    // A backslash takes the next character along, so \" doesn't end the literal. Without a closing
    // quote the result is at or behind the end of the code, and callers have to cope with that.
    while (end < code.size() && code[end] != '"')
        end += code[end] == '\\' ? 2 : 1;
    return end;
}

// Literals that are an argument, or one side of a "?:", but no part of a longer text or of an inner call.
template <class Use>
void ForEachKey(std::string_view code, size_t begin, Use&& use)
{
    constexpr std::string_view Spaces = " \t\r\n";
    char before = '(';
    int depth = 0;
    // Starts inside the call's bracket at depth 0 and stops when that bracket closes, at -1.
    for (size_t at = begin; at < code.size() && depth >= 0; at++) {
        const char each = code[at];
        if (each == '(') depth++;
        if (each == ')') depth--;
        if (each == '"') {
            const size_t end = EndOfLiteral(code, at);
            // Limited to the last character, so that a literal with nothing behind it can still be
            // looked at.
            const size_t next = std::min(code.find_first_not_of(Spaces, end + 1), code.size() - 1);
            constexpr std::string_view Begins = "(,?:", Ends = "),:";
            // In Tell(ok ? "a" : "b" + x) "a" counts, between "?" and ":", but "b" doesn't, as "+"
            // follows. Neither do literals set side by side, as each has a quote for a neighbour.
            if (depth == 0 && Begins.find(before) != Begins.npos && Ends.find(code[next]) != Ends.npos)
                use(code.substr(at + 1, end - at - 1), at);
            at = end;
        }
        if (Spaces.find(each) == Spaces.npos) before = each;
    }
}

bool IsInComment(std::string_view code, size_t at)
{
    // In the first line nothing is found, and npos + 1 becomes 0, the start of the code.
    const size_t line = code.rfind('\n', at) + 1;
    return code.substr(line, at - line).find("//") != code.npos;
}

std::set<std::string, std::less<>> KeysIn(const fs::path& folder)
{
    std::set<std::string, std::less<>> keys;
    for (const auto& entry : fs::recursive_directory_iterator(folder / "texts")) {
        if (entry.path().extension() != ".csv") continue;
        for (const Text& text : TextsIn(engine::Files::Read(entry.path()).value_or("")))
            keys.insert(text.key);
    }
    return keys;
}

}

static std::vector<fs::path> SourcesIn(const fs::path& code)
{
    std::vector<fs::path> files;
    for (const auto& entry : fs::recursive_directory_iterator(code))
        if (entry.path().extension() == ".cpp" || entry.path().extension() == ".h") files.push_back(entry.path());
    // A directory is listed in no particular order; sorted, the faults come in the same order each
    // time.
    std::ranges::sort(files);
    return files;
}

void CheckTextsOfCode(const fs::path& code, const fs::path& folder, Faults& faults)
{
    const auto keys = KeysIn(folder);
    for (const fs::path& file : SourcesIn(code)) {
        const std::string text = engine::Files::Read(file).value_or("");
        for (std::string_view function : TakeKeys)
            for (size_t at = text.find(function); at != text.npos; at = text.find(function, at + 1)) {
                if (IsInComment(text, at)) continue;
                ForEachKey(text, at + function.size(), [&](std::string_view key, size_t place) {
                    if (key.empty() || keys.contains(key)) return;
                    // Counted up to the literal, not the call: arguments may stand some lines
                    // below.
                    const auto line = 1 + std::count(text.begin(), text.begin() + static_cast<ptrdiff_t>(place), '\n');
                    faults.Add(
                        file.string(), static_cast<int>(line),
                        fmt::format("there is no text {}: it needs a line \"{},...\" in content/texts", key, key));
                });
            }
    }
}

std::function<bool(std::string_view key)> NamedIn(const fs::path& code)
{
    constexpr size_t ShortestBeginning = 4;
    std::set<std::string, std::less<>> keys;
    std::vector<std::pair<std::string, std::string>> patterns;
    for (const fs::path& file : SourcesIn(code)) {
        const std::string text = engine::Files::Read(file).value_or("");
        // Goes on behind the closing quote, which would otherwise open the next literal. Comments
        // count here, unlike in CheckTextsOfCode.
        for (size_t at = text.find('"'); at < text.size(); at = text.find('"', EndOfLiteral(text, at) + 1)) {
            const std::string literal = text.substr(at + 1, EndOfLiteral(text, at) - at - 1);
            const size_t place = std::min(literal.find('{'), literal.size());
            // "shop_{}_title" becomes the pair "shop_" and "_title". "reward_" has no braces and
            // gives itself twice, which below means that any ending will do. Shorter beginnings
            // are left out, as they would match too many keys: "{}_title" begins with nothing.
            if (place >= ShortestBeginning && (place < literal.size() || literal.ends_with('_')))
                patterns.emplace_back(literal.substr(0, place), literal.substr(literal.rfind('}') + 1));
            keys.insert(literal);
            keys.insert(literal.substr(0, literal.find("_Second"))); // a menu's entry with a menu of its own
        }
    }
    // The sets are copied into the function, so it can outlive this call.
    return [keys, patterns](std::string_view key) {
        // A key with a number behind it also counts when the code has it without: "rank12" is
        // found by "rank".
        const std::string_view name = key.substr(0, key.find_last_not_of("0123456789") + 1);
        return keys.contains(key) || keys.contains(name) || std::ranges::any_of(patterns, [key](const auto& each) {
                   return key.starts_with(each.first) && (each.first == each.second || key.ends_with(each.second));
               });
    };
}

}
