/*
 * Lets a point's panel grow and shrink without end, unless SeenPoints already has the point's id
 * when the view is updated.
 */
#include "client/battle/situation/PanelNpcRefeshPoint.h"

#include "client/battle/situation/SeenPoints.h"
#include "config/tables/territory.h"
#include "engine/object/Tween.h"

PANEL(PanelNpcRefeshPoint);

void PanelNpcRefeshPoint::SetData(const NpcRefresh& point)
{
    // Just the address is kept, so the row must outlive this panel.
    _npcRefreshConfig = &point;
    SkeinPanel::SetData();
}

void PanelNpcRefeshPoint::UpdateView()
{
    if (SeenPoints::Has(SeenPoints::NpcRefresh, std::to_string(_npcRefreshConfig->id))) return;
    Panel->SetPivot(Vector2(0.5f));
    Tween::Run(Panel.Get(), "scale", 1.f, 1.4f, 1, [panel = Panel](float scale) { panel->SetScale(Vector2(scale)); })
        .SetEase(Ease::Linear)
        .ThereAndBack()
        .Endless();
}
