/*
 * Lets the player pick a level for one troop and prices the way there. The slider, the plus and
 * minus buttons and the first drawing all go through Choose, which bounds the level and has
 * ChangeSliderRefresh redraw whatever depends on it. Choose allows levels that can't be paid for,
 * so that their price can be seen; CanExpand alone decides whether the order may go out.
 * UpdateView has to read the highest level before its first Choose.
 */
#include "client/battle/troops/PanelExpandDialog.h"

#include "client/battle/objects/ActorKind.h"
#include "client/battle/troops/TroopIcon.h"
#include "client/ui/panels/ShowIcon.h"

#include <algorithm>
#include <cmath>

PANEL(PanelExpandDialog,
      nodes(GPreIconLoader, GNextIconLoader, GPreLevelText, GPreNameText, GNextLevelText, GNextNameText, GTimeText,
            GSelectedExpandLevelText, GConsumeList, GSelectedExpandSlider),
      clicks(OnSubClick, OnAddClick, OnExpandClick, OnCloseClick), controllers(slidingBar_grayed, expandBTN_grayed));

void PanelExpandDialog::SetData(int32_t totalMoney, int32_t totalPeople, const SupplyBean& supplyBean, Answer expand)
{
    _stock = {totalMoney, totalPeople, supplyBean.materials};
    _supplyBean = supplyBean;
    _expandCallback = std::move(expand);
    SkeinPanel::SetData();
}

void PanelExpandDialog::Start()
{
    // The slider may stop between two levels; rounding up turns 3.2 into 4.
    GSelectedExpandSlider->onChange.Add(
        this, [this](ui::Event&) { Choose(ToInt(std::ceil(GSelectedExpandSlider->GetValue()))); });
    SetStart();
}

int32_t PanelExpandDialog::MostAffordable() const
{
    return TroopWndManager::ToExpandMaxLevel(_supplyBean.armyLevel, TroopWndManager::PriceOf(_supplyBean), _stock);
}

bool PanelExpandDialog::CanExpand() const
{
    return _toExpandLevel > _supplyBean.armyLevel && _toExpandLevel <= MostAffordable();
}

void PanelExpandDialog::UpdateView()
{
    const std::string icon = TroopIcon(_supplyBean.weaponId);
    const std::string name = ActorKind::GetArmyTypeString(_supplyBean.weaponId);
    for (const Ref<ui::Loader>& loader : {GPreIconLoader, GNextIconLoader})
        ShowIcon(loader, icon);
    for (const Ref<ui::Text>& text : {GPreNameText, GNextNameText})
        text->SetText(name);
    GPreLevelText->SetText(std::to_string(_supplyBean.armyLevel));
    _maxExpandLevel = TroopWndManager::GetCurBattleLimitMaxExpandLevel();
    // With a single level left to choose, there is nothing to slide.
    SetPage("slidingBar_grayed", _maxExpandLevel - _supplyBean.armyLevel == 1);
    // Starts at the best level that can be paid for. If that is just the present level, say 3,
    // Choose lifts it to 4, and CanExpand then finds 4 above 3 and grays the button.
    Choose(MostAffordable());
}

void PanelExpandDialog::Choose(int32_t level)
{
    const int32_t lowest = _supplyBean.armyLevel + 1;
    // std::clamp needs a lower bound that is not above the upper one. For a troop already at the
    // highest level, say 5 of 5, lowest is 6, so the upper bound is raised to 6 as well.
    _toExpandLevel = std::clamp(level, lowest, std::max(lowest, _maxExpandLevel));
    ChangeSliderRefresh();
}

void PanelExpandDialog::ChangeSliderRefresh()
{
    const ConsumeResInfo cost = TroopWndManager::GetExpandConsumeRes(_supplyBean.armyLevel, _toExpandLevel,
                                                                     TroopWndManager::PriceOf(_supplyBean));
    GNextLevelText->SetText(std::to_string(_toExpandLevel));
    GSelectedExpandLevelText->SetText(std::to_string(_toExpandLevel));
    GTimeText->SetText(TroopWndManager::GetDurationStr(ToInt(cost.costTime)));
    // Without this the three rows would be added again at each change of level.
    GConsumeList->ReturnItems();
    InitConsume("gMoney", cost.costMoney, _stock.money);
    InitConsume("gPeople", cost.costPeople, _stock.people);
    InitConsume("icon_weapon", cost.costMaterials, _stock.materials);
    GSelectedExpandSlider->SetMin(_supplyBean.armyLevel + 1);
    GSelectedExpandSlider->SetMax(_maxExpandLevel);
    GSelectedExpandSlider->SetValue(_toExpandLevel);
    SetPage("expandBTN_grayed", !CanExpand());
}

void PanelExpandDialog::InitConsume(const char* icon, float price, int32_t owned)
{
    const Ref<ui::Container> label = GConsumeList->AddItem();
    if (!label) return;
    ShowIcon(label, icon, "基础包");
    label->SetText(std::to_string(ToInt(price)));
    // Compares the same whole number that the label shows, so colour and text agree: 80 owned
    // against a price of 100 selects page 1, and 100 against 100 selects page 0.
    label->GetController("numberColor_change")->SetSelectedIndex(owned < ToInt(price));
}

void PanelExpandDialog::OnExpandClick(ui::Event&)
{
    if (!CanExpand()) return;
    // Everything the answer needs is taken out of the members before Close, so nothing is read
    // from the closed dialog. The answer runs last and is free to open another window.
    const Answer answer = std::move(_expandCallback);
    const MapObjId army = _supplyBean.army;
    const int32_t level = _toExpandLevel;
    Close();
    if (answer) answer(army, level);
}
