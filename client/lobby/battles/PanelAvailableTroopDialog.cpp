/*
 * Lists the units whose ids it is given, one pooled item each, in the order of the ids. An id
 * without a row in the weapon table is skipped, and one given twice is shown twice.
 */
#include "client/lobby/battles/PanelAvailableTroopDialog.h"

#include "client/core/ConfigSets.h"
#include "client/lobby/battles/PanelAvailableTroopItem.h"
#include "client/ui/panels/SkeinManager.h"
#include "config/tables/weapon.h"

PANEL(PanelAvailableTroopDialog, nodes(GItemList), clicks(OnCloseClick));

void PanelAvailableTroopDialog::SetData(const std::vector<int32_t>& troopList)
{
    for (int32_t id : troopList)
        if (const CombatWeaponInfo* weapon = Config<TCombatWeaponInfo>().Get(id))
            SkeinManager::GListAddItemFromPool<PanelAvailableTroopItem>(GItemList)->SetData(*weapon);
}
