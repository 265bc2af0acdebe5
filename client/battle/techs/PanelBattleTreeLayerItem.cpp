/*
 * Draws one technology of a layer with its icon, the lobby tree it still needs and its state.
 * SetData stores the row and the state before it calls the base class, because UpdateView reads
 * both.
 */
#include "client/battle/techs/PanelBattleTreeLayerItem.h"

#include "client/battle/techs/BattleTechs.h"
#include "client/ui/panels/ShowIcon.h"
#include "config/tables/tech.h"

PANEL(PanelBattleTreeLayerItem, nodes(GIconLoader), clicks(),
      controllers(Contro_State, Contro_IsSelected, ClassTree_Type));

void PanelBattleTreeLayerItem::SetData(const BattleTechTreesInfo& techData, const BattleTechs& techs, Clicked clicked)
{
    _techData = &techData;
    _data = &techs;
    TechItem::SetData(techData.id, std::move(clicked));
}

void PanelBattleTreeLayerItem::UpdateView()
{
    ShowIcon(GIconLoader, _techData->icon());
    SetPage("ClassTree_Type", static_cast<int32_t>(_data->GetTechTreeType(_techData->id)));
    enum { Locked, Ready, Researching, Researched };
    const BattleTechState state = _data->GetTechState(*_techData);
    // None, a lacking level and a shut layer all end up as Locked; the details in the main window
    // tell the reason.
    SetPage("Contro_State", state == BattleTechState::Researched      ? Researched
                            : state == BattleTechState::Researching   ? Researching
                            : state == BattleTechState::ReadyResearch ? Ready
                                                                      : Locked);
}
