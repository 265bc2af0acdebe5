/*
 * Shows the name and effect of one skin set in a popup, looked up by the id that SetData stores.
 */
#include "client/technology/skins/PanelGetCombinationShow.h"

#include "client/core/ConfigSets.h"
#include "config/tables/skin.h"

PANEL(PanelGetCombinationShow, nodes(CombinationName, CombinationEffectDesc), clicks(OnCloseClick));

void PanelGetCombinationShow::SetData(int32_t combinationId)
{
    _combinationId = combinationId;
    SkeinPanel::SetData();
}

void PanelGetCombinationShow::UpdateView()
{
    const SkinSet* set = Config<TSkinSet>().Get(_combinationId);
    // An id that is not in the table leaves both texts as they were.
    if (!set) return;
    CombinationName->SetText(set->name());
    CombinationEffectDesc->SetText(ui::Marked{set->effectDesc()});
}
