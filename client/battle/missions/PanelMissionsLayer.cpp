/*
 * Fills the list for one group of missions and turns a click on a row into a submission. SetData
 * keeps the missions and their group, UpdateView makes a row of each, and the callback given to a
 * row comes back to Claim, which picks the ids for BattleMissionManager.
 */
#include "client/battle/missions/PanelMissionsLayer.h"

#include "client/battle/missions/PanelMissions_Mission.h"
#include "client/ui/panels/SkeinTools.h"
#include "config/tables/mission.h"

PANEL(PanelMissionsLayer, nodes(MissionItemList), controllers(mission_type));

void PanelMissionsLayer::SetData(std::vector<ExtMission> missions, BattleMissionManager::Group group)
{
    _data = std::move(missions);
    _tabType = group;
    SkeinPanel::SetData();
}

void PanelMissionsLayer::UpdateView()
{
    SetPage("mission_type", _tabType == BattleMissionManager::Minor);
    SkeinTools::SetGListData<PanelMissions_Mission>(
        MissionItemList, _data, [this](PanelMissions_Mission& row, const ExtMission& mission, int32_t) {
            // The callback holds a copy of the id, because it runs on a later click, when the
            // reference to this mission may no longer hold.
            row.SetData(mission, [this, id = mission.Proto->id] { Claim(id); });
        });
}

// Of minor ones all that wait, in one go.
void PanelMissionsLayer::Claim(int32_t mission) const
{
    std::vector<int32_t> ids;
    // With missions 4 and 6 Finished and 5 not, a click on 4 in the Minor group submits 4 and 6.
    // In another group it submits 4 alone.
    for (const ExtMission& each : _data)
        if (_tabType == BattleMissionManager::Minor ? each.State == MissionState::Finished : each.Proto->id == mission)
            ids.push_back(each.Proto->id);
    BattleMissionManager::Instance()->SubmitBattleMission(std::move(ids));
}
