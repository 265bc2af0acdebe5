/*
 * Edits a console command as plain text and keeps nothing between calls. Each function returns a
 * new string, so the caller must store the result. A command is the first word of the line; a
 * parameter is a name=value piece that ends at a space.
 */
#include "client/settings/console/CommandLine.h"

#include "engine/text/Trim.h"

#include <fmt/format.h>

#include <algorithm>
#include <sstream>
#include <vector>

std::string CommandLine::VerifyCustomQueryKey(const std::string& key)
{
    std::istringstream words(key);
    std::vector<std::string> parts;
    for (std::string word; words >> word;)
        parts.push_back(word);
    // One word comes back without its spaces and several are joined: "12 34" becomes "(12,34)".
    // Blank input gives an empty text.
    return parts.size() > 1 ? fmt::format("({})", fmt::join(parts, ",")) : fmt::format("{}", fmt::join(parts, ""));
}

std::string CommandLine::CustomCommandModifyCommand(const std::string& line, const std::string& word)
{
    static constexpr const char* Commands[] = {"values ", "modify ", "test_modify ", "tables ", "keys ", "search "};
    if (word.empty() || line.starts_with(word + " ")) return line;
    const bool hasCommand = std::ranges::any_of(Commands, [&](const char* each) { return line.starts_with(each); });
    // The old command goes but its space stays: "keys hero" with "values" becomes "values hero",
    // and so does a bare "hero".
    return word + (hasCommand ? line.substr(line.find(' ')) : " " + line);
}

std::string CommandLine::CustomCommandModifyParam(const std::string& line, const std::string& param)
{
    const size_t equals = param.find('=', 1);
    const std::string name(Trim(std::string_view(param).substr(0, equals)));
    if (name.empty()) return line;
    const std::string value(equals == param.npos ? std::string_view()
                                                 : Trim(std::string_view(param).substr(equals + 1)));

    std::string changed = line;
    bool isThere = false;
    for (size_t at = 0; (at = changed.find(name + "=", at)) != changed.npos;) {
        // Keeps "id=" from matching the tail of "uid=", where a letter stands before it.
        const bool isWord = at == 0 || !(std::isalnum(static_cast<uint8_t>(changed[at - 1])) || changed[at - 1] == '_');
        at += name.size() + 1;
        if (!isWord) continue;
        isThere = true;
        const size_t end = std::min(changed.find(' ', at), changed.size());
        if (!value.empty()) changed.replace(at, end - at, value);
    }
    if (isThere) return changed;
    if (!changed.empty() && changed.back() != ' ') changed += ' ';
    return changed + name + "=" + value;
}

std::string CommandLine::GetShowText(const std::string& text)
{
    constexpr int Most = 102400;
    // Bytes of the form 10xxxxxx continue a UTF-8 character and are not counted, so the cut falls
    // between characters.
    int characters = 0;
    for (size_t at = 0; at < text.size(); at++)
        if ((text[at] & 0xC0) != 0x80 && ++characters > Most)
            return text.substr(0, at) + "... (太长了，请用copy命令，复制到其他文本编辑器中)";
    return text;
}
