/*
 * Lists the configured ranking levels and scrolls to the one that SetData was given, marking its
 * row.
 */
#include "client/profile/rankings/PanelCadetRewardDialog.h"

#include "client/core/ConfigSets.h"
#include "client/profile/rankings/PanelCadetRewardItem.h"
#include "client/ui/panels/SkeinTools.h"

PANEL(PanelCadetRewardDialog, nodes(GRewardList), clicks(OnCloseClick));

void PanelCadetRewardDialog::SetData(int32_t level)
{
    _showLevel = level;
    SkeinPanel::SetData();
}

void PanelCadetRewardDialog::UpdateView()
{
    // Stays 0 when no id matches _showLevel, so the list then scrolls to its first row.
    int32_t shown = 0;
    SkeinTools::SetGListData<PanelCadetRewardItem>(GRewardList, Config<TDiplomaRankingList>()._data,
                                                   [&](auto& item, const DiplomaRankingList& level, int32_t index) {
                                                       item.SetData(level, level.id == _showLevel);
                                                       if (level.id == _showLevel) shown = index;
                                                   });
    // Must follow the fill, which sets shown by reference.
    GRewardList->ScrollTo(shown);
}
