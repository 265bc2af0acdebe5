/*
 * Lists the buffs in force and switches the list between one row and an unfolded height. A change
 * of the buffs refills the list and then fits its height, while the arrow changes only the height.
 */
#include "client/battle/hud/status/PanelBuff.h"

#include "client/battle/detail/PanelBuffItem.h"
#include "client/battle/view/BattleBuffManager.h"

PANEL(PanelBuff, nodes(ItemList), clicks(OnArrowClick), controllers(state, showButton));

void PanelBuff::Start()
{
    BattleBuffManager::Instance()->Changed.Add(this, &PanelBuff::TryUpdateView);
    // Taken before SetData, since an update may already resize the list and the folded height
    // would be lost.
    _rowHeight = ItemList->GetHeight();
    SetData();
    SetStart();
}

void PanelBuff::UpdateView()
{
    const auto columns = static_cast<size_t>(ItemList->GetFlow().columns);
    SetPage("showButton", BattleBuffManager::Instance()->BuffInfoList().size() > columns);
    PanelBuffItem::ShowInForce(ItemList);
    FitHeight();
}

// One scrolls to the others: they would push the commands off the screen.
void PanelBuff::FitHeight()
{
    constexpr int MostUnfolded = 12;
    const bool isUnfolded = Panel->GetController("state")->GetSelectedIndex() == 1;
    if (isUnfolded && ItemList->CountChildren() > 0)
        ItemList->ResizeToFit(MostUnfolded);
    else
        ItemList->SetHeight(_rowHeight);
}

void PanelBuff::OnArrowClick(ui::Event&)
{
    const auto state = Panel->GetController("state");
    // Turns 0 into 1 and 1 into 0.
    state->SetSelectedIndex(1 - state->GetSelectedIndex());
    FitHeight();
}
