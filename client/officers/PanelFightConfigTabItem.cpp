/*
 * Shows one tab and turns taps on it into calls to its owner. An open tab reports its index, while
 * a locked one can only bring up the dialog that offers to open a plan.
 */
#include "client/officers/PanelFightConfigTabItem.h"

#include "client/core/ConfigSets.h"
#include "client/core/texts/Localization.h"
#include "client/officers/PanelUnlockedDialog.h"
#include "client/ui/panels/UIManager.h"
#include "config/tables/Lists.h"
#include "config/tables/settings.h"

PANEL(PanelFightConfigTabItem, nodes(GTitleText, GLockBtn), clicks(OnChangeItemClick, OnUnlockClick),
      controllers(state));

void PanelFightConfigTabItem::SetData(int32_t index, bool isLock, bool isSelected, int32_t itemNum,
                                      std::function<void(int32_t)> clickCallback, std::function<void()> openPlan)
{
    _index = index;
    _isLock = isLock;
    _isSelected = isSelected;
    _itemNum = itemNum;
    _clickCallback = std::move(clickCallback);
    _openPlan = std::move(openPlan);
    SkeinPanel::SetData();
}

void PanelFightConfigTabItem::UpdateView()
{
    // The index is part of the text key, so tab 2 needs a text named FIGHTOFFICER_TABTITLE_2.
    GTitleText->SetText(Localization::Get("FIGHTOFFICER_TABTITLE_" + std::to_string(_index)));
    SetPage("state", _isLock);
    Panel.As<ui::Button>()->SetSelected(_isSelected);
}

void PanelFightConfigTabItem::OnChangeItemClick(ui::Event&)
{
    if (!_isLock) _clickCallback(_index);
}

void PanelFightConfigTabItem::OnUnlockClick(ui::Event& event)
{
    // Stopped before the checks, so that a tap on the lock doesn't count as a tap on the tab even
    // when no dialog follows.
    event.Stop();
    const ClientConfig* setting = Config<TClientConfig>().Get("eAlternativePlanCost");
    const auto cost = setting ? config::ReadInts(setting->value(), ';') : std::vector<int32_t>();
    // The setting must hold exactly two numbers: "5;200" reaches the dialog as 5 and 200. Without
    // the setting the list is empty and nothing opens.
    if (!_isLock || cost.size() != 2) return;
    UIManager::Instance()->AddPopupPanel<PanelUnlockedDialog>()->SetData(cost[0], cost[1], _itemNum, _openPlan);
}
