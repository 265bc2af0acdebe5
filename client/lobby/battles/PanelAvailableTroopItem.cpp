/*
 * Shows a unit's icon and name from its weapon row, with a mark for some.
 */
#include "client/lobby/battles/PanelAvailableTroopItem.h"

#include "client/ui/panels/SkeinManager.h"
#include "config/tables/weapon.h"

PANEL(PanelAvailableTroopItem, nodes(GIconLoader, GNameText), clicks(), controllers(markdisplay));

void PanelAvailableTroopItem::SetData(const CombatWeaponInfo& weapon)
{
    GIconLoader->SetUrl(SkeinManager::GetLocalUrl(SkeinManager::Icons, weapon.artPrefix()));
    GNameText->SetText(weapon.name());
    // Written for other flags too, as a pooled item may still bear the mark of another unit.
    SetPage("markdisplay", weapon.flag == 1);
}
