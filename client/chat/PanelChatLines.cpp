/*
 * Keeps a short strip of the current channel's latest messages and opens the chat when it is
 * tapped. A received message only raises _hasNews, and the timer set in Start draws it later
 * through ShowNews, while a change of channel asks for a redraw at once. UpdateView rebuilds the
 * lines from what ChatManager keeps.
 */
#include "client/chat/PanelChatLines.h"

#include "client/chat/ChatEmojis.h"
#include "client/core/texts/Localization.h"

#include <algorithm>

PANEL(PanelChatLines, nodes(LineList));

void PanelChatLines::Start()
{
    const auto chat = ChatManager::Instance();
    chat->onReceiveMsg.Add(this, &PanelChatLines::OnReceiveMsg);
    ChatManager::Channels().onCurChannelChanged.Add(this, &PanelChatLines::OnCurChannelChanged);
    Panel->onClick.Add(this, [](ui::Event&) { ChatManager::Instance()->OpenChat(); });
    Every(1, 1, [this] { ShowNews(); });
    SkeinPanel::SetData();
    SetStart();
}

void PanelChatLines::OnReceiveMsg(int64_t channelId, const ChatManager::Messages&)
{
    // News of other channels is dropped, since UpdateView shows the current one only.
    if (channelId == ChatManager::Channels().CurChannelID()) _hasNews = true;
}

void PanelChatLines::OnCurChannelChanged(int64_t)
{
    TryUpdateView();
}

void PanelChatLines::ShowNews()
{
    if (std::exchange(_hasNews, false)) TryUpdateView();
}

void PanelChatLines::UpdateView()
{
    constexpr size_t Lines = 3; // as many fit
    const auto messages = ChatManager::Instance()->GetLatestMsg(ChatManager::Channels().CurChannelID(), Lines);
    Panel->SetVisible(!messages.empty());
    LineList->ReturnItems();
    for (const auto& message : messages) {
        const Ref<ui::Container> line = LineList->AddItem();
        const auto text = line->GetChild<ui::RichText>("text");
        text->SetGlyphs(ChatEmojis::Emojies(text->GetStyle().size));
        const ui::Marked words = ChatWords::Of(*message);
        const bool isOfSystem = ChatManager::IsOfSystem(*message);
        const std::string name = isOfSystem ? Localization::Get("CHAT_CHANNEL_SYSTEM") : message->_fromName;
        // A message without a sender's name shows its bare words, with no title around them.
        text->SetText(message->_fromName.empty()
                          ? words
                          : Localization::Rich(isOfSystem ? "chat_showtitle_system" : "chat_showtitle", {name, words}));
    }
    constexpr float Room = 140;
    // The list first takes the height of its lines and is then capped: 90 stays 90, while 170
    // becomes 140 and the rest is reached by scrolling.
    LineList->ResizeToFit();
    LineList->SetHeight(std::min(LineList->GetHeight(), Room));
    LineList->GetScroll()->ScrollToBottom();
}
