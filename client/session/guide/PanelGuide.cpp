#include "client/session/guide/PanelGuide.h"

#include "client/ui/panels/UIManager.h"
#include "toolkit/stage/Stage.h"
#include "toolkit/stage/Touch.h"
#include "toolkit/widgets/Button.h"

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

// The target may carry a button of its own, as a card does that tells more about what it sells.
static bool IsOnOwnButton(Ref<ui::Node> node, const ui::Node& target)
{
    for (bool isButton = false; node; node = node->GetParent()) {
        if (node.Get() == &target) return isButton;
        isButton = isButton || node.As<ui::Button>();
    }
    return false;
}

void PanelGuide::OnHandClick(ui::Event& event)
{
    if (!_target || !_callback) return;
    const auto done = std::exchange(_callback, nullptr);
    Panel->SetTouchable(false);
    // The player means what he sees there, not the hand's window over it.
    const Ref<ui::Node> meant = ui::Stage::NodeAt(event.place);
    if (_target->OnStage().Contains(event.place) && !IsOnOwnButton(meant, *_target)) return done(End::Tapped);
    done(End::Left);
    if (!meant) return;
    ui::Event tap(meant);
    tap.place = event.place;
    ui::Touch::Click(*meant, tap);
}
