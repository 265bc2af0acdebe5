/*
 * Offers friends and alliance members in two lists and gives the picked role to the callback from
 * SetData. Friends come from what FriendsManager holds, while the members are asked for when the
 * panel starts. OnLobbyGangMemberListRes turns them into the same type as friends, so
 * CreateItemList and the rows serve both. A pick closes the panel and then calls back.
 */
#include "client/chat/friends/PanelFriendsToSelectMain.h"

#include "client/chat/friends/FriendsManager.h"
#include "client/ui/panels/ListRows.h"
#include "client/ui/waiting/Ask.h"

#include <fmt/format.h>

#include <algorithm>

PANEL(PanelFriendsToSelectMain, nodes(GFriendList, GGangList, GFriendOnline, GGangFriendOnline, GBgLoacer),
      clicks(OnFriendsTitleClick, OnBlackListTitleClick, OnCloseClick),
      controllers(State_Change, NoFriends, NoMembers));

void PanelFriendsToSelectMain::SetData(PanelFriendsToSelecteItem::Selected selected)
{
    _onSelCallback = std::move(selected);
    SkeinPanel::SetData();
}

void PanelFriendsToSelectMain::Start()
{
    GBgLoacer->onClick.Add(this, &PanelFriendsToSelectMain::OnCloseClick);
    SetProtocol();
    SetStart();
}

// Also whoever is in no alliance has friends.
void PanelFriendsToSelectMain::SendProtocol()
{
    // Both functions lead to UpdateAfterProtocol, so the friends are shown even where no member
    // list is taken over.
    AskToShow<LobbyGangMemberListReq, LobbyGangMemberListRes>(
        this, {}, &PanelFriendsToSelectMain::OnLobbyGangMemberListRes, [this] { UpdateAfterProtocol(); });
}

void PanelFriendsToSelectMain::OnLobbyGangMemberListRes(const LobbyGangMemberListRes::Data& reply)
{
    // Emptied first, so that a second reply doesn't add the members twice.
    _gangDataList.clear();
    // The alliance's name is the player's own, as they share it. No last login is filled in.
    for (const auto& member : reply.members)
        _gangDataList.push_back(Share(LobbyFriendResume{.roleId = member->roleId,
                                                        ._name = member->_name,
                                                        ._head = member->_head,
                                                        ._gangName = Session::EnterBattleData->_gangName,
                                                        .online = member->online}));
    UpdateAfterProtocol();
}

void PanelFriendsToSelectMain::UpdateView()
{
    CreateItemList(FriendsManager::Instance()->FriendList(), GFriendList, GFriendOnline);
    CreateItemList(_gangDataList, GGangList, GGangFriendOnline);
    SetPage("NoFriends", FriendsManager::Instance()->FriendList().empty());
    SetPage("NoMembers", _gangDataList.empty());
}

void PanelFriendsToSelectMain::CreateItemList(const Roles& roles, const Ref<ui::List>& list,
                                              const Ref<ui::Button>& title)
{
    // The rows get a copy of the list, so their indices stay valid when the manager's list or
    // _gangDataList changes.
    SetGListRows<PanelFriendsToSelecteItem>(list, roles.size(), [this, roles](auto& item, int32_t index) {
        item.SetData(roles[index], [this](const std::string& name, int64_t id) { OnSelectedCallback(name, id); });
    });
    // For 5 roles with 2 online the title reads [2/5].
    const auto online = std::ranges::count_if(roles, [](const auto& role) { return role->online; });
    title->SetText(fmt::format("[{}/{}]", online, roles.size()));
}

void PanelFriendsToSelectMain::OnSelectedCallback(const std::string& name, int64_t roleId)
{
    // Copied before Close, after which the members of the panel may no longer be there. The panel
    // is closed first, so the callback can open another one.
    const auto chosen = _onSelCallback;
    Close();
    // An empty callback is allowed; the pick then just closes the panel.
    if (chosen) chosen(name, roleId);
}
