/*
 * Cuts a whole text into words on construction and then hands them out through the cursor `at`.
 * Each word remembers its line, from which Say and Fail build their messages. An empty last word
 * marks the end, so Next can be read there, while Take fails.
 */
#include "standin/text/Words.h"

#include <algorithm>
#include <stdexcept>

namespace standin {

static constexpr std::string_view Room = " \t\r\n,", Signs = "{}:", Quotes = "\"'";

// The text between two quotes; `at` is moved behind them.
static std::string Unquote(std::string_view text, size_t& at)
{
    const char quote = text[at++];
    std::string plain;
    for (; at < text.size() && text[at] != quote; ++at) {
        // \n becomes a line break; any other character behind a backslash stands for itself, so \"
        // doesn't end the text.
        const bool isEscaped = text[at] == '\\' && at + 1 < text.size();
        if (isEscaped) ++at;
        plain += isEscaped && text[at] == 'n' ? '\n' : text[at];
    }
    ++at;
    return plain;
}

Words::Words(std::string name, std::string_view text) : name(std::move(name))
{
    Read(text);
}

void Words::Read(std::string_view text)
{
    int line = 1;
    for (size_t at = 0; at < text.size();) {
        const char next = text[at];
        line += next == '\n';
        if (Room.find(next) != Room.npos) {
            ++at;
            continue;
        }
        if (next == '#') {
            at = std::min(text.find('\n', at), text.size());
            continue;
        }
        // An indented word doesn't start its line, since the character before it is a space or
        // tab.
        Word word{.line = line, .startsLine = at == 0 || text[at - 1] == '\n'};
        if (Quotes.find(next) != Quotes.npos) {
            word.isQuoted = true;
            word.text = Unquote(text, at);
            line += static_cast<int>(std::ranges::count(word.text, '\n'));
        } else {
            const size_t end = text.find_first_of(" \t\r\n,{}:\"", at);
            // A sign is a word by itself: "a:b" gives "a", ":" and "b". A # or ' inside a word
            // belongs to it, as both count only at its start.
            word.text = text.substr(at, Signs.find(next) != Signs.npos ? 1 : end - at);
            at += word.text.size();
        }
        words.push_back(std::move(word));
    }
    // It starts a line, so whoever reads up to the next line's start stops here too.
    words.push_back({.line = line, .startsLine = true});
}

std::string Words::Take()
{
    if (AtEnd()) Fail("something is missing at the end");
    return words[at++].text;
}

bool Words::TakeIf(std::string_view sign)
{
    // A quoted "{" is text and never matches a sign.
    if (AtEnd() || !Next().Is(sign)) return false;
    ++at;
    return true;
}

void Words::Expect(std::string_view sign)
{
    if (TakeIf(sign)) return;
    const std::string found = AtEnd() ? "the end" : Next().text;
    // Say names the line of the word before `at`, so the wrong word has to be passed first.
    if (!AtEnd()) ++at;
    Fail("there is " + found + " where " + std::string(sign) + " belongs");
}

std::string Words::Say(std::string_view what) const
{
    return name + ":" + std::to_string(words[at > 0 ? at - 1 : 0].line) + ": " + std::string(what);
}

void Words::Fail(std::string_view what) const
{
    throw std::runtime_error(Say(what));
}

}
