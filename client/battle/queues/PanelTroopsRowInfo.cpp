/*
 * Fills one row with an icon, the present amount or a text in its place, and the limit.
 */
#include "client/battle/queues/PanelTroopsRowInfo.h"

#include "client/ui/panels/ShowIcon.h"

PANEL(PanelTroopsRowInfo, nodes(IconLoader, CurValueText, MaxValueText), controllers(Num_IsRed, ValueType));

void PanelTroopsRowInfo::InitData(const std::string& iconName, const Values& values)
{
    ShowIcon(IconLoader, iconName, "基础包");
    CurValueText->SetText(values.text.empty() ? std::to_string(values.current) : values.text);
    MaxValueText->SetText(std::to_string(values.most));
    // A limit of 0 is treated like a negative one: both give page 1.
    Panel->GetController("ValueType")->SetSelectedIndex(values.most < 1);
    Panel->GetController("Num_IsRed")->SetSelectedIndex(values.isEnough);
}
