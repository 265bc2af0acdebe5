/*
 * Declares the list of one mission group, which keeps its own missions so that rows and claims are
 * both worked out from the same data.
 */
#pragma once

#include "client/battle/missions/BattleMissionManager.h"
#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/List.h"

// A group of missions in their window.
class PanelMissionsLayer : public SkeinPanel {
public:
    Ref<ui::List> MissionItemList;

    void SetData(std::vector<ExtMission> missions, BattleMissionManager::Group group);

protected:
    void UpdateView() override;

private:
    void Claim(int32_t mission) const;

    std::vector<ExtMission> _data;
    BattleMissionManager::Group _tabType = BattleMissionManager::Main;
};
