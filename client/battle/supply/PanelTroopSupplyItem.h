/*
 * Holds one troop's supply data together with its tick, and derives from them what the owner adds
 * up for the ticked troops.
 */
#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/ls/supply.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/Text.h"

// A troop that can be supplied. The player ticks it.
class PanelTroopSupplyItem : public SkeinPanel {
public:
    Ref<ui::Text> GTroopNameText, GLevelText, GPlayerNameText;
    Ref<ui::Loader> GIconLoader;
    Ref<ui::List> GConsumeList;

    void SetData(const Shared<ArmySupplyBean>& bean, std::function<void()> selected);
    // Needs a bean, as do the costs below: SetData comes first.
    const MapObjId& Id() const { return _supplyBean->id; }
    bool IsSelected() const { return _isSelected; }
    // Tells nobody.
    void SetSelected(bool isSelected);

    // What fills the troop up.
    int32_t GetCostFood() const { return _supplyBean->maxfood - _supplyBean->food; }
    // With 35 of 100 left the cost is 65; a full troop costs 0.
    int32_t GetCostBullet() const { return _supplyBean->maxbullet - _supplyBean->bullet; }
    int32_t GetCostFuel() const { return _supplyBean->maxfuel - _supplyBean->fuel; }

protected:
    void Start() override;
    void UpdateView() override;

private:
    Shared<ArmySupplyBean> _supplyBean;
    // Runs on a click, not when the owner sets the tick.
    std::function<void()> _selected;
    bool _isSelected = false;
};
