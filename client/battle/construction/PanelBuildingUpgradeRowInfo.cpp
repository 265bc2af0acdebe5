/*
 * Fills one row with texts that the caller has already formatted; an empty `next` leaves its
 * column blank.
 */
#include "client/battle/construction/PanelBuildingUpgradeRowInfo.h"

PANEL(PanelBuildingUpgradeRowInfo, nodes(TitleText, CurValueText, NextValueText));

void PanelBuildingUpgradeRowInfo::InitData(const std::string& title, const std::string& now, const std::string& next)
{
    TitleText->SetText(title);
    CurValueText->SetText(now);
    NextValueText->SetText(next);
}
