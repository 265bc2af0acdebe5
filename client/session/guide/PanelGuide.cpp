/*
 * Keeps the hand on a target node, frame by frame, until the player taps it or it is no longer
 * shown. Either way the callback is emptied before it runs, so it runs once, and Update then does
 * nothing.
 */
#include "client/session/guide/PanelGuide.h"

#include "client/ui/panels/UIManager.h"
#include "toolkit/stage/Stage.h"
#include "toolkit/stage/Touch.h"

PANEL(PanelGuide, nodes(Point), clicks(OnHandClick));

void PanelGuide::SetData(Ref<ui::Node> target, std::function<void()> callback)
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
        std::exchange(_callback, nullptr)();
}

// The player means what he sees there, not the hand's window over it.
void PanelGuide::OnHandClick(ui::Event& event)
{
    // Untouchable only for the lookup, so that NodeAt passes over this panel and finds what lies
    // below.
    Panel->SetTouchable(false);
    const Ref<ui::Node> meant = ui::Stage::NodeAt(event.place);
    Panel->SetTouchable(true);
    const bool isHit = _target && _target->OnStage().Contains(event.place);
    if (_callback && isHit) std::exchange(_callback, nullptr)();
    if (!meant) return;
    // The tap is passed on even when it missed the target.
    ui::Event tap(meant);
    tap.place = event.place;
    ui::Touch::Click(*meant, tap);
}
