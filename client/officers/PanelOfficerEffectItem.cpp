/*
 * Shows one figure with its name, its value, the gain at the next level and two progress bars
 * measured against the highest level.
 */
#include "client/officers/PanelOfficerEffectItem.h"

#include "toolkit/design/Format.h"

#include <fmt/format.h>

PANEL(PanelOfficerEffectItem, nodes(GNameText, GValueText, GExtraValueText, GCurValueProgress, GNextValueProgress),
      controllers(icon));

// With three digits behind the point at most: 12.5, 0.125, 3.
static std::string Number(float value)
{
    return ui::Format("{0:0.###}", {value});
}

void PanelOfficerEffectItem::SetData(const Line& line)
{
    // The alliance figure gets a percent sign on its value even when it isn't marked as a
    // percentage, but its gain doesn't.
    const bool isShare = line.isPercent || line.isGangOfficerPara;
    const float more = line.nextNum - line.num;
    if (Panel->GetController("icon")->HasPage(line.icon)) SetPage("icon", line.icon.c_str());
    GNameText->SetText(line.name);
    GValueText->SetText(
        fmt::format("{}{}{}", line.num > 0 || !isShare ? "+" : "", Number(line.num), isShare ? "%" : ""));
    GExtraValueText->SetText(more > 0 ? fmt::format("(+{}{})", Number(more), line.isPercent ? "%" : "") : "");
    // A maximum of 0 gives 0 instead of a division by zero; 5 of 20 gives 25.
    const auto share = [&](float value) { return line.maxNum == 0 ? 0 : value / line.maxNum * 100; };
    GCurValueProgress->SetValue(share(line.num));
    GNextValueProgress->SetValue(share(line.nextNum));
}
