/*
 * Writes the player's figures from one battle result into text labels. SetData keeps the result
 * and calls the base; UpdateView then copies the plain counts and calls Show once for each kind of
 * building and resource. The buildings are looked up by Centre and the resources by their GT_
 * number, in two separate maps.
 */
#include "client/profile/results/PanelBattlefieldResultStatistics.h"

#include "client/session/battlefield/Centres.h"
#include "config/GoodType.h"

#include <fmt/format.h>

PANEL(PanelBattlefieldResultStatistics,
      nodes(LevelLabel, ArmyCountLabel, LeaderLabel, RankLabel, KillCountLabel, LostCountLabel, ProduceCountLabel,
            KingArmyCountLabel, MaxCityCountLabel, MaxVillageCountLabel, MaxForceCountLabel, MaxResourceCountLabel,
            MaxPortCountLabel, FinalCityCountLabel, FinalVillageCountLabel, FinalForceCountLabel,
            FinalResourceCountLabel, FinalPortCountLabel, TotalGoldLabel, TotalSteelLabel, TotalRubberLabel,
            TotalOilLabel, FinalGoldLabel, FinalSteelLabel, FinalRubberLabel, FinalOilLabel));

void PanelBattlefieldResultStatistics::SetData(const Shared<BattlefieldResult>& result)
{
    _data = result;
    SkeinPanel::SetData();
}

static void Show(const Map<int32_t, Shared<LobbyRecordInfo>>& records, int32_t key, const Ref<ui::Text>& total,
                 const Ref<ui::Text>& current)
{
    // A kind that the server didn't list has no record, and both labels then say 0. A record with
    // total 8 and curr 3 puts 8 in the first label and 3 in the second.
    const Shared<LobbyRecordInfo>* record = records.Get(key);
    total->SetText(std::to_string(record ? (*record)->total : 0));
    current->SetText(std::to_string(record ? (*record)->curr : 0));
}

void PanelBattlefieldResultStatistics::UpdateView()
{
    KillCountLabel->SetText(std::to_string(_data->kill));
    LostCountLabel->SetText(std::to_string(_data->lost));
    ProduceCountLabel->SetText(std::to_string(_data->produce));
    KingArmyCountLabel->SetText(std::to_string(_data->aceForces));
    LevelLabel->SetText(std::to_string(_data->level));
    // What there is against its limit: 12 of 20 reads "12/20".
    ArmyCountLabel->SetText(fmt::format("{}/{}", _data->armyNum, _data->armyNumLimit));
    LeaderLabel->SetText(fmt::format("{}/{}", _data->leaderShip, _data->leaderShipLimit));
    RankLabel->SetText(std::to_string(_data->personalRank));

    // The pair of labels is always the total first and the current figure second; swapped, the two
    // would still compile and show the wrong way round.
    Show(_data->builds, Centre::City, MaxCityCountLabel, FinalCityCountLabel);
    Show(_data->builds, Centre::Village, MaxVillageCountLabel, FinalVillageCountLabel);
    Show(_data->builds, Centre::Force, MaxForceCountLabel, FinalForceCountLabel);
    Show(_data->builds, Centre::ResourcePoint, MaxResourceCountLabel, FinalResourceCountLabel);
    Show(_data->builds, Centre::Port, MaxPortCountLabel, FinalPortCountLabel);
    Show(_data->resources, GT_MONEY, TotalGoldLabel, FinalGoldLabel);
    Show(_data->resources, GT_STEEL, TotalSteelLabel, FinalSteelLabel);
    Show(_data->resources, GT_RUBBER, TotalRubberLabel, FinalRubberLabel);
    Show(_data->resources, GT_OIL, TotalOilLabel, FinalOilLabel);
}
