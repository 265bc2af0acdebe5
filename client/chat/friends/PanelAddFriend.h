#pragma once

#include "client/chat/friends/FriendsManager.h"
#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/TextInput.h"

// Asks for the name of a role, for one of the two lists.
class PanelAddFriend : public SkeinPanel {
public:
    Ref<ui::TextInput> GAddInput;
    void OnAddFriendClick(ui::Event& event);
    void OnCloseClick(ui::Event&) { Close(); }

    using Named = std::function<void(const std::string& name, GroupType group)>;
    void SetData(GroupType group, Named named);

protected:
    void Start() override;
    void UpdateView() override;

private:
    void OnChange(ui::Event& event);

    GroupType _param = GroupType::FriendList;
    Named _CallBack;
};
