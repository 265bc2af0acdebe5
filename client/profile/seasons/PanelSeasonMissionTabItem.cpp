/*
 * Sets a tab's title and its two marks, each a controller whose page 0 or 1 comes from a bool.
 */
#include "client/profile/seasons/PanelSeasonMissionTabItem.h"

#include "toolkit/stage/PanelClass.h"

PANEL(PanelSeasonMissionTabItem, controllers(RedPoint_IsShow, HotMark_IsShow));

void PanelSeasonMissionTabItem::SetData(const std::string& title, TabSuperscript superscript, bool isClaimable)
{
    Panel->SetText(title);
    Panel->GetController("RedPoint_IsShow")->SetSelectedIndex(isClaimable);
    // DeadLine and New put up no mark.
    Panel->GetController("HotMark_IsShow")->SetSelectedIndex(superscript == TabSuperscript::Hot);
}
