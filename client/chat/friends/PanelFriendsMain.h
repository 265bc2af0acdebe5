/*
 * Declares a panel over the lists in FriendsManager; of its own it keeps nothing but the marked
 * role.
 */
#pragma once

#include "client/chat/friends/FriendsManager.h"
#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Button.h"
#include "toolkit/widgets/List.h"

// Friends and black list, at the side of the lobby's and of the battle's screen.
class PanelFriendsMain : public SkeinPanel {
public:
    Ref<ui::Button> GFriendsBtn, GBlackListBtn;
    Ref<ui::List> GFriendList, GBlackList;
    // Switching pages needs no request, since UpdateView fills both lists whichever is visible.
    void OnFriendsTitleClick(ui::Event&) { SetPage("State_Change", "friends"); }
    void OnBlackListTitleClick(ui::Event&) { SetPage("State_Change", "black"); }
    void OnAddFriendsTitleClick(ui::Event&) { AskForName(GroupType::FriendList); }
    void OnAddBlackTitleClick(ui::Event&) { AskForName(GroupType::BlackList); }

protected:
    void OnEnable() override;
    void SendProtocol() override;
    void UpdateView() override;

private:
    void UpdateGroup(GroupType group);
    void AskForName(GroupType group);
    void RequestAddPlayer(const std::string& playerName, GroupType group);

    // The id of the marked role, 0 for none. An id stays right when roles change places in the
    // list.
    int64_t _selected = 0;
};
