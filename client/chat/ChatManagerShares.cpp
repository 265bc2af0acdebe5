// Places that players show each other, and how messages read.

#include "client/chat/ChatEmojis.h"
#include "client/chat/ChatManager.h"
#include "client/core/ConfigSets.h"
#include "client/core/Session.h"
#include "client/core/texts/Localization.h"
#include "config/tables/Lists.h"
#include "config/tables/battlefield.h"
#include "config/tables/role.h"
#include "toolkit/widgets/RichText.h"

#include <fmt/format.h>

// The four numbers go out separated by commas, as in "3,12,100,250", and ReadPlace takes them
// apart by position, so their order must stay the same on both sides. The second one serves there
// as the key into the battlefield table. Session::EnterBattleData has to be set before this is
// called.
void ChatManager::SharePosition(int64_t channelId, int32_t posX, int32_t posY, const std::string& toRoleName)
{
    const auto& battle = *Session::EnterBattleData;
    SendChatMsg(channelId, toRoleName, Position, fmt::format("{},{},{},{}", battle.id, battle.battleId, posX, posY),
                false);
}

void ChatManager::ShareGangMarking(int64_t channelId, int32_t posX, int32_t posY, int32_t id)
{
    const BattlefieldMarking* marking = Config<TBattlefieldMarking>().Get(id);
    const char32_t glyph = marking ? ChatEmojis::EmojieNames(marking->icon()) : 0;
    // Without a known marking or a glyph for its icon nothing is sent, since HandleMessage shows a
    // gang marking only when its fifth part can be read as one.
    if (glyph == 0) return;
    const auto& battle = *Session::EnterBattleData;
    SendChatMsg(channelId, "", GangMarking,
                fmt::format("{},{},{},{},{}", battle.id, battle.battleId, posX, posY, ChatEmojis::ToText(glyph)),
                false);
}

// The numbers of a shared place, as they go into its link. Empty when it is none on a known battlefield.
static std::string ReadPlace(const std::vector<std::string>& parts, std::string& battlefieldName)
{
    // More than four parts are fine: a gang marking has its glyph in the fifth, which
    // HandleMessage reads itself.
    if (parts.size() < 4) return "";
    std::string link;
    for (size_t i = 0; i < 4; i++) {
        const auto number = config::ReadInt(parts[i]);
        if (!number) return "";
        // The link is put together from the numbers that were read, not from the sender's text, so
        // no bracket in a part can end up in the markup.
        link += (i > 0 ? "," : "") + std::to_string(*number);
    }
    // The loop has already read this part as a number, so the result can be used without another
    // check.
    const Battlefield* battlefield = Config<TBattlefield>().Get(*config::ReadInt(parts[1]));
    if (!battlefield) return "";
    battlefieldName = battlefield->name();
    return link;
}

static std::string Link(const std::string& data, const std::string& text)
{
    // Only the text is escaped. The data goes in as it is, so callers must build it from numbers
    // and fixed words.
    return "[url=" + data + "]" + ui::RichText::Escape(text) + "[/url]";
}

// A player can show a medal. Its name comes from the table, whatever the sender calls it.
static std::string EscapeExceptMedals(const std::string& text)
{
    static constexpr std::string_view Begin = "[url=PanelMedalDetailMain=", End = "[/url]";
    std::string marked;
    size_t from = 0;
    // Each round escapes what stands before a medal, adds the medal's link and goes on behind its
    // end mark. In "hi [url=PanelMedalDetailMain=7]x[/url]!" the "hi " is escaped, x gives way to
    // the name of medal 7, and "!" is left for the last line.
    for (size_t at; (at = text.find(Begin, from)) != text.npos;) {
        const size_t close = text.find(']', at), end = text.find(End, at);
        // A link that is cut short ends the search, and the rest is shown as plain text. When the
        // first "]" is the one inside "[/url]", the opening mark was not closed, and end is less
        // than close.
        if (close == text.npos || end == text.npos || end < close) break;
        const size_t digits = at + Begin.size();
        const auto id = config::ReadInt(std::string_view(text).substr(digits, close - digits));
        const auto* medal = id ? Config<TLobbyAchievementMetal>().Get(*id) : nullptr;
        marked += ui::RichText::Escape(text.substr(from, at - from));
        // A medal that the table doesn't know vanishes together with its label.
        if (medal) marked += Link(fmt::format("PanelMedalDetailMain={}", *id), medal->name());
        from = end + End.size();
    }
    return marked + ui::RichText::Escape(text.substr(from));
}

void ChatManager::HandleMessage(const RecvMessageBean& data, ui::RichText& field)
{
    field.SetText(""); // a row may have shown somebody else's words before
    if (data.msgType != Position && data.msgType != GangMarking)
        return field.SetText(EscapeExceptMedals(data._message));

    const std::vector<std::string> parts = config::Split(data._message, ',');
    std::string battlefield;
    const std::string link = ReadPlace(parts, battlefield);
    if (link.empty()) return;
    const ui::Marked place{ChatEmojis::ToText(ChatEmojis::Place) + Link(link, battlefield)};
    if (data.msgType == Position)
        return field.SetText(ui::RichText::Escape(Localization::Get("CHAT_CONTENT_SHARE_POS")) + place.text);
    // A glyph that is no marking gives 0, and the row then stays empty.
    const char32_t marking = parts.size() > 4 ? ChatEmojis::ReadMarking(parts[4]) : 0;
    if (marking != 0)
        field.SetText(ui::RichText::Format(Localization::Get("CHAT_CONTENT_SHARE_GANG_REARKING"),
                                           {ChatEmojis::ToText(marking), place}));
}
