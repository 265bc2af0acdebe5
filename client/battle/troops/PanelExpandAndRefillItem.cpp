/*
 * Shows one troop with the price of refilling or expanding it, and lets a tap through only if
 * nothing stands in the way. UpdateView works out the price for the mode, derives the obstacle
 * from it and remembers that for OnTroopsClick. The obstacle is therefore as old as the last
 * drawing, and new totals or troop data have to come in through SetData to change it.
 */
#include "client/battle/troops/PanelExpandAndRefillItem.h"

#include "client/battle/troops/TroopIcon.h"
#include "client/battle/troops/TroopRows.h"
#include "client/session/reports/Monitor.h"
#include "client/technology/TroopSkinManager.h"
#include "client/ui/panels/ShowIcon.h"

#include <algorithm>

PANEL(PanelExpandAndRefillItem,
      nodes(NameText, CurLevelText, NextLevelText, CurHpValueText, MaxHpValueText, IconLoader, HPSlider, CostList),
      clicks(), controllers(IsGangTab, ErrorText_Change, SkinMirage_Show));

void PanelExpandAndRefillItem::SetData(const Shared<SupplyBean>& troop, Mode why, int32_t money, int32_t people,
                                       std::function<void(const SupplyBean&)> tapped)
{
    _data = troop;
    _mode = why;
    _totalMoney = money;
    _totalPeople = people;
    ClickCallback = std::move(tapped);
    SkeinPanel::SetData();
}

void PanelExpandAndRefillItem::Start()
{
    Panel->onClick.Add(this, &PanelExpandAndRefillItem::OnTroopsClick);
    SetStart();
}

void PanelExpandAndRefillItem::UpdateView()
{
    NameText->SetText(_data->unit());
    CurLevelText->SetText(std::to_string(_data->armyLevel));
    SetPage("IsGangTab", _mode == Refill);
    ShowIcon(IconLoader, TroopIcon(_data->weaponId));
    SetPage("SkinMirage_Show", TroopSkinManager::Instance()->IsDiffEffectAndShow(_data->weaponId));
    HPSlider->SetMax(100);
    // The bar runs from 0 to 100, so 150 of 200 hp gives 75. Starting with 100.0 keeps the
    // division from dropping the fraction.
    HPSlider->SetValue(_data->maxHp > 0 ? 100.0 * _data->currHp / _data->maxHp : 0);
    CurHpValueText->SetText(std::to_string(_data->currHp));
    MaxHpValueText->SetText(std::to_string(_data->maxHp));

    // ExpandCost also writes NextLevelText, so it has to run on each drawing in Expand mode.
    // Refill mode leaves that text alone.
    const Cost cost = _mode == Refill ? RefillCost() : ExpandCost();
    _obstacle = FindObstacle(cost);
    SetPage("ErrorText_Change", _obstacle);
    ShowTroopCost(CostList, {.time = TroopWndManager::GetDurationStr(cost.seconds),
                             .money = {.current = cost.money, .isEnough = cost.money <= _totalMoney},
                             .people = {.current = cost.people, .isEnough = cost.people <= _totalPeople},
                             .materials = {.text = "x" + std::to_string(cost.materials)}});
}

PanelExpandAndRefillItem::Cost PanelExpandAndRefillItem::RefillCost() const
{
    constexpr int64_t Second = 1000;
    // Milliseconds become whole seconds, rounded up: 1500 gives 2499 / 1000 = 2, while 2000 stays
    // 2 and 0 stays 0. The sum is made in 64 bits, before the cast.
    return {static_cast<int32_t>((_data->costTime + Second - 1) / Second), _data->costMoney, _data->costPeople,
            _data->costMaterials};
}

// To the highest level that can be paid for; when there is none, to the next one.
PanelExpandAndRefillItem::Cost PanelExpandAndRefillItem::ExpandCost()
{
    const TroopWndManager::Price price = TroopWndManager::PriceOf(*_data);
    int32_t level =
        TroopWndManager::ToExpandMaxLevel(_data->armyLevel, price, {_totalMoney, _totalPeople, _data->materials});
    // The level comes back unchanged when not even one step can be paid. At level 3 the row then
    // shows the price of level 4, and FindObstacle can name what is lacking for it. If the means
    // reach to level 5, the price covers both steps from 3 to 5.
    if (level == _data->armyLevel) level = std::min(level + 1, TroopWndManager::GetBattleLimitMaxExpandLevel());
    NextLevelText->SetText(std::to_string(level));
    const ConsumeResInfo cost = TroopWndManager::GetExpandConsumeRes(_data->armyLevel, level, price);
    return {ToInt(cost.costTime), ToInt(cost.costMoney), ToInt(cost.costPeople), ToInt(cost.costMaterials)};
}

PanelExpandAndRefillItem::Obstacle PanelExpandAndRefillItem::FindObstacle(const Cost& cost) const
{
    // Only the first obstacle found is shown, so the order decides what the player reads. A troop
    // at the highest level is reported as full even if it is damaged too. Both tests are for
    // expanding only; a refill goes straight on to the prices, with money before people and
    // materials.
    if (_mode == Expand && _data->armyLevel >= TroopWndManager::GetCurBattleLimitMaxExpandLevel()) return IsFull;
    if (_mode == Expand && _data->currHp < _data->maxHp) return IsDamaged;
    return cost.money > _totalMoney            ? LacksMoney
           : cost.people > _totalPeople        ? LacksPeople
           : cost.materials > _data->materials ? LacksMaterials
                                               : Nothing;
}

void PanelExpandAndRefillItem::OnTroopsClick(ui::Event&)
{
    if (_obstacle != Nothing) return;
    const Shared<SupplyBean> troop = _data; // the list may be drawn anew meanwhile
    ClickCallback(*troop);
    if (_mode == Refill)
        Monitor::FillupTroop(troop->weaponId);
    else
        Monitor::LevelupTroop(troop->weaponId, troop->armyLevel + 1);
}
