/*
 * Draws the card of a troop with its level, strength, cargo and supplies, and lets a click switch
 * its selection. SetData keeps the bean, clears the selection and fills the whole card, using
 * ShowStrength and ShowSupplies, which read the kept bean. The owner hears of clicks through the
 * callback and reads the state with Selected.
 */
#include "client/battle/troops/PanelTroopsListItem.h"

#include "client/battle/troops/TroopRows.h"
#include "client/technology/TroopSkinManager.h"
#include "client/ui/panels/ShowIcon.h"
#include "config/GoodType.h"

PANEL(PanelTroopsListItem,
      nodes(NameText, RoleNameText, LevelText, GToExpandLevelText, CurSliderValueText, MaxSliderValueText, CapacityText,
            IconLoader, ProcessSlider, DetailInfoList),
      clicks(), controllers(Card_IsSelected, IsGangTab, IsCapacity, SkinMirage_Show, expandNextLv_show));

void PanelTroopsListItem::Start()
{
    Panel->onClick.Add(this, [this](ui::Event&) {
        // Switched before the callback runs, so that whoever counts the selected cards there sees
        // the new state.
        SetSelected(!_selected);
        if (_selectCallback) _selectCallback();
    });
}

void PanelTroopsListItem::SetSelected(bool isSelected)
{
    _selected = isSelected;
    // The state is kept even when there is no Panel to show it on.
    if (Panel) Panel->GetController("Card_IsSelected")->SetSelectedIndex(isSelected);
}

void PanelTroopsListItem::SetData(const Shared<StockBean>& troop, bool isGangTroops, std::function<void()> selected,
                                  int32_t toExpandLevel)
{
    _stockBean = troop;
    _selectCallback = std::move(selected);
    // The card may have shown another troop before, whose selection must not pass to this one.
    SetSelected(false);
    const auto setPage = [this](const char* controller, bool page) {
        Panel->GetController(controller)->SetSelectedIndex(page);
    };
    NameText->SetText(troop->name());
    RoleNameText->SetText(troop->roleName());
    LevelText->SetText(std::to_string(troop->armyLevel));
    GToExpandLevelText->SetText(std::to_string(toExpandLevel));
    setPage("expandNextLv_show", toExpandLevel > 0);
    setPage("IsGangTab", isGangTroops);
    // Marks a troop that is shown in a skin other than its own.
    setPage("SkinMirage_Show", troop->skinId != troop->showSkinId);
    setPage("IsCapacity", troop->maxCapacity > 0);
    CapacityText->Fill({troop->currCapacity, troop->maxCapacity});
    ShowIcon(IconLoader, TroopSkinManager::GetTroopSkinArtPrefixTextureName(troop->type.weapType, troop->showSkinId));
    ShowStrength();
    ShowSupplies();
}

void PanelTroopsListItem::ShowStrength()
{
    ProcessSlider->SetMax(100);
    // A percentage: 50 of 200 gives 25. 100.0 keeps the division from dropping fractions, and a
    // maxHp of 0 gives 0 instead of a division by zero.
    ProcessSlider->SetValue(_stockBean->maxHp > 0 ? 100.0 * _stockBean->currHp / _stockBean->maxHp : 0);
    CurSliderValueText->SetText(std::to_string(_stockBean->currHp));
    MaxSliderValueText->SetText(std::to_string(_stockBean->maxHp));
}

void PanelTroopsListItem::ShowSupplies()
{
    constexpr float MIN_SUPPLY_FAT = 0.2f;
    const StockBean& troop = *_stockBean;
    const struct {
        eGoodType goods;
        int32_t left, most;
    } supplies[] = {{GT_BULLET, troop.bullet, troop.maxbullet},
                    {GT_FUEL, troop.fuel, troop.maxfuel},
                    {GT_FOOD, troop.food, troop.maxfood}};
    // The rows of the last filling go back first, or the new ones would be added below them.
    DetailInfoList->ReturnItems();
    // The last value tells whether at least a fifth is left: of 100, 20 is enough and 19 is not. A
    // maximum of 0 counts as enough.
    for (const auto& [goods, left, most] : supplies)
        AddGoodsRow(DetailInfoList, goods,
                    {left, most, static_cast<float>(most) * MIN_SUPPLY_FAT <= static_cast<float>(left)});
}
