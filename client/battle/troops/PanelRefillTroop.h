/*
 * Fills in the steps of TroopQueuePage for refilling: how troops are ordered and drawn, which
 * queue of a product counts, and what is sent to cancel or finish.
 */
#pragma once

#include "client/battle/troops/TroopQueuePage.h"
#include "toolkit/widgets/Label.h"

// Damaged troops are refilled here: a page of the troops window.
class PanelRefillTroop : public TroopQueuePage {
public:
    static constexpr int32_t Type = 1;

    PanelRefillTroop() : TroopQueuePage(Type, QuickType::ArmySupply) {}

    Ref<ui::Label> NotOpenPromptText;
    Ref<ui::List> RefillTroopList;
    void OnFillupQueueClick(ui::Event& event);

    void Init() override;

protected:
    void Sort(Troops& troops) const override;
    void ShowTroops() override;
    int32_t QueueOf(const ArmyBuildingProduct& product) const override;
    void RequestCancel(const QueueItemData& entry) override;
    void FinishAtOnce(const SupplyBean& troop) override;

private:
    // Checks neither slots nor costs; callers do that before they pass armies.
    void Refill(std::vector<MapObjId> armies);
};
