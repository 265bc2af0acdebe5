/*
 * Shows the name, text and icon of the facility to be built, with one button to commit and one to
 * cancel. SetData keeps both actions and makes the bar visible; either click goes through Hide,
 * which runs the matching action.
 */
#include "client/battle/construction/PanelSelectToBuildFacility.h"

#include "client/core/ConfigSets.h"
#include "client/ui/panels/SkeinManager.h"
#include "config/tables/weapon.h"

PANEL(PanelSelectToBuildFacility, nodes(Name, Des, Icon), clicks(OnCommitClick, OnCancelClick));

// Both actions have the same type, so the compiler won't notice if a caller swaps them: cancel
// comes first.
void PanelSelectToBuildFacility::SetData(int32_t weaponId, std::function<void()> cancelAction,
                                         std::function<void()> commitAction)
{
    _weaponId = weaponId;
    _cancelAction = std::move(cancelAction);
    _commitAction = std::move(commitAction);
    // Hide only makes the panel invisible, so a bar that is used again has to be turned on here.
    Panel->SetVisible(true);
    SkeinPanel::SetData();
}

void PanelSelectToBuildFacility::UpdateView()
{
    const CombatWeaponInfo* facility = Config<TCombatWeaponInfo>().Get(_weaponId);
    if (!facility) return;
    Icon->SetUrl(SkeinManager::GetLocalUrl(SkeinManager::Icons, facility->artPrefix()));
    Name->SetText(facility->name());
    Des->SetText(facility->explain());
}

void PanelSelectToBuildFacility::OnCommitClick(ui::Event&)
{
    Hide(_commitAction);
}

void PanelSelectToBuildFacility::OnCancelClick(ui::Event&)
{
    Hide(_cancelAction);
}

void PanelSelectToBuildFacility::Hide(const std::function<void()>& then)
{
    // Hidden first, so the action doesn't run with the bar still on the screen. An empty action
    // just hides it.
    Panel->SetVisible(false);
    if (then) then();
}
