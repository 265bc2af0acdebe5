/*
 * Keeps two views of one group: the shared record, which gives the ids and their order, and the
 * rows built from the replies. SetData must come before the other calls, since they read _info
 * without a null check.
 */
#pragma once

#include "client/chat/ChatChannel.h"
#include "client/chat/groups/ChatMemberBean.h"
#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/lobby/chat.h"
#include "protocol/messages/ls/relation.h"
#include "toolkit/widgets/List.h"

#include <vector>

// Who is in a group, its owner first.
class PanelChatMember : public SkeinPanel {
public:
    Ref<ui::List> ItemList;
    void OnQuiteGroupClick(ui::Event& event);
    void OnCloseClick(ui::Event&) { Close(); }

    void SetData(const Shared<ChannelInfoBean>& data);

protected:
    void Start() override;
    void UpdateView() override;

private:
    void OnChannelsChanged();
    void OnMembers(const LobbySendBirdSearchRoleRep::Data& reply);
    void OnRelations(const GetMyRelationsOfRolesRep::Data& reply);
    int32_t FindIndex(int64_t id) const;
    bool IsManager() const;
    void OnMenuCallBack(const ChatMemberBean& member, const std::string& entry);
    void Remove(const ChatMemberBean& member);

    Shared<ChannelInfoBean> _info; // the chat's own record
    // Sorted by index, and empty until the first reply arrives.
    std::vector<ChatMemberBean> _data;
};
