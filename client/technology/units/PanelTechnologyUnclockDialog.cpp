/*
 * Shows the name and large picture of the weapon whose id SetData was given.
 */
#include "client/technology/units/PanelTechnologyUnclockDialog.h"

#include "client/core/ConfigSets.h"
#include "client/technology/ShowLargeIcon.h"
#include "config/tables/weapon.h"

PANEL(PanelTechnologyUnclockDialog, nodes(Icon, WeaponName), clicks(OnCloseClick));

void PanelTechnologyUnclockDialog::SetData(int32_t weaponId)
{
    _weaponId = weaponId;
    SkeinPanel::SetData();
}

void PanelTechnologyUnclockDialog::UpdateView()
{
    const CombatWeaponInfo* weapon = Config<TCombatWeaponInfo>().Get(_weaponId);
    // An id without a row leaves name and picture as they were, since both are read from it.
    if (!weapon) return;
    WeaponName->SetText(weapon->name());
    ShowLargeIcon(Icon, weapon->artPrefix());
}
