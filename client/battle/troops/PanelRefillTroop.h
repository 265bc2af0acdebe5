#pragma once

#include "client/battle/troops/TroopQueuePage.h"
#include "client/ui/panels/RowsToRead.h"
#include "toolkit/widgets/Button.h"
#include "toolkit/widgets/Label.h"

// Damaged troops are refilled here: a page of the troops window.
class PanelRefillTroop : public TroopQueuePage {
public:
    static constexpr int32_t Type = 1;

    PanelRefillTroop() : TroopQueuePage(Type, QuickType::ArmySupply) {}

    Ref<ui::Label> NotOpenPromptText;
    Ref<ui::List> RefillTroopList;
    Ref<ui::Button> RefillAllBtn;
    void OnFillupQueueClick(ui::Event& event);

    void Init() override;

protected:
    void OnCreate() override;
    void Sort(Troops& troops) const override;
    void ShowTroops() override;
    int32_t QueueOf(const ArmyBuildingProduct& product) const override;
    void RequestCancel(const QueueItemData& entry) override;

private:
    std::vector<MapObjId> FindRefillable() const;
    void Refill(std::vector<MapObjId> armies);
    void OnArmyQuickCostRep(const ArmyQuickCostRep::Data& offer);
    void FinishAtOnce(const MapObjId& army, int32_t price);

    RowsToRead<MapObjId> _rows;
};
