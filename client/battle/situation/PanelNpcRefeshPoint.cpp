#include "client/battle/situation/PanelNpcRefeshPoint.h"

#include "engine/object/Tween.h"

PANEL(PanelNpcRefeshPoint);

void PanelNpcRefeshPoint::SetData(bool isNew)
{
    _isNew = isNew;
    SkeinPanel::SetData();
}

void PanelNpcRefeshPoint::UpdateView()
{
    if (!_isNew) return;
    Panel->SetPivot(Vector2(0.5f));
    Tween::Run(Panel.Get(), "scale", 1.f, 1.4f, 1, [panel = Panel](float scale) { panel->SetScale(Vector2(scale)); })
        .SetEase(Ease::Linear)
        .ThereAndBack()
        .Endless();
}
