#pragma once

#include "client/events/DeadlineMissionInfo.h"
#include "protocol/codec/Shared.h"

#include <string>
#include <vector>

namespace qv {
struct ActivityInfo;
}

// What an activity is about: `type` of its row.
namespace ActivityType {
enum : int32_t {
    Tasks = 4,
    BattleTest = 5,
    Exchange = 10,
    Season = 11,
    Comeback = 13,
    Pass = 14,
    FirstCharge = 15,
    Growth = 16,
    Ranking = 17,
    FlipCards = 18,
    Spinner = 19,
    DrawOfficer = 20,
    GrowthFund = 21,
    BattleMerit = 22
};
}

// An activity of the role, with its tasks. The lobby's next list brings new ones: after a notice of
// DeadlineMissionManager, get it again by its id.
//
// Times are the servers' calendar in milliseconds, as ServerClock::Calendar. Times left are seconds, 0
// once the moment has passed.
struct DeadlineActiveInfo {
    explicit DeadlineActiveInfo(const ActivityData& activity);

    int32_t activityId = 0;
    int32_t state = 0;
    // What can be claimed comes first, what is done last.
    std::vector<Shared<DeadlineMissionInfo>> tasks;
    const ActivityInfo* active_info = nullptr; // none when the table doesn't know it
    // It shows, and rewards can be claimed.
    int64_t _activeBeginTime = 0, _activeEndTime = 0;
    // Its tasks can be done.
    int64_t _missionBeginTime = 0, _missionEndTime = 0;
    int32_t missionCount = 0;
    int32_t notFinishedMissionCount = 0;
    int32_t _invitePlayerType = 0;
    std::string _ranCode;
    int32_t used = 0;
    int32_t userNum = 0;

    static constexpr int32_t Bought = 2; // `used` of a pass or a fund
    bool IsBought() const { return used == Bought; }
    static constexpr int32_t FinalRewardTaken = 2; // `state` of a chapter that is done
    bool IsFinalRewardTaken() const { return state == FinalRewardTaken; }

    std::string GetTabTitle() const;
    std::string GetTitle() const;
    std::string GetContent() const;
    std::string GetTimeDesc() const;
    int32_t GetPrioprity() const;
    int32_t GetSuperscript() const;
    int32_t GetType() const;
    bool IsSeasonMission() const;
    // The window that shows it.
    const char* GetPrefabName() const;

    bool GetIsActive() const;
    bool GetIsInMissionTime() const;
    bool GetMissionIsStart() const;
    // Its tasks begin anew at midnight.
    bool IsDaily() const;
    // It shows for so long that a countdown would tell nothing.
    bool GetIsForeverMission() const;
    int64_t GetMissionStartLeftTime() const;
    int64_t GetMissionEndLeftTime() const;
    int64_t GetGetRewardEndLeftTime() const;

    bool AllIsComplete() const;
    // There is something to claim.
    bool GetHaveActiveCanGet() const;
    bool GetHaveActivityCanGetInPass(bool isBoughtActivityPass) const;
    bool GetHaveGrowthActiveCanGet() const;

    void UpdateTask(const LobbyRoleActivityRewardRep::Data& claimed);
    // In a window of their own.
    void ShowGetTask(const std::vector<int32_t>& taskIds) const;
    std::string GetStrRewards(int32_t taskId) const;

private:
    void ReadTimes();
    void Sort(std::vector<Shared<DeadlineMissionInfo>> all);
    bool IsDone(const DeadlineMissionInfo& task) const;
    bool IsClaimable(const DeadlineMissionInfo& task) const;
};
