/*
 * Shows the main and the minor missions of the battle, one list item for each group that has any.
 * It draws from BattleMissionManager at once and asks the server for a fresh list, whose arrival
 * leads to a redraw through OnMissionChanged. When the panel goes, the missions count as seen and
 * that is saved.
 */
#include "client/battle/missions/PanelBattleMissions.h"

#include "client/battle/missions/CachedMissionData.h"
#include "client/battle/missions/PanelMissionsLayer.h"
#include "client/ui/panels/SkeinManager.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/mission.h"

#include <algorithm>

PANEL(PanelBattleMissions, nodes(MissionItemList), clicks(OnCloseClick), controllers(isNull));

// What is known shows at once; the answer goes to the manager, which tells when something has changed.
void PanelBattleMissions::Start()
{
    BattleMissionManager::Instance()->OnMissionChanged.Add(this, &PanelBattleMissions::TryUpdateView);
    AskToShow<LogicSynMissionDataReq, LogicSynMissionDataRep>(this);
    SetStart();
    SetData();
}

void PanelBattleMissions::UpdateView()
{
    MissionItemList->ReturnItems();
    // Both calls stand before the test below, since inside it the || would skip the minor group
    // whenever there is a main one.
    const bool hasMain = AddGroup(BattleMissionManager::Main), hasMinor = AddGroup(BattleMissionManager::Minor);
    // As long as the server hasn't answered, an empty list gets the same page as a filled one, so
    // the player isn't told too early that there is nothing.
    SetPage("isNull", hasMain || hasMinor || !BattleMissionManager::Instance()->IsKnown());
}

// What waits for the player comes first, and what is done last.
static bool IsBefore(const ExtMission& a, const ExtMission& b)
{
    const auto place = [](const ExtMission& mission) {
        const int order = mission.State == MissionState::Finished     ? 0
                          : mission.State == MissionState::Unfinished ? 1
                                                                      : 2;
        // Pairs compare by state first: a finished mission with sortId 9 is (0, 9) and precedes an
        // unfinished one with sortId 1, which is (1, 1).
        return std::pair(order, mission.Proto->sortId);
    };
    return place(a) < place(b);
}

bool PanelBattleMissions::AddGroup(BattleMissionManager::Group group)
{
    std::vector<ExtMission> missions;
    for (const auto& [id, mission] : BattleMissionManager::Instance()->Get())
        if (mission.Proto->isGoal == group) missions.push_back(mission);
    if (missions.empty()) return false;
    // Missions with equal state and sortId keep the order in which they came.
    std::ranges::stable_sort(missions, IsBefore);
    SkeinManager::GListAddItemFromPool<PanelMissionsLayer>(MissionItemList)->SetData(std::move(missions), group);
    return true;
}

void PanelBattleMissions::OnDestroy()
{
    CachedMissionData& seen = CachedMissionData::Instance();
    // They turn old only now, so CheckIsNewInBattle still tells the new ones while the panel is
    // open. The manager may be gone if the battle has ended; then only what is already noted gets
    // saved.
    if (const auto missions = BattleMissionManager::Instance())
        for (const auto& [id, mission] : missions->Get())
            seen.SetBattleMissionOld(id);
    seen.SaveConfig();
}
