/*
 * Shows one kind of facility as a tab with its points taken and allowed, and leaves the click to
 * its owner's callback.
 */
#include "client/battle/affairs/PanelInternalAffarisFacilityTabItem.h"

#include <fmt/format.h>

PANEL(PanelInternalAffarisFacilityTabItem, nodes(Count), controllers(Type));

void PanelInternalAffarisFacilityTabItem::SetData(int32_t id, int32_t cur, int32_t max, std::function<void()> click)
{
    _id = id;
    _cur = cur;
    _max = max;
    _click = std::move(click);
    SkeinPanel::SetData();
}

void PanelInternalAffarisFacilityTabItem::Start()
{
    Panel->onClick.Add(this, [this](ui::Event&) { _click(); });
    SetStart();
}

void PanelInternalAffarisFacilityTabItem::UpdateView()
{
    // Kinds count from 1 and pages from 0, so id 1 shows page 0.
    SetPage("Type", _id - 1);
    Count->SetText(fmt::format("{}/{}", _cur, _max));
}
