#include "client/session/guide/PanelGuide.h"

#include "client/ui/panels/UIManager.h"

PANEL(PanelGuide, nodes(Point), clicks(OnHandClick));

void PanelGuide::SetData(Ref<ui::Node> target, std::function<void(End)> callback)
{
    _target = target;
    _callback = std::move(callback);
    UIManager::Instance()->SetIsShowGuidePanel(true);
    SkeinPanel::SetData();
}

void PanelGuide::OnDestroy()
{
    UIManager::Instance()->SetIsShowGuidePanel(false);
}

void PanelGuide::Update()
{
    if (!_callback) return;
    if (_target && _target->IsShown())
        PointAt(MiddleOf(*_target));
    else
        std::exchange(_callback, nullptr)(End::Gone);
}

void PanelGuide::OnHandClick(ui::Event& event)
{
    if (!_target || !_callback) return;
    std::exchange(_callback, nullptr)(_target->OnStage().Contains(event.place) ? End::Tapped : End::Left);
}
