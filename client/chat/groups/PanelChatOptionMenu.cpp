/*
 * Offers the actions on a chat group and starts the one that is tapped. SetData has to supply both
 * the channel and the controller, because each click handler first sets the controller to index 0
 * and then uses the channel. What a player may do depends on whether the session's role owns the
 * group.
 */
#include "client/chat/groups/PanelChatOptionMenu.h"

#include "client/chat/PanelChat.h"
#include "client/chat/groups/PanelChatGroupMessageBox.h"
#include "client/chat/groups/PanelChatInvite.h"
#include "client/chat/groups/PanelChatMember.h"
#include "client/core/Session.h"
#include "client/core/texts/Localization.h"
#include "client/ui/boxes/Confirm.h"
#include "client/ui/panels/UIManager.h"

PANEL(PanelChatOptionMenu, nodes(ItemList));

void PanelChatOptionMenu::SetData(const Shared<ChannelInfoBean>& data, const Ref<ui::Controller>& controller)
{
    _data = data;
    _Manage_IsShowController = controller;
    SkeinPanel::SetData();
}

// The design names the buttons.
void PanelChatOptionMenu::Start()
{
    using Self = PanelChatOptionMenu;
    ItemList->GetChild("Invite")->onClick.Add(this, &Self::OnInviteJoinGroupClick);
    ItemList->GetChild("Manage")->onClick.Add(this, &Self::OnGroupMemberClick);
    ItemList->GetChild("Rename Group")->onClick.Add(this, &Self::OnChangeGroupNameClick);
    ItemList->GetChild("Dismiss")->onClick.Add(this, &Self::OnDeleteGroupClick);
    SetStart();
}

void PanelChatOptionMenu::UpdateView()
{
    const bool isOwner = _data->Owner() == Session::RoleId();
    // Visibility is set both ways, so a menu that is given another group shows the buttons again.
    // A player who isn't the owner keeps Manage out of the four buttons wired in Start.
    for (const char* ownersOnly : {"Invite", "Rename Group", "Dismiss"})
        ItemList->GetChild(ownersOnly)->SetVisible(isOwner);
}

void PanelChatOptionMenu::OnInviteJoinGroupClick(ui::Event&)
{
    _Manage_IsShowController->SetSelectedIndex(0);
    // The owner is compared again at the tap, whatever UpdateView last drew; anyone else gets a
    // message and no invite popup.
    if (_data->Owner() != Session::RoleId()) return Tell("Chat_Invite_Chat_Tip");
    UIManager::Instance()->AddPopupPanel<PanelChatInvite>()->SetData(_data);
}

void PanelChatOptionMenu::OnGroupMemberClick(ui::Event&)
{
    _Manage_IsShowController->SetSelectedIndex(0);
    UIManager::Instance()->AddPopupPanel<PanelChatMember>()->SetData(_data);
}

void PanelChatOptionMenu::OnChangeGroupNameClick(ui::Event&)
{
    _Manage_IsShowController->SetSelectedIndex(0);
    UIManager::Instance()->AddPopupPanel<PanelChatGroupMessageBox>()->SetData(
        _data, PanelChatGroupMessageBox::MessageBoxType::ChangeName);
}

void PanelChatOptionMenu::OnDeleteGroupClick(ui::Event&)
{
    _Manage_IsShowController->SetSelectedIndex(0);
    PanelChat::AskToQuit(_data->channelId);
}
