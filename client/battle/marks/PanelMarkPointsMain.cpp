/*
 * Lists the player's own marks and those of the alliance in two sections that fold, and draws them
 * anew whenever PointMarks reports a change.
 */
#include "client/battle/marks/PanelMarkPointsMain.h"

#include "client/battle/marks/PanelMarkPointsItem.h"
#include "client/battle/marks/PanelMarkPointsTitle.h"
#include "client/battle/marks/PointMarks.h"
#include "client/ui/panels/SkeinManager.h"

PANEL(PanelMarkPointsMain, nodes(ItemList));

void PanelMarkPointsMain::Start()
{
    PointMarks::Instance()->OnChange.Add(this, &PanelMarkPointsMain::TryUpdateView);
    SetStart();
    SetData();
}

void PanelMarkPointsMain::UpdateView()
{
    // DrawSection just appends, so the old rows must go back to the pool first.
    ItemList->ReturnItems();
    DrawSection(false);
    DrawSection(true);
}

void PanelMarkPointsMain::DrawSection(bool isGang)
{
    const auto marks = PointMarks::Instance()->Get(isGang);
    SkeinManager::GListAddItemFromPool<PanelMarkPointsTitle>(ItemList)->SetData(
        isGang, static_cast<int32_t>(marks.size()), !_isFolded[isGang], [this, isGang] {
            // The title is drawn even when folded, so that a tap can open the section again.
            _isFolded[isGang] = !_isFolded[isGang];
            UpdateView();
        });
    if (_isFolded[isGang]) return;
    for (const auto& mark : marks)
        SkeinManager::GListAddItemFromPool<PanelMarkPointsItem>(ItemList)->SetData(mark);
}
