#pragma once

#include "client/chat/ChatItem.h"
#include "toolkit/widgets/Button.h"

// What somebody else has written. A tap on the head offers what the player can do with that role.
class PanelChatOtherItem : public ChatItem {
public:
    Ref<ui::Button> Translate;
    void OnTranslateClick(ui::Event& event);
    void OnItemClick(ui::Event& event);

    void SetData(const Shared<RecvMessageBean>& data);

protected:
    void UpdateView() override;

private:
    void RefreshMessage(const std::string& sContent);
    static std::vector<std::string> MenuFor(const RecvMessageBean& data);
    static void MenuCallback(const RecvMessageBean& data, const std::string& key);
};
