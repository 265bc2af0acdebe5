/*
 * Declares the chat row for the player's own messages, which also listens for their confirmation.
 */
#pragma once

#include "client/chat/ChatItem.h"

// What the player has written.
class PanelChatMyItem : public ChatItem {
public:
    void SetData(const Shared<RecvMessageBean>& data);

protected:
    void Start() override;
    void UpdateView() override;

private:
    void OnConfirmed(const Shared<RecvMessageBean>& message);
};
