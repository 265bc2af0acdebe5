/*
 * Draws one row of a group's member list and turns a tap on it into a popup menu. SetData stores
 * the member, the manager flag and the callback before it calls the base; UpdateView fills the
 * widgets from these fields, and OnItemClick reads them again at the tap. The row carries out no
 * menu entry itself: the chosen entry goes back to the caller together with the member.
 */
#include "client/chat/groups/PanelChatMemberItem.h"

#include "client/chat/friends/RoleMenu.h"
#include "client/core/Session.h"
#include "client/ui/panels/SkeinManager.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/panels/UIManager.h"
#include "client/ui/people/PanelGangFlag.h"

PANEL(PanelChatMemberItem, nodes(Avatar, GangFlag, RoleName, GangName),
      controllers(League_IsShow, Relation_State, IsOwner));

void PanelChatMemberItem::SetData(const ChatMemberBean& data, bool isManager, Chosen chosen)
{
    _data = data;
    _isManager = isManager;
    _chosen = std::move(chosen);
    SkeinPanel::SetData();
}

bool PanelChatMemberItem::IsOwn() const
{
    return _data.roleInfo->roleId == Session::RoleId();
}

void PanelChatMemberItem::Start()
{
    Panel->onClick.Add(this, &PanelChatMemberItem::OnItemClick);
    SetStart();
}

void PanelChatMemberItem::UpdateView()
{
    const SendBirdSearchRoleBean& role = *_data.roleInfo;
    SetPage("League_IsShow", role.gangId > 0);
    SetPage("Relation_State", _data.relation);
    SetPage("IsOwner", IsOwn());
    RoleName->SetText(role.roleName());
    GangName->SetText(role.gangName());
    if (const auto flag = SkeinManager::CreateGLoaderObject<PanelGangFlag>(GangFlag)) flag->SetData(role.gangFlagBean);
    SkeinTools::LoadCharacterIcon(Avatar, role.roleHead(), 0);
}

void PanelChatMemberItem::OnItemClick(ui::Event& event)
{
    if (IsOwn()) return;
    std::vector<std::string> items{RoleMenu::Details, RoleMenu::PrivateChat, RoleMenu::AddFriend, RoleMenu::Block};
    if (_isManager) items.push_back("Chat_KickOut");
    // The lambda holds copies, so a choice made after the row has been given new data still
    // concerns the member that was tapped.
    UIManager::Instance()->ShowCommonPopUpMenu(
        event.place, std::move(items),
        [data = _data, chosen = _chosen](int32_t, const std::string& entry) { chosen(data, entry); });
}
