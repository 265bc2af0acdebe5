/*
 * Shows a troop with its food, bullets and fuel, and lets a click tick or untick it. The owner
 * hands over the data and a callback, then asks the item whether it is ticked.
 */
#include "client/battle/supply/PanelTroopSupplyItem.h"

#include "client/battle/troops/TroopRows.h"
#include "client/technology/TroopSkinManager.h"
#include "client/ui/panels/ShowIcon.h"
#include "config/GoodType.h"

PANEL(PanelTroopSupplyItem, nodes(GTroopNameText, GLevelText, GPlayerNameText, GIconLoader, GConsumeList), clicks(),
      controllers(Card_IsSelected, SkinMirage_Show));

void PanelTroopSupplyItem::SetData(const Shared<ArmySupplyBean>& bean, std::function<void()> selected)
{
    _supplyBean = bean;
    _selected = std::move(selected);
    // An item can be given another troop, so the old tick must go.
    SetSelected(false);
    SkeinPanel::SetData();
}

void PanelTroopSupplyItem::Start()
{
    Panel->onClick.Add(this, [this](ui::Event&) {
        SetSelected(!_isSelected);
        // Called after the tick has changed, so the owner reads the new state. SetData must have
        // supplied the callback before a click.
        _selected();
    });
    SetStart();
}

void PanelTroopSupplyItem::SetSelected(bool isSelected)
{
    _isSelected = isSelected;
    SetPage("Card_IsSelected", isSelected);
}

void PanelTroopSupplyItem::UpdateView()
{
    GTroopNameText->SetText(_supplyBean->name());
    GPlayerNameText->SetText(_supplyBean->roleName());
    GLevelText->SetText(std::to_string(_supplyBean->armyLevel));
    SetPage("SkinMirage_Show", _supplyBean->effectSkinID != _supplyBean->showSkinID);
    ShowIcon(GIconLoader, TroopSkinManager::GetTroopSkinArtPrefixTextureName(_supplyBean->weaponType,
                                                                             TroopSkinManager::DEFAULT_SKINID));
    // Without this, each update would add three more rows.
    GConsumeList->ReturnItems();
    const auto add = [this](int32_t goods, int32_t left, int32_t most) {
        // The last value says whether the stock is full: 80 of 100 gives false, 100 of 100 true.
        AddGoodsRow(GConsumeList, goods, {left, most, left >= most});
    };
    add(GT_FOOD, _supplyBean->food, _supplyBean->maxfood);
    add(GT_BULLET, _supplyBean->bullet, _supplyBean->maxbullet);
    add(GT_FUEL, _supplyBean->fuel, _supplyBean->maxfuel);
}
