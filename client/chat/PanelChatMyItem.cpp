/*
 * Draws one of the player's own messages and takes the sending mark off it once ChatManager
 * confirms that message.
 */
#include "client/chat/PanelChatMyItem.h"

#include "client/chat/ChatManager.h"

PANEL(PanelChatMyItem, nodes(Message, SendTime, RoleName, GangName, Avatar, GangFlag, MsgBgLoader, MedalList),
      controllers(League_IsShow, Bubble, Sending));

void PanelChatMyItem::SetData(const Shared<RecvMessageBean>& data)
{
    _data = data;
    SkeinPanel::SetData();
}

void PanelChatMyItem::Start()
{
    ChatManager::Instance()->onConfirmed.Add(this, &PanelChatMyItem::OnConfirmed);
    ChatItem::Start();
}

void PanelChatMyItem::UpdateView()
{
    ShowSender();
    ShowWords(ChatWords::Of(*_data));
    SetPage("Sending", _data->fromCampId > 0);
}

void PanelChatMyItem::OnConfirmed(const Shared<RecvMessageBean>& message)
{
    // Compares the shared message itself, not its text, so two messages with the same words are
    // confirmed separately.
    if (message == _data) SetPage("Sending", "off");
}
