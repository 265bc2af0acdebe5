#pragma once

#include "client/profile/results/BattlefieldResult.h"
#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Text.h"

// The player's figures: of the battle, of what was held and of what came in.
class PanelBattlefieldResultStatistics : public SkeinPanel {
public:
    Ref<ui::Text> LevelLabel, ArmyCountLabel, LeaderLabel, RankLabel;
    Ref<ui::Text> KillCountLabel, LostCountLabel, ProduceCountLabel, KingArmyCountLabel;
    // The most at any time, and at the end.
    Ref<ui::Text> MaxCityCountLabel, MaxVillageCountLabel, MaxForceCountLabel, MaxResourceCountLabel, MaxPortCountLabel;
    Ref<ui::Text> FinalCityCountLabel, FinalVillageCountLabel, FinalForceCountLabel, FinalResourceCountLabel,
        FinalPortCountLabel;
    // All that came in, and what was left.
    Ref<ui::Text> TotalGoldLabel, TotalSteelLabel, TotalRubberLabel, TotalOilLabel;
    Ref<ui::Text> FinalGoldLabel, FinalSteelLabel, FinalRubberLabel, FinalOilLabel;

    void SetData(const Shared<BattlefieldResult>& result);

protected:
    void UpdateView() override;

private:
    Shared<BattlefieldResult> _data;
};
