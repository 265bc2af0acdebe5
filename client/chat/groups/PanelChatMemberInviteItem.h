#pragma once

#include "client/chat/groups/ChatMemberBean.h"
#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/Text.h"

#include <functional>

// A role that can be asked into a group.
class PanelChatMemberInviteItem : public SkeinPanel {
public:
    using Chosen = std::function<void(const Shared<SendBirdSearchRoleBean>& role)>;

    Ref<ui::Loader> Avatar, GangFlag;
    Ref<ui::Text> RoleName, GangName;
    void OnItemClick(ui::Event& event);

    void SetData(const ChatMemberBean& data, bool isAdd, Chosen add);

protected:
    void UpdateView() override;

private:
    ChatMemberBean _data;
    bool _isAdd = false; // it is in the group
    Chosen _add;
};
