/*
 * Shows a group of privileges as a list of switches and tells which of them differ from the
 * record. Switches carry no id: the one at position n belongs to the nth entry of usablePrivilege.
 * UpdateView, OnChangeState and GetTargetPrivilege therefore walk that map in the same order. The
 * record is shared with the page, so once the page has saved into it, the switches no longer count
 * as changed.
 */
#include "client/alliance/lobby/PanelLobbyGangPrivilegeItem.h"

#include "client/ui/panels/UIManager.h"
#include "toolkit/design/Format.h"

PANEL(PanelLobbyGangPrivilegeItem, nodes(ItemList, Title), clicks(OnShowDetailClick));

void PanelLobbyGangPrivilegeItem::Start()
{
    ItemList->onItemClick.Add(this, [this](ui::Event&) { _changeToggleClick(); });
    SetStart();
}

void PanelLobbyGangPrivilegeItem::SetData(const Shared<GroupPrivilegeBean>& privilegeBean,
                                          std::function<void()> changeToggleClick)
{
    _privilegeBean = privilegeBean;
    _changeToggleClick = std::move(changeToggleClick);
    SkeinPanel::SetData();
}

void PanelLobbyGangPrivilegeItem::UpdateView()
{
    Title->SetText(_privilegeBean->groupName());
    ItemList->ReturnItems();
    for (const auto& [id, privilege] : _privilegeBean->usablePrivilege) {
        const Ref<ui::Button> toggle = ItemList->AddItem().As<ui::Button>();
        // Only the value 1 counts as open, and any value but 1 for isconfigurable locks the
        // switch.
        const bool isOpen = privilege->isOpen == 1, isLocked = privilege->isconfigurable != 1;
        // A privilege with isOpen 1 and isconfigurable 0 gets the page "on" and can't be touched.
        // With isconfigurable 1 it gets "free", whatever isOpen says.
        toggle->GetController("isLock")->SetSelectedPage(!isLocked ? "free" : isOpen ? "on" : "off");
        toggle->SetTouchable(!isLocked);
        toggle->SetText(privilege->privilegeName());
        toggle->SetSelected(isOpen);
    }
}

bool PanelLobbyGangPrivilegeItem::OnChangeState() const
{
    int32_t index = 0;
    // Entries beyond the switches in the list are passed over, so a list not yet filled counts as
    // unchanged.
    for (const auto& [id, privilege] : _privilegeBean->usablePrivilege)
        if (index < ItemList->CountChildren() && ToggleAt(index++)->IsSelected() != (privilege->isOpen == 1))
            return true;
    return false;
}

Map<int32_t, int32_t> PanelLobbyGangPrivilegeItem::GetTargetPrivilege() const
{
    Map<int32_t, int32_t> wanted;
    int32_t index = 0;
    for (const auto& [id, privilege] : _privilegeBean->usablePrivilege)
        wanted[id] = ToggleAt(index++)->IsSelected();
    return wanted;
}

void PanelLobbyGangPrivilegeItem::OnShowDetailClick(ui::Event&)
{
    std::string text;
    for (const auto& [id, privilege] : _privilegeBean->usablePrivilege)
        text += ui::Format("{0}:{1}\n", {privilege->privilegeName(), privilege->privilegeDescribe()});
    UIManager::Instance()->ShowTextDialog(text);
}
