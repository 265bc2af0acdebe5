/*
 * Shows one logged battle event as an icon that grows in, blinks near its end and shrinks away.
 * SetData must come before the timers run out, because they and the click hand the bubble back to
 * the row it names. The bubble doesn't take itself off the row: it calls Remove, and the row later
 * answers with Leave.
 */
#include "client/battle/hud/status/PanelBubbleItem.h"

#include "client/battle/camera/TerrainCamera.h"
#include "client/battle/hud/status/PanelBubbleMain.h"
#include "client/core/ConfigSets.h"
#include "client/ui/panels/ShowIcon.h"
#include "config/tables/Lists.h"
#include "config/tables/settings.h"

PANEL(PanelBubbleItem, nodes(GIconLoader));

void PanelBubbleItem::SetData(PanelBubbleMain& shownIn, const Log& log)
{
    _row = &shownIn;
    _logInfo = log;
    SkeinPanel::SetData();
}

static Tween Scale(const Ref<ui::Container>& node, float from, float to)
{
    return Tween::Run(node.Get(), "scale", from, to, PanelBubbleItem::MoveSeconds,
                      [node](float scale) {
                          node->SetScale({scale, scale});
                      })
        .SetEase(Ease::Linear);
}

void PanelBubbleItem::Start()
{
    Panel->onClick.Add(this, &PanelBubbleItem::OnJumpClick);
    const auto& settings = Config<TClientConfig>();
    const int32_t shown = settings.Int("MessageBubbleShowTime", 120);
    // With the defaults, blinking starts after 120 - 10 = 110 seconds and the removal is asked for
    // after 120.
    After(shown - settings.Int("MessageBubbleBlinkingTime", 10), [this] { PlayAlpha(); });
    After(shown, [this] { _row->Remove(this); });
    Scale(Panel, 0, 1);
    SetStart();
}

void PanelBubbleItem::UpdateView()
{
    // The row lets in only logs whose template exists and has an icon, so the result of Get needs
    // no check.
    ShowIcon(GIconLoader, Config<TLogTemplate>().Get(_logInfo.template_)->icon());
}

void PanelBubbleItem::OnJumpClick(ui::Event&)
{
    // A log without two readable numbers has no place to go to; the bubble then stays until its
    // time is up.
    if (_row->IsMoving() || _logInfo.paramMap.size() < 2) return;
    const auto x = config::ReadFloat(_logInfo.paramMap[0]->value()),
               z = config::ReadFloat(_logInfo.paramMap[1]->value());
    if (!x || !z) return;
    TerrainCamera::Instance()->LookAtLogicPos({*x, 0, *z});
    _row->Remove(this);
}

// --- How it moves

void PanelBubbleItem::Leave()
{
    // The handler holds the node through the shrinking and destroys it at the end.
    Scale(Panel, 1, 0).OnEnd([node = Panel] { node->Destroy(); });
}

void PanelBubbleItem::MoveTo(float x)
{
    Tween::Run(Panel.Get(), "x", Panel->GetX(), x, MoveSeconds, [node = Panel](float place) {
        node->SetX(place);
    }).SetEase(Ease::Linear);
}

void PanelBubbleItem::PlayAlpha()
{
    Tween::Run(Panel.Get(), "alpha", 1.f, 0.5f, 1, [node = Panel](float alpha) { node->SetAlpha(alpha); })
        .SetEase(Ease::Linear)
        .ThereAndBack()
        .Endless();
}
