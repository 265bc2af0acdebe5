#include "client/chat/PanelChatSystemItem.h"

#include "client/chat/ChatItem.h"
#include "client/chat/ChatManager.h"

PANEL(PanelChatSystemItem, nodes(Message, SendTime));

void PanelChatSystemItem::SetData(const Shared<RecvMessageBean>& bean)
{
    _bean = bean;
    SkeinPanel::SetData();
}

void PanelChatSystemItem::Start()
{
    Message->onLink.Add(this, &ChatItem::OnLinkClick);
    SetStart();
}

void PanelChatSystemItem::UpdateView()
{
    ChatManager::HandleMessage(*_bean, *Message);
    ChatItem::RefreshTime(*_bean, SendTime);
}
