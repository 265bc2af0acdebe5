/*
 * Asks for a yes to a payment in crystals and works out how many are missing. ShowCrystalCostBox
 * opens the panel and SetData stores the question, from which UpdateView writes the texts. A
 * confirm closes the panel and then runs the callback; a cancel just closes it.
 */
#include "client/ui/boxes/PanelConsumeCrystalDialog.h"

#include "client/core/texts/Localization.h"
#include "client/ui/PlayerState.h"
#include "client/ui/panels/FitHeight.h"
#include "client/ui/panels/UIManager.h"

PANEL(PanelConsumeCrystalDialog, nodes(GContentText, GCostText, GScoreCostText, GTargetCostText),
      clicks(OnConfirmClick, OnCancelClick), controllers(Exchange_IsShow));

void PanelConsumeCrystalDialog::SetData(const ui::Argument& content, int32_t cost, std::function<void()> confirm)
{
    _content = ui::RichText::Format("{0}", {content});
    _cost = cost;
    _actionConfirm = std::move(confirm);
    SkeinPanel::SetData();
}

void PanelConsumeCrystalDialog::UpdateView()
{
    constexpr float Highest = 1000;
    const int32_t lacking = _cost - GameUtils::CrystalNum();
    // The comparison gives the page: a cost of 120 with 100 owned lacks 20 and selects page 1,
    // while 150 owned gives -30 and page 0.
    Panel->GetController("Exchange_IsShow")->SetSelectedIndex(lacking > 0);
    GScoreCostText->SetText(std::to_string(lacking));
    GTargetCostText->SetText(std::to_string(lacking));
    GContentText->SetText(_content);
    GCostText->SetText(_cost == 0 ? Localization::Get("LobbyOfficerRecruit_Free") : "x" + std::to_string(_cost));
    FitHeight(Panel, GContentText->GetParent(), Highest, Panel->GetHeight());
}

// Closed even when the action fails, and before it: what the action opens stays open.
void PanelConsumeCrystalDialog::OnConfirmClick(ui::Event&)
{
    // Taken out of the panel first: it outlives Close, and a second click finds nothing to run.
    const auto confirm = std::exchange(_actionConfirm, nullptr);
    Close();
    if (confirm) confirm();
}

Ref<PanelConsumeCrystalDialog> UIManager::ShowCrystalCostBox(const ui::Argument& content, int32_t cost,
                                                             std::function<void()> confirm)
{
    const auto box = AddPopupPanel<PanelConsumeCrystalDialog>();
    if (box) box->SetData(content, cost, std::move(confirm));
    return box;
}
