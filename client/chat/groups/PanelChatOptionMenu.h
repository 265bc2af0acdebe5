#pragma once

#include "client/chat/ChatChannel.h"
#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/List.h"

// What the player can do with the group that the chat shows. A part of the chat's window.
class PanelChatOptionMenu : public SkeinPanel {
public:
    Ref<ui::List> ItemList;
    void OnInviteJoinGroupClick(ui::Event& event);
    void OnGroupMemberClick(ui::Event& event);
    void OnChangeGroupNameClick(ui::Event& event);
    void OnDeleteGroupClick(ui::Event& event);

    // The controller's first page closes the menu.
    void SetData(const Shared<ChannelInfoBean>& data, const Ref<ui::Controller>& controller);

protected:
    void Start() override;
    void UpdateView() override;

private:
    Shared<ChannelInfoBean> _data;
    Ref<ui::Controller> _Manage_IsShowController;
};
