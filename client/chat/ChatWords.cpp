/*
 * Turns a received message into marked text for display. Of sends shared places and gang markings
 * through LinkToPlace, which checks their numbers against the battlefield table, and hands the
 * rest to WordsOf. There the text of system messages may be a key for Localization, while other
 * text is escaped except for links to medals. An empty result means that there is nothing to show.
 */
#include "client/chat/ChatWords.h"

#include "client/chat/ChatEmojis.h"
#include "client/chat/ChatManager.h"
#include "client/core/ConfigSets.h"
#include "client/core/texts/Localization.h"
#include "config/tables/Lists.h"
#include "config/tables/battlefield.h"
#include "config/tables/role.h"
#include "toolkit/widgets/RichText.h"

#include <fmt/format.h>

static std::string Link(const std::string& data, const std::string& text)
{
    // Only the text is escaped, so the data must be made of numbers and fixed words by the caller.
    return "[url=" + data + "]" + ui::RichText::Escape(text) + "[/url]";
}

// A player can show a medal. Its name comes from the table, whatever the sender calls it.
static std::string EscapeExceptMedals(const std::string& text)
{
    static constexpr std::string_view Begin = "[url=PanelMedalDetailMain=", End = "[/url]";
    std::string marked;
    size_t from = 0;
    for (size_t at; (at = text.find(Begin, from)) != text.npos;) {
        const size_t close = text.find(']', at), end = text.find(End, at);
        // An unfinished link stops the search, and all from there on is escaped by the last line,
        // later medals included.
        if (close == text.npos || end == text.npos || end < close) break;
        const size_t digits = at + Begin.size();
        const auto id = config::ReadInt(std::string_view(text).substr(digits, close - digits));
        const auto* medal = id ? Config<TLobbyAchievementMetal>().Get(*id) : nullptr;
        marked += ui::RichText::Escape(text.substr(from, at - from));
        // The id is written anew from the number that was read. For an unknown medal neither link
        // nor label remains.
        if (medal) marked += Link(fmt::format("PanelMedalDetailMain={}", *id), medal->name());
        from = end + End.size();
    }
    return marked + ui::RichText::Escape(text.substr(from));
}

// A shared place as a link, which carries its four numbers. Empty when it is none on a known battlefield.
static std::string LinkToPlace(const std::vector<std::string>& parts)
{
    if (parts.size() < 4) return "";
    std::string numbers;
    for (size_t i = 0; i < 4; i++) {
        const auto number = config::ReadInt(parts[i]);
        if (!number) return "";
        numbers += (i > 0 ? "," : "") + std::to_string(*number);
    }
    // The loop has shown that all four parts are numbers, so the second can be read again without
    // a check.
    const Battlefield* battlefield = Config<TBattlefield>().Get(*config::ReadInt(parts[1]));
    constexpr const char* NoBreak = "\u00A0";
    // The no-break space keeps the glyph on the same line as the beginning of the name.
    return battlefield ? ChatEmojis::ToText(ChatEmojis::Place) + NoBreak + Link(numbers, battlefield->name()) : "";
}

// What the servers say comes as a key, with names in it. Players mean what they write.
static ui::Marked WordsOf(const RecvMessageBean& message)
{
    const std::string& words = message._message;
    // The prefix counts only in a message of the system. A player who writes "##" gets it shown as
    // plain text.
    if (!ChatManager::IsOfSystem(message) || !(words.starts_with("##") || words.starts_with("@@")))
        return {EscapeExceptMedals(words)};
    // The switch belongs to Localization as a whole, so it must be turned off again before
    // anything else is parsed.
    Localization::SetTryParseConfigNoOne(true);
    ui::Marked news = Localization::TryParseRich(words);
    Localization::SetTryParseConfigNoOne(false);
    return news;
}

ui::Marked ChatWords::Of(const RecvMessageBean& message)
{
    if (message.msgType != Position && message.msgType != GangMarking) return WordsOf(message);
    const std::vector<std::string> parts = config::Split(message._message, ',');
    const ui::Marked place{LinkToPlace(parts)};
    if (place.text.empty()) return {};
    if (message.msgType == Position) return {Localization::Rich("CHAT_CONTENT_SHARE_POS").text + place.text};
    // The glyph is the fifth part, behind the four numbers of the place. Without one that reads as
    // a marking the whole message is empty.
    const char32_t marking = parts.size() > 4 ? ChatEmojis::ReadMarking(parts[4]) : 0;
    if (marking == 0) return {};
    return Localization::Rich("CHAT_CONTENT_SHARE_GANG_REARKING", {ChatEmojis::ToText(marking), place});
}
