#include "client/session/guide/PanelGuide.h"

#include "client/ui/panels/UIManager.h"

PANEL(PanelGuide, nodes(Point), clicks(OnHandClick));

void PanelGuide::SetData(Ref<ui::Node> target, std::function<void(bool)> callback)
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
        std::exchange(_callback, nullptr)(false);
}

// A near miss is meant for it, too.
void PanelGuide::OnHandClick(ui::Event& event)
{
    const bool isHit =
        _target && glm::distance(event.place, MiddleOf(*_target)) < glm::length(_target->GetSize());
    if (_callback && isHit) std::exchange(_callback, nullptr)(true);
}
