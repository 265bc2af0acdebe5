/*
 * Shows one city in the study list and passes clicks to its owner, which keeps track of the
 * selection.
 */
#include "client/battle/affairs/PanelLeaderImprovementCityItem.h"

#include "client/core/texts/NumberText.h"

#include <fmt/format.h>

PANEL(PanelLeaderImprovementCityItem, nodes(GCityNameText, GLevelText), controllers(isCapital));

void PanelLeaderImprovementCityItem::SetData(const Shared<StudyCityInfo>& city, std::function<void()> click)
{
    _info = city;
    _clickCallback = std::move(click);
    SkeinPanel::SetData();
}

void PanelLeaderImprovementCityItem::Start()
{
    Panel->onClick.Add(this, [this](ui::Event&) { _clickCallback(); });
    SetStart();
}

void PanelLeaderImprovementCityItem::UpdateView()
{
    GCityNameText->SetText(_info->name());
    GLevelText->SetText(LevelText(_info->level));
    // Reversed, so a capital gets page 0 and another city page 1. Keep the negation unless the
    // design's pages change too.
    SetPage("isCapital", !_info->isCapital);
}
