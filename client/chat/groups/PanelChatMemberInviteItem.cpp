/*
 * Draws one role as a row of the invite list and hands a click to the callback that came with the
 * data.
 */
#include "client/chat/groups/PanelChatMemberInviteItem.h"

#include "client/ui/panels/SkeinManager.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/people/PanelGangFlag.h"

PANEL(PanelChatMemberInviteItem, nodes(Avatar, GangFlag, RoleName, GangName), clicks(OnItemClick),
      controllers(League_IsShow, Invite_State));

void PanelChatMemberInviteItem::SetData(const ChatMemberBean& data, bool isAdd, Chosen add)
{
    _data = data;
    _isAdd = isAdd;
    _add = std::move(add);
    SkeinPanel::SetData();
}

void PanelChatMemberInviteItem::UpdateView()
{
    const SendBirdSearchRoleBean& role = *_data.roleInfo;
    SetPage("League_IsShow", role.gangId > 0);
    // True for a role that is already in the group.
    SetPage("Invite_State", _isAdd);
    RoleName->SetText(role.roleName());
    GangName->SetText(role.gangName());
    if (const auto flag = SkeinManager::CreateGLoaderObject<PanelGangFlag>(GangFlag)) flag->SetData(role.gangFlagBean);
    SkeinTools::LoadCharacterIcon(Avatar, role.roleHead(), 0);
}

void PanelChatMemberInviteItem::OnItemClick(ui::Event&)
{
    // The call can lead through the panel's UpdateView back to SetData, which overwrites _add; the
    // copy keeps the running function alive.
    const auto add = _add; // which gives the row new data
    add(_data.roleInfo);
}
