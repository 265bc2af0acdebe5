/*
 * Runs the chat window: channel tabs, the message list of the open channel, the input box and the
 * buttons for groups. ShowChannel is the centre: a clicked tab, a change in ChatManager's channels
 * and the start of the panel all lead to it, and it redraws messages, tabs and options. Messages
 * are read from ChatManager, and an arriving one only triggers UpdateMessageList. The written text
 * lives in ChatManager's SavedInput, so it outlasts the panel, while _sendMessage holds a hidden
 * text to be sent in its place.
 */
#include "client/chat/PanelChat.h"

#include "client/chat/ChatEmojis.h"
#include "client/chat/PanelChatMyItem.h"
#include "client/chat/PanelChatOtherItem.h"
#include "client/chat/PanelChatSystemItem.h"
#include "client/chat/groups/PanelChatGroupMessageBox.h"
#include "client/chat/groups/PanelChatOptionMenu.h"
#include "client/core/texts/Localization.h"
#include "client/session/battlefield/BattleScene.h"
#include "client/ui/PlayerState.h"
#include "client/ui/boxes/Confirm.h"
#include "client/ui/panels/SkeinManager.h"
#include "client/ui/panels/UIManager.h"
#include "engine/text/Isolate.h"
#include "protocol/messages/common/map.h"

#include <fmt/format.h>

#include <algorithm>

PANEL(PanelChat, nodes(TabCom, OptionMenu, TabList, MessageList, EmojiList, Input, GEmojiBg, GroupName, GroupNum),
      clicks(OnSendBtnClick, OnSharePositionClick, OnCreateGroupClick, OnOptionClick, OnShowLastMessageClick,
             OnDeleteGroupClick, OnEmotionClick, OnCloseClick),
      controllers(GroupNum_IsShow, Setting_IsShow, Emotion_IsShow, Manage_IsShow, Delete_IsShow, isShowSharePos, Empty,
                  Connecting));

static Ref<PanelChat> instance;

Ref<PanelChat> PanelChat::Instance()
{
    return instance;
}

void PanelChat::OnCreate()
{
    instance = this;
    ChatChannels& channels = ChatManager::Channels();
    channels.onChannelsChanged.Add(this, &PanelChat::TryUpdateView);
    channels.onCurChannelChanged.Add(this, &PanelChat::OnChatManagerChangedChannel);
    channels.onHasNewChanged.Add(this, &PanelChat::OnHasNewChanged);
    ChatManager::Instance()->onReceiveMsg.Add(this, &PanelChat::OnReceiveMsg);
    ChatManager::Instance()->onConnectionChanged.Add(this, &PanelChat::ShowConnection);
    if (GameUtils::IsInLobby()) GameUtils::SynPlayerGem();
}

void PanelChat::SetData(std::function<void()> onCloseClick, const std::string& message, const std::string& sendMessage)
{
    // Without a message the player's unsent text comes back. A given sendMessage is what will
    // really be sent, while the box shows message.
    Write(message.empty() ? ChatManager::Instance()->SavedInput : message, sendMessage);
    if (onCloseClick) _onCloseClick = std::move(onCloseClick);
    SkeinPanel::SetData();
}

void PanelChat::Start()
{
    ChatEmojis::OfferFaces(EmojiList, Input, [this] { SetPage("Emotion_IsShow", "off"); });
    GEmojiBg->onClick.Add(this, &PanelChat::DoEmojiBgClick);
    Input->onChange.Add(this, &PanelChat::OnInputChange);
    Input->onSubmit.Add(this, &PanelChat::OnSendBtnClick);
    Input->SetGlyphs(ChatEmojis::Emojies());
    _panelChatOptionMenu = SkeinManager::AddComponentScript<PanelChatOptionMenu>(OptionMenu);
    TabList->SetPages(TabCom->GetController("tab"));
    TabCom->GetController("tab")->onChange.Add(this, &PanelChat::OnTabChanged);
    // The event only tells of later changes, so the present state is read once here.
    ShowConnection();
    SetStart();
    // Handlers that ask IsStart have passed over earlier events, so the current channel is drawn
    // from ChatManager now.
    ShowChannel(ChatManager::Channels().CurChannelID());
}

// The window stays free: it can be read, and closed.
void PanelChat::ShowConnection()
{
    SetPage("Connecting", ChatManager::Instance()->IsConnecting());
}

void PanelChat::UpdateView()
{
    UpdateTab();
    SetPage("isShowSharePos", GameUtils::IsInBattle());
}

void PanelChat::CloseChat()
{
    // The callback is taken out of its field before it runs, so it runs once even if it leads back
    // to CloseChat.
    if (_onCloseClick) std::exchange(_onCloseClick, {})();
    Close();
}

// --- Channels

static std::string GetTitle(const ChannelInfoBean& channel)
{
    const std::string name = ChatManager::Channels().GetTabName(channel.channelId);
    return channel.chanelType == CHAT_CHANNEL_SMALL_GROUP
               ? fmt::format("{}({})", engine::Isolate(name), channel.members.size())
               : name;
}

// The same channels keep their buttons.
void PanelChat::UpdateTab()
{
    _channels = ChatManager::Channels().GetSortChannelInfoList();
    const Ref<ui::Controller> tab = TabCom->GetController("tab");
    const int count = static_cast<int>(_channels.size());
    // Button i, page i and _channels[i] belong together: OnTabChanged and UpdateRed rely on it.
    // Only the difference in number is added or removed, and then all buttons are filled anew.
    while (TabList->CountChildren() > count)
        TabList->ReturnItem(TabList->GetChild(TabList->CountChildren() - 1));
    while (TabList->CountChildren() < count)
        TabList->AddItem();
    while (tab->CountPages() > count)
        tab->RemovePage(tab->CountPages() - 1);
    while (tab->CountPages() < count)
        tab->AddPage(std::to_string(tab->CountPages()));

    const auto current =
        std::ranges::find(_channels, _curChatChannelId, [](const auto& each) { return each->channelId; });
    // When the open channel is no longer in the list, -1 leaves no tab selected.
    const int selected = current == _channels.end() ? -1 : static_cast<int>(current - _channels.begin());
    for (int i = 0; i < count; i++) {
        const auto button = TabList->GetChild(i).As<ui::Button>();
        button->SetName(std::to_string(i));
        button->SetText(GetTitle(*_channels[i]));
        // The channel type is used directly as a page index, so the pages of Kind must stand in
        // the order of the enum's values.
        button->GetController("Kind")->SetSelectedIndex(_channels[i]->chanelType);
    }
    // Silently, because the change event would call OnTabChanged, which calls ShowChannel and so
    // comes back here.
    tab->SetSelectedIndexSilently(selected);
    TabList->SetSelectedIndex(selected);
    UpdateRed();
    UpdateOptionsView();
}

void PanelChat::UpdateRed()
{
    const auto& news = ChatManager::Channels().HasNewMsg();
    // Both bounds are needed, as the buttons and _channels may differ in number when this is
    // called from outside UpdateTab.
    for (int i = 0; i < TabList->CountChildren() && i < static_cast<int>(_channels.size()); i++) {
        const auto mark = news.find(_channels[i]->channelId);
        const bool isNew = mark != news.end() && mark->second;
        TabList->GetChild(i).As<ui::Container>()->GetController("Red_IsShow")->SetSelectedIndex(isNew);
    }
}

void PanelChat::OnTabChanged(ui::Event&)
{
    const int index = TabCom->GetController("tab")->GetSelectedIndex();
    if (index < 0 || index >= static_cast<int>(_channels.size())) return;
    // Copied out of the list, because ShowChannel runs UpdateTab, which replaces _channels.
    const auto channel = _channels[index];
    ShowChannel(channel->channelId);
    const bool isOfGang = channel->chanelType == CHAT_CHANNEL_GANG || channel->chanelType == CHAT_CHANNEL_GANG2;
    // The gang channel is opened all the same; the dialog is offered on top to a player without a
    // gang.
    if (isOfGang && ChatManager::GetGangID() < 1) UIManager::Instance()->OpenPanel("PanelJoinGangDialog");
}

void PanelChat::ShowChannel(int64_t channelId)
{
    // -1 stands for no channel, and the view stays as it was.
    if (channelId == -1) return;
    SetPage("Manage_IsShow", "off");
    // Set before ChatManager is told: if that raises onCurChannelChanged,
    // OnChatManagerChangedChannel sees the same id and doesn't call this again.
    _curChatChannelId = channelId;
    ChatManager::Channels().SetCurChannelID(channelId);
    UpdateMessageList(MessageList, channelId);
    SetPage("Empty", MessageList->CountChildren() == 0);
    UpdateTab();
}

void PanelChat::OnChatManagerChangedChannel(int64_t channelId)
{
    if (IsStart() && channelId != _curChatChannelId) ShowChannel(channelId);
}

void PanelChat::UpdateOptionsView()
{
    const auto channel = ChatManager::Channels().GetChannel(_curChatChannelId);
    // End stands in for a missing channel. It equals neither of the kinds below, so the buttons
    // are hidden and the name is emptied.
    const ChatChannel kind = channel ? channel->chanelType : ChatChannel::End;
    const bool isGroup = kind == CHAT_CHANNEL_SMALL_GROUP;
    SetPage("Delete_IsShow", kind == CHAT_CHANNEL_PRIVATE);
    SetPage("GroupNum_IsShow", isGroup);
    SetPage("Setting_IsShow", isGroup);
    GroupName->SetText(channel ? GetTitle(*channel) : "");
    if (!isGroup) return;
    GroupNum->SetText(std::to_string(channel->members.size()));
}

// --- Messages

namespace {

// What a list shows, with the list itself.
struct Rows {
    int64_t channel = 0;
    ChatManager::Messages shown;
    bool follows = true; // the newest message stays in sight
    Routine scrolling;
};

}

static void AddRow(const Ref<ui::List>& list, int64_t channelId, const Shared<RecvMessageBean>& message)
{
    // The system comes first, so in the system channel even an own message gets a system row.
    if (ChatManager::IsOfSystem(*message) || channelId == ChatChannels::SYSTEM_CHANNEL_ID)
        SkeinManager::GListAddItemFromPool<PanelChatSystemItem>(list)->SetData(message);
    else if (ChatManager::IsOwn(*message))
        SkeinManager::GListAddItemFromPool<PanelChatMyItem>(list)->SetData(message);
    else
        SkeinManager::GListAddItemFromPool<PanelChatOtherItem>(list)->SetData(message);
}

// New rows have their height a frame later.
static Routine ScrollToEnd(Ref<ui::List> list)
{
    co_await Frames(2);
    // In those two frames the list may have gone, or the player may have begun to drag it, and
    // then it must not be pulled away.
    if (list && list->GetScroll() && !list->GetScroll()->IsDragged()) list->GetScroll()->ScrollToBottom();
}

// Brings the rows in line with the stored messages while keeping those that still fit. What is
// shown is remembered in the list's own data, so row i always belongs to message i of rows.shown.
// Rows behind the first difference are returned and made anew.
void PanelChat::UpdateMessageList(const Ref<ui::List>& list, int64_t channelId)
{
    const ChatManager::Messages& messages = ChatManager::Instance()->GetChannelData(channelId);
    // A list that is new or showed another channel starts from nothing, so no row of the old
    // channel can be taken for a match.
    if (!list->data.has_value() || std::any_cast<Rows>(&list->data)->channel != channelId) {
        list->ReturnItems();
        list->data = Rows{.channel = channelId};
    }
    Rows& rows = *std::any_cast<Rows>(&list->data);
    const ui::Scroll& scroll = *list->GetScroll();
    // While a scroll is still due, the list isn't at its end yet although it should be, so the
    // earlier answer holds. Otherwise a second message within those frames would stop the list
    // from following.
    if (!rows.scrolling.IsRunning()) rows.follows = scroll.IsAtBottom() || !scroll.CanMove(1);
    // With A, B, C shown and A, B, D, E stored this is 2: the row of C is returned, and D and E
    // are added. When the store has dropped its oldest messages, the first entry already differs
    // and all rows are rebuilt.
    const auto same = std::ranges::mismatch(rows.shown, messages).in1 - rows.shown.begin();
    while (list->CountChildren() > same)
        list->ReturnItem(list->GetChild(list->CountChildren() - 1));
    for (auto i = same; i < std::ssize(messages); i++)
        AddRow(list, channelId, messages[i]);
    // An own message brings the list down even if the player was reading further up. Since same is
    // less than the size, there is a last message to look at.
    const bool isOwnNew = same < std::ssize(messages) && ChatManager::IsOwn(*messages.back());
    rows.shown = messages;
    if (rows.follows || isOwnNew) {
        // The wait starts again, so that it covers the rows just added.
        rows.scrolling.Stop();
        rows.scrolling = list->StartRoutine(ScrollToEnd(list));
    }
}

void PanelChat::OnReceiveMsg(int64_t channelId, const ChatManager::Messages&)
{
    // Messages of other channels need nothing here: ShowChannel reads them from ChatManager when
    // their tab is opened.
    if (!IsStart() || channelId != _curChatChannelId) return;
    UpdateMessageList(MessageList, channelId);
    SetPage("Empty", MessageList->CountChildren() == 0);
}

// --- Input

// A hidden text travels with what the player writes around the shown one, and is dropped once that is broken.
void PanelChat::OnInputChange(ui::Event&)
{
    // A reference to the saved text, which still holds what the box showed before this change. It
    // is overwritten only at the end, after the comparison.
    std::string& shown = ChatManager::Instance()->SavedInput;
    const std::string text = Input->GetText();
    const size_t kept = shown.empty() ? text.npos : text.find(shown);
    // With "map" shown, "XY" hidden and "see map now" in the box, the hidden text becomes "see XY
    // now". The whole earlier text must be found again, so only additions before or behind it keep
    // the hidden text; deleting a single letter drops it.
    if (_sendMessage.empty() || kept == text.npos)
        _sendMessage.clear();
    else
        _sendMessage = std::string(text).replace(kept, shown.size(), _sendMessage);
    shown = text;
}

void PanelChat::OnSendBtnClick(ui::Event&)
{
    UIManager::Instance()->OfferInput(); // whoever has a keyboard writes on
    const std::string text = Input->GetText();
    if (text.empty()) return;
    const auto chat = ChatManager::Instance();
    // Texts with these beginnings are not sent to the channel; the box is just emptied.
    if (!text.starts_with("/debug") && !text.starts_with("/dl")) {
        // On a refusal here, or a failed send below, the text stays in the box and can be sent
        // again.
        if (!chat->CanSendMsgNow(text)) return Tell("CHAT_SEND_INTERVAL_ERR");
        const std::string& content = _sendMessage.empty() ? text : _sendMessage;
        if (!chat->SendChatMsg(_curChatChannelId, "", Normal, content, true)) return;
        // The shown text is remembered, not the hidden one, so bringing it back later sends just
        // what can be read.
        chat->LastInput = text;
    }
    Write("");
}

void PanelChat::Write(const std::string& text, const std::string& hidden)
{
    // SavedInput is assigned before the box changes, so if OnInputChange is called it finds both
    // alike. The hidden text is set last, so that nothing the handler does to it remains.
    Input->SetText(ChatManager::Instance()->SavedInput = text);
    _sendMessage = hidden;
}

void PanelChat::OnShowLastMessageClick(ui::Event&)
{
    if (const auto& last = ChatManager::Instance()->LastInput; !last.empty()) Write(last);
}

void PanelChat::OnSharePositionClick(ui::Event&)
{
    if (!GameUtils::IsInBattle()) return;
    // The lobby channel takes no positions, and the player is told so.
    if (ChatManager::Channels().CheckChannelType(CHAT_CHANNEL_LOBBY, _curChatChannelId))
        return Tell("CHAT_SHARE_POSITION_ERR_1");
    const auto [x, y] = UIManager::LogicPosToUIPos(BattleScene::Current().GetViewParam().target);
    ChatManager::Instance()->SharePosition(_curChatChannelId, x, y);
}

// --- Groups

void PanelChat::OnCreateGroupClick(ui::Event&)
{
    UIManager::Instance()->AddPopupPanel<PanelChatGroupMessageBox>()->SetData(
        nullptr, PanelChatGroupMessageBox::MessageBoxType::Create);
}

void PanelChat::OnOptionClick(ui::Event&)
{
    const auto channel = ChatManager::Channels().GetChannel(_curChatChannelId);
    if (!channel) return;
    _panelChatOptionMenu->SetData(channel, Panel->GetController("Manage_IsShow"));
    // The menu has its channel by now. Page 0 means closed, so a second click closes it again.
    SetPage("Manage_IsShow", Panel->GetController("Manage_IsShow")->GetSelectedIndex() == 0);
}

void PanelChat::AskToQuit(int64_t channelId, const char* title)
{
    const auto channel = ChatManager::Channels().GetChannel(channelId);
    if (!channel) return;
    // A private chat has its own question. In other channels the one who manages it is asked
    // differently from the members.
    const char* question = channel->chanelType == CHAT_CHANNEL_PRIVATE ? "Chat_Quit_Tip3"
                           : channel->manageID == Session::RoleId()    ? "Chat_Quit_Tip1"
                                                                       : "Chat_Quit_Tip2";
    const auto chat = ChatManager::Instance();
    // The answer holds the chat manager and the channel id, not this panel, so it still works when
    // the panel has closed or shows another channel.
    Confirm(chat.Get(), title, Localization::Rich(question), [chat, channelId] { chat->LeaveChannel(channelId); });
}

void PanelChat::OnDeleteGroupClick(ui::Event&)
{
    AskToQuit(_curChatChannelId);
}
