#pragma once

#include "client/battle/troops/TroopWndManager.h"
#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/ls/supplyArmy.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/ProgressBar.h"
#include "toolkit/widgets/Text.h"

// A troop that can be refilled, or expanded: what that takes, and why it can't be done now. A tap does it.
class PanelExpandAndRefillItem : public SkeinPanel {
public:
    Ref<ui::Text> NameText, CurLevelText, NextLevelText, CurHpValueText, MaxHpValueText;
    Ref<ui::Loader> IconLoader;
    Ref<ui::ProgressBar> HPSlider;
    Ref<ui::List> CostList;

    enum Mode { Refill, Expand };
    // With the player's money and people.
    void SetData(const Shared<SupplyBean>& troop, Mode mode, int32_t money, int32_t people,
                 std::function<void(const SupplyBean&)> tapped);

protected:
    void Start() override;
    void UpdateView() override;

private:
    // What stands in the way. The numbers are pages of "ErrorText_Change".
    enum Obstacle { Nothing, IsDamaged, IsFull, LacksMoney, LacksPeople, LacksMaterials };
    struct Cost {
        int32_t seconds = 0, money = 0, people = 0, materials = 0;
    };
    Cost RefillCost() const;
    Cost ExpandCost();
    Obstacle FindObstacle(const Cost& cost) const;
    void OnTroopsClick(ui::Event& event);

    Shared<SupplyBean> _data;
    Mode _mode = Refill;
    int32_t _totalMoney = 0, _totalPeople = 0;
    std::function<void(const SupplyBean&)> ClickCallback;
    Obstacle _obstacle = Nothing;
};
