#pragma once

#include "client/chat/ChatManager.h"
#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/List.h"

// The newest messages of the current channel, for those who have other things to do. A tap opens the chat.
class PanelChatLines : public SkeinPanel {
public:
    Ref<ui::List> LineList;

protected:
    void Start() override;
    void UpdateView() override;

private:
    void OnReceiveMsg(int64_t channelId, const ChatManager::Messages& messages);
    void OnCurChannelChanged(int64_t channelId);
    // Many messages in a second are drawn once.
    void ShowNews();

    bool _hasNews = false;
};
