#pragma once

#include "client/battle/troops/TroopQueuePage.h"
#include "toolkit/widgets/Label.h"

// Troops are raised to higher levels here: a page of the troops window.
class PanelTroopsExpand : public TroopQueuePage {
public:
    static constexpr int32_t Type = 2;

    PanelTroopsExpand() : TroopQueuePage(Type, QuickType::ArmyAugment) {}

    Ref<ui::Label> GUnlockedPromptText;
    Ref<ui::List> ExpandList;
    Ref<ui::Text> MaxExpandLevel;
    void OnExpandAllClick(ui::Event& event);

    void Init() override;

protected:
    // What has been ordered brings the list by itself.
    void OnOtherList() override
    {
        if (!IsOrdering()) RequestQueue();
    }
    void Sort(Troops& troops) const override;
    void ShowTroops() override;
    int32_t QueueOf(const ArmyBuildingProduct& product) const override;
    void RequestCancel(const QueueItemData& entry) override;
    void FinishAtOnce(const SupplyBean& troop) override;

private:
    void ChooseLevel(const SupplyBean& troop);
    void Expand(std::vector<Shared<UpLevelBean>> armies);
};
