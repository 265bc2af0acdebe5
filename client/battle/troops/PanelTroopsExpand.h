#pragma once

#include "client/battle/troops/TroopQueuePage.h"
#include "toolkit/widgets/Button.h"
#include "toolkit/widgets/Label.h"

// Troops are raised to higher levels here: a page of the troops window.
class PanelTroopsExpand : public TroopQueuePage {
public:
    static constexpr int32_t Type = 2;

    PanelTroopsExpand() : TroopQueuePage(Type, QuickType::ArmyAugment) {}

    Ref<ui::Label> GUnlockedPromptText;
    Ref<ui::List> ExpandList;
    Ref<ui::Text> MaxExpandLevel;
    Ref<ui::Button> ExpandAllBtn;
    void OnExpandAllClick(ui::Event& event);

    void Init() override;
    // Raises troops that are in this place, for a page that shows them.
    static void Expand(SkeinPanel* page, const MapObjId& place, std::vector<Shared<UpLevelBean>> armies);

protected:
    void OnOtherList() override { Refresh(); }
    void Sort(Troops& troops) const override;
    void ShowTroops() override;
    int32_t QueueOf(const ArmyBuildingProduct& product) const override;
    void RequestCancel(const QueueItemData& entry) override;

private:
    void ChooseLevel(const SupplyBean& troop);
    std::vector<Shared<UpLevelBean>> FindExpandable() const;
};
