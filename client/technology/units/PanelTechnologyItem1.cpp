/*
 * Shows one group of unit types under the title of its defence type, with a PanelTechnologyItem0
 * for each.
 */
#include "client/technology/units/PanelTechnologyItem1.h"

#include "client/core/texts/Localization.h"
#include "client/technology/units/PanelTechnologyItem0.h"
#include "client/ui/panels/SkeinTools.h"

PANEL(PanelTechnologyItem1, nodes(ItemList, Title));

void PanelTechnologyItem1::SetData(const Shared<UnitTechs::List>& data, int32_t defenceType,
                                   std::vector<const LobbyTechInfo*> units)
{
    _data = data;
    _defenceType = defenceType;
    _units = std::move(units);
    SkeinPanel::SetData();
}

void PanelTechnologyItem1::UpdateView()
{
    Title->SetText(Localization::Get("DEFENCE_TYPE_" + std::to_string(_defenceType)));
    // Each item gets the whole group along with its own unit, so the arrows in the window it opens
    // stay within this group.
    SkeinTools::SetGListData<PanelTechnologyItem0>(
        ItemList, _units,
        [this](auto& item, const LobbyTechInfo* unit, int32_t) { item.SetData(_data, *unit, _units); });
}
