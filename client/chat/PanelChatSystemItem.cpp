/*
 * Shows a message from the game with its time, and sends taps on links to ChatItem's shared
 * handler.
 */
#include "client/chat/PanelChatSystemItem.h"

#include "client/chat/ChatEmojis.h"
#include "client/chat/ChatItem.h"
#include "client/chat/ChatWords.h"

PANEL(PanelChatSystemItem, nodes(Message, SendTime));

void PanelChatSystemItem::SetData(const Shared<RecvMessageBean>& bean)
{
    _bean = bean;
    SkeinPanel::SetData();
}

void PanelChatSystemItem::Start()
{
    // The emojis are fetched for the size of this text, before any message is set.
    Message->SetGlyphs(ChatEmojis::Emojies(Message->GetStyle().size));
    Message->onLink.Add(this, &ChatItem::OnLinkClick);
    SetStart();
}

void PanelChatSystemItem::UpdateView()
{
    Message->SetText(ChatWords::Of(*_bean));
    ChatItem::RefreshTime(*_bean, SendTime);
}
