#pragma once

#include "client/chat/groups/ChatMemberBean.h"
#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/Text.h"

#include <functional>

// A member of a group. A tap offers what the player can do with that role.
class PanelChatMemberItem : public SkeinPanel {
public:
    using Chosen = std::function<void(const ChatMemberBean&, const std::string& entry)>;

    Ref<ui::Loader> Avatar, GangFlag;
    Ref<ui::Text> RoleName, GangName;
    void OnItemClick(ui::Event& event);

    void SetData(const ChatMemberBean& data, bool isManager, Chosen chosen);

protected:
    void Start() override;
    void UpdateView() override;

private:
    bool IsOwn() const;

    ChatMemberBean _data;
    bool _isManager = false;
    Chosen _chosen;
};
