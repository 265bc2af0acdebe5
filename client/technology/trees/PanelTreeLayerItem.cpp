/*
 * Draws one technology of a layer: its icon, its level out of the highest, and its state as told
 * by TechTrees.
 */
#include "client/technology/trees/PanelTreeLayerItem.h"

#include "client/technology/trees/TechTrees.h"
#include "client/ui/panels/ShowIcon.h"
#include "config/tables/tech.h"

#include <fmt/format.h>

PANEL(PanelTreeLayerItem, nodes(GLevelText, GIconLoader), clicks(),
      controllers(Contro_Max, Contro_HaveNext, Contro_State, Contro_IsSelected));

void PanelTreeLayerItem::SetData(const TechTreesInfo& techInfo, const TechTrees& trees, Clicked clicked)
{
    // Both are kept as pointers, so the row and the trees must outlive the item. They are set
    // before the base SetData, as UpdateView reads them.
    _techInfo = &techInfo;
    _data = &trees;
    TechItem::SetData(techInfo.id, std::move(clicked));
}

void PanelTreeLayerItem::UpdateView()
{
    ShowIcon(GIconLoader, _techInfo->icon());
    GLevelText->SetText(fmt::format("{}/{}", _data->LevelOf(_techInfo->id), _techInfo->maxLevel));
    const auto state = _data->GetTechStateS(*_techInfo);
    // The order is that of the controller's pages.
    enum { Closed, Open, Researching };
    SetPage("Contro_HaveNext", _techInfo->preTech > 0);
    SetPage("Contro_Max", state == TechTrees::State::Full);
    // Whatever is neither researching nor closed shows as Open, including Full, which Contro_Max
    // marks, and LabsBusy.
    SetPage("Contro_State", state == TechTrees::State::Researching ? Researching
                            : state == TechTrees::State::Closed    ? Closed
                                                                   : Open);
}
