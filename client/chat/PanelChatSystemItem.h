/*
 * Declares the row for the game's own messages, which needs only the words and the time and so
 * doesn't derive from ChatItem.
 */
#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/common/chat.h"
#include "toolkit/widgets/RichText.h"

// What the game says in a channel.
class PanelChatSystemItem : public SkeinPanel {
public:
    Ref<ui::RichText> Message;
    Ref<ui::Text> SendTime;

    void SetData(const Shared<RecvMessageBean>& bean);

protected:
    void Start() override;
    void UpdateView() override;

private:
    Shared<RecvMessageBean> _bean;
};
