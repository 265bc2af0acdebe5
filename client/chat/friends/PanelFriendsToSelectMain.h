/*
 * Declares a panel that answers with one role's name and id, or with nothing if it is closed
 * without a pick.
 */
#pragma once

#include "client/chat/friends/PanelFriendsToSelecteItem.h"
#include "toolkit/widgets/Button.h"
#include "toolkit/widgets/List.h"

#include <vector>

// The player picks one role among his friends or the members of his alliance.
class PanelFriendsToSelectMain : public SkeinPanel {
public:
    Ref<ui::List> GFriendList, GGangList;
    Ref<ui::Button> GFriendOnline, GGangFriendOnline;
    Ref<ui::Loader> GBgLoacer;
    void OnFriendsTitleClick(ui::Event&) { SetPage("State_Change", "friends"); }
    // In spite of the method's name, this shows the page of the alliance's members.
    void OnBlackListTitleClick(ui::Event&) { SetPage("State_Change", "gang"); }
    void OnCloseClick(ui::Event&) { Close(); }

    // The callback is called after the panel has asked to close, so it mustn't count on the panel.
    void SetData(PanelFriendsToSelecteItem::Selected selected);

protected:
    void Start() override;
    void SendProtocol() override;
    void UpdateView() override;

private:
    using Roles = std::vector<Shared<LobbyFriendResume>>;
    void OnLobbyGangMemberListRes(const LobbyGangMemberListRes::Data& reply);
    void CreateItemList(const Roles& roles, const Ref<ui::List>& list, const Ref<ui::Button>& title);
    void OnSelectedCallback(const std::string& name, int64_t roleId);

    PanelFriendsToSelecteItem::Selected _onSelCallback;
    // Members in the form of friends, so that both lists can use the same rows. Empty until the
    // reply comes.
    Roles _gangDataList;
};
