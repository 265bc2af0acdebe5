#pragma once

#include "client/chat/groups/ChatGroups.h"
#include "client/chat/groups/ChatMemberBean.h"
#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/lobby/chat.h"
#include "protocol/messages/ls/relation.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/TextInput.h"

#include <vector>

// The owner of a group asks others in: friends, roles found by name, and allies on the battlefield.
class PanelChatInvite : public SkeinPanel {
public:
    Ref<ui::List> ItemList;
    Ref<ui::TextInput> Input;
    void OnSearchClick(ui::Event& event);
    void OnInviteAllClick(ui::Event& event);
    void OnCloseClick(ui::Event& event);

    void SetData(const Shared<ChannelInfoBean>& info);

protected:
    void Start() override;
    void UpdateView() override;

private:
    void Search(const std::string& name, bool isFriend);
    void OnTabChanged(ui::Event& event);
    void OnFound(const LobbySendBirdSearchRoleRep::Data& reply, bool isSearch);
    void OnAllies(const GetMyAllyRolesRep::Data& reply);
    void Invite(const ChatGroups::Roles& roles);
    void OnAddToGroupClick(const Shared<SendBirdSearchRoleBean>& role);
    bool IsMember(int64_t roleId) const;

    Shared<ChannelInfoBean> _info; // the chat's own record
    std::vector<ChatMemberBean> _data;
    std::string _tempInputStr; // what was last looked for
};
