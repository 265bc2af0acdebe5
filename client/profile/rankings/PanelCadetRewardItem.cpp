/*
 * Draws one ranking level with icon, name, description and rewards, while the "Select" controller
 * tells whether it is the marked one.
 */
#include "client/profile/rankings/PanelCadetRewardItem.h"

#include "client/profile/rankings/DiplomaLevels.h"
#include "client/ui/panels/ShowIcon.h"

PANEL(PanelCadetRewardItem, nodes(GIconLoader, GNameText, GDescText, GRewardList), clicks(), controllers(Select));

void PanelCadetRewardItem::SetData(const DiplomaRankingList& level, bool isSelected)
{
    // Both values are stored before the base call, since UpdateView draws from them alone.
    diplomaConfig = level;
    _isSelected = isSelected;
    SkeinPanel::SetData();
}

void PanelCadetRewardItem::UpdateView()
{
    ShowIcon(GIconLoader, diplomaConfig.icon());
    GNameText->SetText(diplomaConfig.name());
    GDescText->SetText(diplomaConfig.describe());
    DiplomaLevels::ShowReward(GRewardList, diplomaConfig);
    SetPage("Select", _isSelected);
}
