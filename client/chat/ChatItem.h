#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/common/chat.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/RichText.h"

// One message in a list, with whoever wrote it. Rows are used again for other messages.
class ChatItem : public SkeinPanel {
public:
    Ref<ui::RichText> Message;
    Ref<ui::Text> SendTime, RoleName, GangName;
    Ref<ui::Loader> Avatar, GangFlag, MsgBgLoader;
    Ref<ui::List> MedalList;

    static void UpdateChatMedalView(const Ref<ui::List>& medalList, const Map<int32_t, int32_t>& medals);
    // How old the message is.
    static void RefreshTime(const RecvMessageBean& bean, const Ref<ui::Text>& timeLabel);
    // A medal, or a place in the battle that the player is in.
    static void OnLinkClick(ui::Event& event);

protected:
    void Start() override;
    // All but the words themselves.
    void ShowSender();
    // In the colour of the sender's bubble.
    void ShowWords(const ui::Marked& words);

    Shared<RecvMessageBean> _data;

private:
    void OnLongPress(ui::Event& event);
};
