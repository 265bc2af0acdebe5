/*
 * Turns the lobby's data for one activity and its table row into a record that answers what to
 * show, how long it lasts and what can be claimed. The constructor settles the purchase first,
 * then the times, then the order of the tasks, because sorting depends on whether the pass is
 * bought. Later questions compare the stored times with the servers' calendar at that moment. A
 * claim changes a task in place through UpdateTask, and ShowGetTask then reads the count stored
 * there.
 */
#include "client/events/DeadlineActiveInfo.h"

#include "client/core/ConfigSets.h"
#include "client/core/texts/Localization.h"
#include "client/core/time/ServerClock.h"
#include "client/core/time/UtilityTools.h"
#include "client/shop/pay/Catalogue.h"
#include "client/ui/goods/ShowInfo.h"
#include "client/ui/panels/UIManager.h"
#include "config/tables/activity.h"

#include <algorithm>

using State = DeadlineMissionInfo::State;

DeadlineActiveInfo::DeadlineActiveInfo(const ActivityData& activity)
    : activityId(activity.activityId), state(activity.state),
      active_info(Config<TActivityInfo>().Get(activity.activityId)), _invitePlayerType(activity.type),
      _ranCode(activity.ranCode()), used(activity.used), userNum(activity.useNum)
{
    // A purchase known to the catalogue overrides what the lobby sent. It must be settled before
    // Sort, since IsClaimable asks IsBought.
    if (Catalogue::Instance()->IsPaid(Catalogue::activityPass, activityId)) used = Bought;
    ReadTimes();
    const std::vector<int32_t> order =
        active_info ? config::ReadInts(active_info->taskId(), '|') : std::vector<int32_t>();
    // Place of a task that the row doesn't list. With "7|3|9", task 3 gets 1 and task 5 gets 1000,
    // so it follows the listed ones of its group.
    constexpr int32_t Last = 1000;
    std::vector<Shared<DeadlineMissionInfo>> all;
    for (const auto& [id, task] : activity.taskMap) {
        const auto place = std::ranges::find(order, id);
        const auto sortId = place == order.end() ? Last : static_cast<int32_t>(place - order.begin());
        all.push_back(Share(DeadlineMissionInfo(*task, activityId, sortId)));
    }
    Sort(std::move(all));
}

// A time that is none sets no bound.
void DeadlineActiveInfo::ReadTimes()
{
    // Without a row all four times stay 0. GetIsActive is then false, which keeps the activity out
    // of GetActiveMissions, though it can still be found by its id.
    if (!active_info) return;
    constexpr int64_t Never = 253402300799000; // the end of the year 9999
    const auto read = [](const std::string& text, int64_t otherwise) {
        return UtilityTools::ReadDate(text).value_or(otherwise);
    };
    // A missing begin becomes 0 and a missing end becomes Never, so the comparisons need no
    // special case. The cells are read without converting the time zone, because
    // ServerClock::Calendar counts in the same way.
    _activeBeginTime = read(active_info->limitTimeOpenTime(), 0);
    _activeEndTime = read(active_info->limitTimeCloseTime(), Never);
    _missionBeginTime = read(active_info->limitTimeStartTime(), 0);
    _missionEndTime = read(active_info->limitTimeEndTime(), Never);
    // Replaces the end from the row with the next midnight of the calendar. At 194400000, which is
    // day 2 at 06:00, this gives (2 + 1) * 86400000 = 259200000. It is worked out once, so only a
    // new record brings a later midnight.
    if (IsDaily())
        _missionEndTime = (ServerClock::Calendar() / UtilityTools::MILLIS_IN_DAY + 1) * UtilityTools::MILLIS_IN_DAY;
}

void DeadlineActiveInfo::Sort(std::vector<Shared<DeadlineMissionInfo>> all)
{
    const auto place = [this](const Shared<DeadlineMissionInfo>& task) {
        // Pairs compare the group first and the row's order second: a claimable task at place 5 is
        // (0, 5) and comes before an open one at place 1, which is (1, 1). The sort is stable, so
        // tasks that share the place Last keep the order of taskMap.
        return std::pair(IsDone(*task) ? 2 : IsClaimable(*task) ? 0 : 1, task->_sortId);
    };
    std::ranges::stable_sort(all, {}, place);
    tasks = std::move(all);
    missionCount = static_cast<int32_t>(tasks.size());
    notFinishedMissionCount =
        static_cast<int32_t>(std::ranges::count_if(tasks, [this](const auto& task) { return !IsDone(*task); }));
}

bool DeadlineActiveInfo::IsClaimable(const DeadlineMissionInfo& task) const
{
    // Once the free reward is taken, a buyer still has the paid one to claim, while for others
    // nothing is left. The same task therefore moves between claimable and done with the purchase.
    // GetHaveActivityCanGetInPass repeats these states and has to change along with them.
    return task._state == State::Finished || task._state == State::GetActivityPassPayReward ||
           (task._state == State::GetActivityPassFreeReward && IsBought());
}

bool DeadlineActiveInfo::IsDone(const DeadlineMissionInfo& task) const
{
    // Whatever is neither open nor claimable counts as done, which includes a task whose free
    // reward was taken without a purchase.
    return task._state != State::NotFinished && !IsClaimable(task);
}

// --- What its row says

// A row may name a text, or the key of one.
static std::string Resolve(const std::string& text)
{
    // An empty cell stays empty and isn't looked up as a key.
    return text.empty() ? text : Localization::Get(text);
}

std::string DeadlineActiveInfo::GetTabTitle() const
{
    return active_info ? active_info->tabTitle() : std::string();
}

std::string DeadlineActiveInfo::GetTitle() const
{
    return active_info ? Resolve(active_info->title()) : std::string();
}

std::string DeadlineActiveInfo::GetContent() const
{
    return active_info ? Resolve(active_info->info()) : std::string();
}

std::string DeadlineActiveInfo::GetTimeDesc() const
{
    return active_info ? Resolve(active_info->timeTips()) : std::string();
}

int32_t DeadlineActiveInfo::GetPrioprity() const
{
    return active_info ? active_info->order : 1;
}

int32_t DeadlineActiveInfo::GetSuperscript() const
{
    return active_info ? active_info->tabType : 0;
}

int32_t DeadlineActiveInfo::GetType() const
{
    return active_info ? active_info->type : 0;
}

bool DeadlineActiveInfo::IsSeasonMission() const
{
    return GetType() == ActivityType::Season;
}

const char* DeadlineActiveInfo::GetPrefabName() const
{
    // Types without a window of their own, among them Tasks, Season and BattleMerit, get the
    // common task list, as does an activity without a row, whose type is 0.
    switch (GetType()) {
    case ActivityType::BattleTest:
        return "PanelBattleTestActivite";
    case ActivityType::Exchange:
        return "PanelExchangeMultipleMain";
    case ActivityType::Comeback:
        return "PanelComebackMain";
    case ActivityType::Pass:
        return "PanelActivityPassMain";
    case ActivityType::FirstCharge:
        return "PanelFirstChargeActivity";
    case ActivityType::Growth:
        return "PanelGrowthActivity";
    case ActivityType::Ranking:
        return "PanelRankActive";
    case ActivityType::FlipCards:
        return "PanelFlipcardMain";
    case ActivityType::Spinner:
        return "PanelActivitySpinMain";
    case ActivityType::DrawOfficer:
        return "PanelDrawOfficerMain";
    case ActivityType::GrowthFund:
        return "PanelGrowthFundMain";
    default:
        return "PanelDeadlineMission";
    }
}

// --- Times

static int64_t SecondsTo(int64_t time)
{
    // The division drops the rest: 1999 ms give 1 and 999 ms give 0, so 0 also covers the last
    // second before the moment. ActivityPage adds a second for this reason.
    return std::max<int64_t>(0, time - ServerClock::Calendar()) / 1000;
}

static bool IsNowIn(int64_t begin, int64_t end)
{
    const int64_t now = ServerClock::Calendar();
    // The begin belongs to the span and the end doesn't, so two spans that meet never both hold.
    // With begin equal to end it is never true.
    return begin <= now && now < end;
}

bool DeadlineActiveInfo::GetIsActive() const
{
    return IsNowIn(_activeBeginTime, _activeEndTime);
}

bool DeadlineActiveInfo::GetIsInMissionTime() const
{
    return IsNowIn(_missionBeginTime, _missionEndTime);
}

bool DeadlineActiveInfo::GetMissionIsStart() const
{
    return ServerClock::Calendar() > _missionBeginTime;
}

bool DeadlineActiveInfo::IsDaily() const
{
    return active_info && active_info->type == ActivityType::Tasks && active_info->resetType == 1;
}

bool DeadlineActiveInfo::GetIsForeverMission() const
{
    // Measures the whole time it shows, not the time for its tasks. From 99 days on, 8553600000
    // ms, it counts as endless, and so does a row that sets neither bound.
    return UtilityTools::IsForEver(_activeEndTime - _activeBeginTime);
}

int64_t DeadlineActiveInfo::GetMissionStartLeftTime() const
{
    return SecondsTo(_missionBeginTime);
}

int64_t DeadlineActiveInfo::GetMissionEndLeftTime() const
{
    return SecondsTo(_missionEndTime);
}

int64_t DeadlineActiveInfo::GetGetRewardEndLeftTime() const
{
    return SecondsTo(_activeEndTime);
}

// --- Rewards

bool DeadlineActiveInfo::AllIsComplete() const
{
    // Only GetRewarded counts, not the two states of a pass. Without tasks the answer is true.
    return std::ranges::all_of(tasks, [](const auto& task) { return task->_state == State::GetRewarded; });
}

bool DeadlineActiveInfo::GetHaveActiveCanGet() const
{
    return GetMissionIsStart() &&
           std::ranges::any_of(tasks, [](const auto& task) { return task->_state == State::Finished; });
}

bool DeadlineActiveInfo::GetHaveActivityCanGetInPass(bool isBoughtActivityPass) const
{
    // The caller says whether the pass is bought. Before the tasks begin nothing counts as
    // claimable, whatever their states are.
    return GetMissionIsStart() && std::ranges::any_of(tasks, [isBoughtActivityPass](const auto& task) {
               return task->_state == State::Finished || task->_state == State::GetActivityPassPayReward ||
                      (task->_state == State::GetActivityPassFreeReward && isBoughtActivityPass);
           });
}

// The reward for all tasks together comes when each has given its own.
bool DeadlineActiveInfo::GetHaveGrowthActiveCanGet() const
{
    const bool hasFinished =
        std::ranges::any_of(tasks, [](const auto& task) { return task->_state == State::Finished; });
    // With each task at GetRewarded, the last reward stays open until the lobby reports
    // FinalRewardTaken as the state of the activity.
    return hasFinished || (AllIsComplete() && !IsFinalRewardTaken());
}

// The reply tells of one task; how the others are comes with the next list.
void DeadlineActiveInfo::UpdateTask(const LobbyRoleActivityRewardRep::Data& claimed)
{
    const auto found = std::ranges::find_if(
        tasks, [&claimed](const auto& task) { return std::ranges::count(claimed.taskIds, task->_taskId) > 0; });
    // A reply about tasks that this record doesn't hold changes nothing.
    if (found == tasks.end()) return;
    DeadlineMissionInfo& task = **found;
    // The task is changed in place, so pages that hold this record see it at once. The list isn't
    // sorted again, and the task keeps its position until a new record is built.
    task._state = static_cast<State>(claimed.state);
    task._progress = claimed.progress;
    task._exchange = claimed.exchangeCount;
    // ShowGetTask multiplies by this count, so UpdateTask has to run before it.
    task._getRewardCount = claimed.rewardCount;
    notFinishedMissionCount =
        static_cast<int32_t>(std::ranges::count_if(tasks, [this](const auto& task) { return !IsDone(*task); }));
}

void DeadlineActiveInfo::ShowGetTask(const std::vector<int32_t>& taskIds) const
{
    std::vector<ShowInfo> received;
    for (const auto& task : tasks) {
        if (std::ranges::find(taskIds, task->_taskId) == taskIds.end()) continue;
        for (const auto& [id, count] : task->rewards) {
            // The count is 0 for a task that no reply has updated, and its goods still show once.
            // With a count of 3, a reward of 2 shows as 6.
            const int32_t number = count * std::max(1, task->_getRewardCount);
            // The same goods from several tasks become one entry: 2 from one task and 3 from
            // another show as 5.
            const auto same = std::ranges::find(received, id, &ShowInfo::id);
            if (same == received.end())
                received.push_back({.id = id, .num = number});
            else
                same->num += number;
        }
    }
    // Without matching tasks or rewards no window opens.
    if (!received.empty()) UIManager::Instance()->ShowGoodsResultShowDialog(std::move(received));
}

std::string DeadlineActiveInfo::GetStrRewards(int32_t taskId) const
{
    const auto found = std::ranges::find(tasks, taskId, [](const auto& task) { return task->_taskId; });
    return found == tasks.end() ? std::string() : (*found)->GetStrRewards();
}
