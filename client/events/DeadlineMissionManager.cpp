/*
 * Holds the role's activities, as the lobby last told them, and tells its listeners when they or
 * their red dots change. Each list is turned into new records, the two flags for claimable rewards
 * are worked out again, and only then are the listeners called. A claim updates the known record
 * at once and asks for a fresh list soon after. The lobby's regular sync can also raise the flags
 * and name activities that need a dot.
 */
#include "client/events/DeadlineMissionManager.h"

#include "client/core/ConfigSets.h"
#include "client/core/RoleManager.h"
#include "client/core/loading/ResourceLoader.h"
#include "client/core/time/ServerClock.h"
#include "client/events/PanelEvents.h"
#include "client/events/entries/ActiviteButtonManager.h"
#include "client/session/login/LobbySession.h"
#include "client/session/player/RemindType.h"
#include "client/session/reports/Monitor.h"
#include "client/shop/pay/Offers.h"
#include "client/ui/PlayerState.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/shop.h"
#include "engine/device/Preferences.h"

#include <algorithm>

using enum DeadlineMissionMsgType;

Ref<DeadlineMissionManager> DeadlineMissionManager::Instance()
{
    static Ref<DeadlineMissionManager> instance;
    return GameUtils::AddRoleManager(instance);
}

void DeadlineMissionManager::OnCreate()
{
    SocketWorker::AddProtListener<LobbyRoleActivityListRep>(this, &DeadlineMissionManager::OnLobbyRoleActivityListRep);
    SocketWorker::AddProtListener<LobbySynPoolRep>(this, &DeadlineMissionManager::OnLobbySynPoolRep);
    SocketWorker::AddProtListener<LobbyDailySignRes>(this, &DeadlineMissionManager::OnLobbyDailySignRes);
}

// --- The list

void DeadlineMissionManager::OnLobbyRoleActivityListRep(const LobbyRoleActivityListRep::Data& reply)
{
    // A full list replaces all records. Pages that still hold an old one keep it alive, but have
    // to ask for the new one by its id.
    _activeMissions.clear();
    Take(reply);
}

void DeadlineMissionManager::OnSeasonActivities(const LobbyRoleActivityListRep::Data& reply)
{
    const auto isTold = [&reply](int32_t id) {
        return std::ranges::any_of(reply.activityList,
                                   [id](const auto& each) { return each && each->activityId == id; });
    };
    // Drops the season's activities and those that the reply tells anew. With 1 (season), 2 and 3
    // known and 3 and 4 told, 2 stays and Take appends 3 and 4. Left in place, the old 3 would be
    // found first by GetActiveInfoById.
    std::erase_if(_activeMissions,
                  [&](const auto& known) { return known->IsSeasonMission() || isTold(known->activityId); });
    Take(reply);
}

void DeadlineMissionManager::Take(const LobbyRoleActivityListRep::Data& reply)
{
    for (const auto& activity : reply.activityList)
        if (activity && GameUtils::IsChannelOpenActivity(activity->activityId))
            _activeMissions.push_back(Share(DeadlineActiveInfo(*activity)));
    // Both flags are brought up to date before the notice below, so that listeners don't read old
    // ones.
    FreshAndGetActiveCanGet();
    FreshAndGetActiveCanGetSeason();

    // Taken back here whichever notice follows, so that one request marks only one list as a
    // refresh.
    const bool isAfterClaim = std::exchange(_isGetRewardRefresh, false);
    if (std::ranges::any_of(_activeMissions, [](const auto& activity) { return activity->IsSeasonMission(); }))
        _updateFunc.Raise(GetInfos, 0);
    else
        _updateFunc.Raise(isAfterClaim ? UpdateInfo : GetInfos, CurActivityId);
}

std::vector<Shared<DeadlineActiveInfo>> DeadlineMissionManager::GetActiveMissions() const
{
    // Asks the calendar at each call. Activities outside their time are left out here, but
    // GetActiveInfoById still finds them.
    std::vector<Shared<DeadlineActiveInfo>> active;
    std::ranges::copy_if(_activeMissions, std::back_inserter(active),
                         [](const auto& activity) { return activity->GetIsActive(); });
    return active;
}

Shared<DeadlineActiveInfo> DeadlineMissionManager::GetActiveInfoById(int32_t id) const
{
    const auto found =
        std::ranges::find(_activeMissions, id, [](const auto& activity) { return activity->activityId; });
    return found == _activeMissions.end() ? nullptr : *found;
}

void DeadlineMissionManager::SendLobbyActivityPageInfoReq()
{
    // Take reads this with the next list and then says UpdateInfo instead of GetInfos, unless a
    // season activity is among the records.
    _isGetRewardRefresh = true;
    PanelEvents::SendLobbyActivityPageInfoReq();
}

void DeadlineMissionManager::RefreshSoon()
{
    After(0.5, [this] { SendLobbyActivityPageInfoReq(); });
}

void DeadlineMissionManager::OnLobbyDailySignRes(const LobbyDailySignRes::Data&)
{
    // A reply that finds the flag set only clears it. Later replies ask for the list again.
    if (!std::exchange(FirstOpenDailyCheckIn, false)) RefreshSoon();
}

// --- What can be claimed

static std::string ReminderKey(int32_t activityId)
{
    return "DeadlineMissionInfo_" + std::to_string(activityId);
}

bool DeadlineMissionManager::IsReminderOn(int32_t activityId)
{
    // A reminder is on until the player turns it off, as a missing entry reads as 1.
    return Preferences::GetInt(ReminderKey(activityId), 1) != 0;
}

void DeadlineMissionManager::SetReminder(int32_t activityId, bool isOn)
{
    // Stored before the notice, because listeners ask IsReminderOn again.
    Preferences::SetInt(ReminderKey(activityId), isOn);
    _updateFunc.Raise(UpdateRed, activityId);
}

bool DeadlineMissionManager::GetActiveCanGetById(int32_t id, bool& isBlue) const
{
    isBlue = false;
    const auto activity = GetActiveInfoById(id);
    // For an activity without a record the lobby's list of dots decides alone, and the player's
    // reminder setting isn't asked.
    if (!activity) return GetActiveRedById(id);
    if (!IsReminderOn(id)) return false;
    switch (activity->GetType()) {
    case ActivityType::Pass:
    case ActivityType::GrowthFund:
        // Says only that the pass or fund isn't bought. It can be true with nothing to claim, so
        // the caller has to look at the result as well.
        isBlue = !activity->IsBought();
        return activity->GetHaveActivityCanGetInPass(activity->IsBought());
    case ActivityType::Growth:
        return activity->GetHaveGrowthActiveCanGet();
    default:
        // Here the lobby's dot counts too, while passes, funds and growth go by their tasks and
        // state alone.
        return activity->GetHaveActiveCanGet() || GetActiveRedById(id);
    }
}

bool DeadlineMissionManager::GetActiveRedById(int32_t id) const
{
    return std::ranges::find(_activityRedPointIdList, id) != _activityRedPointIdList.end();
}

bool DeadlineMissionManager::FreshAndGetActiveCanGet()
{
    return Refresh(_lobbyActiveCanGetReward, false);
}

bool DeadlineMissionManager::FreshAndGetActiveCanGetSeason()
{
    return Refresh(_lobbyActiveCanGetRewardSeason, true);
}

bool DeadlineMissionManager::Refresh(bool& flag, bool isSeason)
{
    const bool canGet = std::ranges::any_of(_activeMissions, [isSeason](const auto& activity) {
        return activity->IsSeasonMission() == isSeason && activity->GetHaveActiveCanGet();
    });
    // The flag is stored before the notice, and the notice comes only when it has changed, so
    // refreshing again with the same outcome stays silent.
    if (std::exchange(flag, canGet) != canGet) _updateFunc.Raise(UpdateRed, 0);
    return canGet;
}

void DeadlineMissionManager::OnLobbySynPoolRep(const LobbySynPoolRep::Data& reply)
{
    if (!LobbySession::IsOfSession(reply)) return;
    // The new list is stored first and the old one compared with it, so listeners already see the
    // new dots.
    if (std::exchange(_activityRedPointIdList, reply.activityPointIds) != reply.activityPointIds)
        _updateFunc.Raise(UpdateRed, 0);
    const auto remind = [&reply](RemindType type, bool& flag) {
        const uint8_t* reminded = reply.remindMap.Get(static_cast<int32_t>(type));
        // The sync can only raise a flag. A missing or zero entry leaves it alone, and lowering it
        // is up to Refresh. A flag that was already up brings no second notice.
        if (!reminded || !*reminded || std::exchange(flag, true)) return;
        _updateFunc.Raise(UpdateRed, 0);
    };
    remind(RemindType::LobbyAticveCanGet, _lobbyActiveCanGetReward);
    remind(RemindType::LobbyAticveCanGetSeason, _lobbyActiveCanGetRewardSeason);

    // Without gifts in the reply their marks and the button stay as they are.
    if (reply.giftIds.empty()) return;
    ConfigSets::SetAllLobbyGiftUnRead();
    // Marks go by the gift's type, so several gifts of one type share one. Ids that the table
    // doesn't know are passed over.
    for (const int32_t id : reply.giftIds)
        if (const LobbyGiftbag* gift = Config<TLobbyGiftbag>().Get(id)) ConfigSets::ResetLobbyGiftUnReaded(gift->type);
    ActiviteButtonManager::FreshMainUILobbyGiftRed(true);
}

// --- Claims

void DeadlineMissionManager::sendGetLobbyRoleActivityGetReward(int32_t activtyId, int32_t taskId, int32_t rewardCount,
                                                               std::vector<int32_t> taskIdList)
{
    // A single task counts only when no list is given: task 7 with an empty list asks for {7},
    // while a list of {3, 4} leaves taskId unused.
    if (taskIdList.empty() && taskId > 0) taskIdList = {taskId};
    Ask<LobbyRoleActivityGetRewardReq, LobbyRoleActivityRewardRep>(
        this, {.activityId = activtyId, .taskIds = std::move(taskIdList), .rewardCount = rewardCount},
        &DeadlineMissionManager::OnClaimed);
}

void DeadlineMissionManager::OnClaimed(const LobbyRoleActivityRewardRep::Data& claimed)
{
    // The activity may have left the list before the reply came. Then no window opens, but the
    // steps after this block still run.
    if (const auto activity = GetActiveInfoById(claimed.activityId)) {
        activity->UpdateTask(claimed);
        const bool isDone = claimed.state == static_cast<int32_t>(DeadlineMissionInfo::State::GetRewarded);
        // A task that can be claimed several times may not be at GetRewarded yet, so a count of at
        // least 1 also shows what was received.
        if (isDone || claimed.rewardCount >= 1) {
            activity->ShowGetTask(claimed.taskIds);
            for (const int32_t task : claimed.taskIds)
                Monitor::GetDeadlineReward(claimed.activityId, task, ServerClock::Calendar());
        }
    }
    // The claim may have taken the last open reward, so the flags are worked out again before
    // listeners hear of it.
    FreshAndGetActiveCanGet();
    FreshAndGetActiveCanGetSeason();
    _updateFunc.Raise(UpdateInfo, claimed.activityId);
    // UpdateTask changed one task at most, and the fresh list brings the state of the others.
    RefreshSoon();
    GameUtils::SynPlayerGem();
}
