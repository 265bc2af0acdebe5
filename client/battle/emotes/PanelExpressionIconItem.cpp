/*
 * Fills the two emote panels, picture and words, from a row of the emote table and passes clicks
 * on to whoever set a callback.
 */
#include "client/battle/emotes/PanelExpressionIconItem.h"

#include "client/battle/emotes/PanelExpressionDialogItem.h"
#include "client/ui/panels/ShowIcon.h"
#include "config/tables/army.h"
#include "toolkit/widgets/Button.h"

PANEL(PanelExpressionIconItem, nodes(GIconLoader));
PANEL(PanelExpressionDialogItem, nodes(GContentText));

void PanelExpressionIconItem::Start()
{
    Panel->onClick.Add(this, [this](ui::Event&) {
        if (_clickCallback) _clickCallback();
    });
    SetStart();
}

void PanelExpressionIconItem::SetData(const CombatExpression& expression, std::function<void()> click, bool isSelected)
{
    // Only the address is kept, so the row has to outlive the panel. All three fields are set
    // before the base class is told that there is data.
    _expressionInfo = &expression;
    _clickCallback = std::move(click);
    _isSelected = isSelected;
    SkeinPanel::SetData();
}

void PanelExpressionIconItem::UpdateView()
{
    ShowIcon(GIconLoader, _expressionInfo->icon(), "表情");
    if (const auto button = Panel.As<ui::Button>()) button->SetSelected(_isSelected);
}

void PanelExpressionDialogItem::UpdateView()
{
    PanelExpressionIconItem::UpdateView();
    GContentText->SetText(Expression().description());
}
