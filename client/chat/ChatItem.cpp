/*
 * Fills a chat row with its sender, age and words, and answers long presses and taps on links.
 * ShowSender and ShowWords read the message in _data, which has to be set before they run. Both
 * unpack the sender's head text for the chat bubble: one shows its picture, the other takes its
 * text colour. Links lead either to a place in the current battle or to a medal's panel.
 */
#include "client/chat/ChatItem.h"

#include "client/chat/ChatEmojis.h"
#include "client/chat/ChatManager.h"
#include "client/chat/PanelChat.h"
#include "client/core/ConfigSets.h"
#include "client/core/Session.h"
#include "client/core/texts/Localization.h"
#include "client/core/time/ServerClock.h"
#include "client/session/battlefield/BattleScene.h"
#include "client/ui/PlayerState.h"
#include "client/ui/Utility.h"
#include "client/ui/boxes/Confirm.h"
#include "client/ui/panels/ShowIcon.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/panels/UIManager.h"
#include "client/ui/people/PanelGangFlag.h"
#include "config/tables/Lists.h"
#include "config/tables/role.h"
#include "config/tables/settings.h"
#include "protocol/messages/common/map.h"
#include "toolkit/design/Format.h"

#include <fmt/format.h>

void ChatItem::Start()
{
    constexpr float CopySeconds = 1;
    Message->SetGlyphs(ChatEmojis::Emojies());
    Message->onLink.Add(this, &ChatItem::OnLinkClick);
    Panel->longPressSeconds = CopySeconds;
    Panel->onLongPress.Add(this, &ChatItem::OnLongPress);
    SetStart();
}

void ChatItem::OnLongPress(ui::Event& event)
{
    if (event.phase != ui::Event::Phase::End || event.clicks == 0) return;
    // Copies the message itself, without the colour tags that ShowWords adds.
    Utility::CopyToClipborad(_data->_message);
    Tell("PanelGiftCode_CopyOK");
}

// --- Who wrote it

// Icon, frame and chat bubble of the head that a message carries.
struct Head {
    std::string icon;
    int32_t frame = 0, bubble = 0;

    explicit Head(const std::string& text)
    {
        // The order is icon, frame, bubble: "12#3#7" gives icon 12, frame 3 and bubble 7. A
        // missing or unreadable number becomes 0.
        const std::vector<std::string> parts = config::Split(text, '#');
        icon = parts[0];
        if (parts.size() > 1) frame = config::ReadInt(parts[1]).value_or(0);
        if (parts.size() > 2) bubble = config::ReadInt(parts[2]).value_or(0);
    }
};

void ChatItem::ShowSender()
{
    const Head head(_data->_fromHead);
    SkeinTools::LoadCharacterIcon(Avatar, head.icon, head.frame);
    const Chatbox* box = UIManager::GetChatboxConfigByGoodsId(head.bubble);
    ShowIcon(MsgBgLoader, box ? box->bgImg() : "");
    SetPage("Bubble", box != nullptr);

    RoleName->SetText(_data->_fromName);
    // The alliance shows only for messages with roomId 0. Both outcomes set the page and the name,
    // so a reused row doesn't keep the name of its last alliance.
    const bool hasGang = _data->fromGangId > 0 && _data->roomId == 0;
    SetPage("League_IsShow", hasGang);
    GangName->SetText(hasGang ? _data->_fromGangName : "");
    if (hasGang)
        SkeinManager::CreateGLoaderObject<PanelGangFlag>(GangFlag)->SetData(
            {._gangIcon = _data->_fromGangBadge, .flagLevel = _data->fromGangFlagLevel});
    UpdateChatMedalView(MedalList, _data->fromMedals);
    RefreshTime(*_data, SendTime);
}

void ChatItem::ShowWords(const ui::Marked& words)
{
    const Chatbox* box = UIManager::GetChatboxConfigByGoodsId(Head(_data->_fromHead).bubble);
    Message->SetText(box ? ui::RichText::Format("[color=#{0}]{1}[/color]", {box->textColor(), words}) : words);
}

// Each place has a medal, or none.
void ChatItem::UpdateChatMedalView(const Ref<ui::List>& medalList, const Map<int32_t, int32_t>& medals)
{
    medalList->ReturnItems();
    // A medal id without a row in the table adds no item.
    for (const auto& [place, medal] : medals)
        if (const auto* row = Config<TLobbyAchievementMetal>().Get(medal)) ShowIcon(medalList->AddItem(), row->icon());
}

void ChatItem::RefreshTime(const RecvMessageBean& bean, const Ref<ui::Text>& timeLabel)
{
    // Times are in milliseconds, and the divisions drop the rest. An age of 93,780,000 ms is 1563
    // minutes, 26 hours and 1 day, shown as 1 day and 2 hours. Under a minute the text stays
    // empty.
    const int64_t minutes = (ServerClock::Now() - bean.createTime) / 60000;
    const int64_t hours = minutes / 60, days = hours / 24;
    std::string text;
    if (days > 0)
        text = ui::Format(Localization::Get("CHAT_TIME_DETAL_DAY"), {days, hours % 24});
    else if (hours > 0)
        text = ui::Format(Localization::Get("CHAT_TIME_DETAL_HOUR"), {hours, minutes % 60});
    else if (minutes > 0)
        text = ui::Format(Localization::Get("CHAT_TIME_DETAL_MINUTE"), {minutes});
    timeLabel->SetText(text);
}

// --- Links

static void ShowPlace(const std::vector<std::string>& place)
{
    // The parts are the battle, one that isn't read, x and y. OnLinkClick makes sure that there
    // are at least four.
    const auto battle = config::ReadInt(place[0]), x = config::ReadInt(place.at(2)), y = config::ReadInt(place.at(3));
    if (!GameUtils::IsInBattle()) return Tell("CHAT_POS_ERR_NOT_IN_BATTLE");
    // A battle number that can't be read is an empty optional, which equals no id, so it ends here
    // too.
    if (battle != Session::EnterBattleData->id) return Tell("CHAT_POS_ERR_DIFFERENT_BATTLE");
    if (!x || !y) return;
    const Vector2D target{static_cast<float>(UIManager::UIPosToLogicPos(*x)),
                          static_cast<float>(UIManager::UIPosToLogicPos(*y))};
    BattleScene::Current().LookAtLogicPos(target);
    if (const auto chat = PanelChat::Instance()) chat->CloseChat();
}

void ChatItem::OnLinkClick(ui::Event& event)
{
    const std::vector<std::string> place = config::Split(event.data, ',');
    if (place.size() > 3) return ShowPlace(place);
    const std::vector<std::string> parts = config::Split(event.data, '=');
    const auto medal = parts.size() == 2 ? config::ReadInt(parts[1]) : std::nullopt;
    // Only this one panel name is accepted: "PanelMedalDetailMain=12" opens it with 12, while
    // another name does nothing.
    if (medal && parts[0] == "PanelMedalDetailMain") UIManager::Instance()->OpenPanel(parts[0], *medal);
}
