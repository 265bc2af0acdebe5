/*
 * Keeps the activities of each role, measures their tasks and pays out the rewards. Activities::Of
 * is the way in: it begins what is missing, restarts daily activities on a new day and updates
 * every task, so the pages, claims and polls that go through it see fresh states. A common task
 * goes from Open to Finished when its progress reaches the goal, and to Claimed when it is paid
 * out; an exchange takes its state from the purse instead. Once all tasks of an activity are
 * claimed, its stage reward can be claimed too.
 */
#include "standin/events/Activities.h"

#include "config/tables/Lists.h"
#include "config/tables/activity.h"
#include "config/tables/battlefield.h"
#include "config/tables/daily.h"
#include "protocol/messages/lobby/common.h"
#include "protocol/messages/lobby/compress.h"
#include "standin/events/Cards.h"
#include "standin/events/Rewards.h"
#include "standin/world/Deeds.h"
#include "standin/world/Feature.h"
#include "standin/world/Payments.h"
#include "standin/world/Refusals.h"

#include <fmt/format.h>

#include <algorithm>
#include <optional>
#include <utility>

namespace standin {

using namespace qv;
using qvio::Share;

namespace {

constexpr int32_t ExchangeOfGoods = 216; // ActivityTask.tTaskLogicId
constexpr int32_t OfADay = 1;            // ActivityInfo.resetType

struct ActivityTables {
    TActivityInfo activities;
    TActivityTask tasks;
    TDailyMeritTask merits;
};

// The tables are read at the first call and kept with the world. An empty activities table stands
// for "not read yet".
const ActivityTables& TablesOf(World& world)
{
    ActivityTables& tables = world.Kept<ActivityTables>();
    if (tables.activities._data.empty())
        tables = {world.content.ReadTable<TActivityInfo>("tactivity_info"),
                  world.content.ReadTable<TActivityTask>("tactivity_task"),
                  world.content.ReadTable<TDailyMeritTask>("tdaily_merit_task")};
    return tables;
}

// What today's deeds have earned. Some battlefields have tasks of their own, the others share those without one.
int32_t MeritsOf(World& world, Role& role)
{
    const TDailyMeritTask& tasks = TablesOf(world).merits;
    const auto battlefields = world.content.ReadTable<TBattlefield>("tbattlefield");
    int32_t merits = 0;
    for (const Battlefield& battlefield : battlefields._data) {
        const bool hasOwn = std::ranges::count(tasks._data, battlefield.id, &DailyMeritTask::mapid) > 0;
        for (const DailyMeritTask& task : tasks._data) {
            // Rows with mapid 0 are the shared ones. They are counted separately for each
            // battlefield that has no rows of its own.
            if (task.mapid != (hasOwn ? battlefield.id : 0)) continue;
            const Goal goal{DeedKind{task.tTaskLogicId}, task.tValue1, task.tValue2};
            // The division drops the remainder before the merit is multiplied, so only full rounds
            // pay: 7 deeds for a goal of 3, at 5 merits, earn 7 / 3 * 5 = 10.
            merits +=
                role.Kept<Deeds>().Today().Of(goal.kind, goal.What(), battlefield.id) / goal.Times() * task.rewardMerit;
        }
    }
    return merits;
}

// Those whose state follows from what the role owns.
void UpdateExchange(const ActivityTask& row, TaskData& task, const Role& role)
{
    // Unlike other tasks, this one can go back to Open. With a price of 10, 25 in the purse and 2
    // of 5 exchanges done, it is Finished with 3 left; after two more, 5 remain in the purse and
    // it is Open with 1 left. Without exchanges left it is Claimed, however much he owns.
    task.progress = role.purse.Count(row.tValue1);
    task.exchangeCount = row.exchangeNum - task.rewardNum;
    task.state = task.exchangeCount == 0        ? Activities::Claimed
                 : task.progress >= row.tValue2 ? Activities::Finished
                                                : Activities::Open;
}

// A newCount of 1 or more goes before tValue2: 3 and 10 make a goal of 3, but 0 and 10 one of 10.
Goal GoalOf(const ActivityTask& row)
{
    return {DeedKind{row.tTaskLogicId}, row.tValue1, row.newCount >= 1 ? row.newCount : row.tValue2};
}

// Level and alliance are read as they are now, the alliance as 0 or 1. All else comes from
// recorded deeds, and only from today's if the activity starts anew each day.
int32_t Count(World& world, Role& role, const ActivityInfo& activity, const Goal& goal)
{
    switch (goal.kind) {
    case DeedKind::RoleLevel:
        return role.rank.level;
    case DeedKind::JoinGang:
        return world.alliances.Of(role.id) != nullptr;
    default:
        Deeds& deeds = role.Kept<Deeds>();
        return (activity.resetType == OfADay ? deeds.Today() : deeds.now).Of(goal.kind, goal.What());
    }
}

// All tasks of a Merit activity share one sum and differ only in their targets. An invitation
// counts what the invited friends have done, not the role itself.
int32_t Progress(World& world, Role& role, const ActivityInfo& activity, const ActivityTask& task)
{
    constexpr int32_t Invitation = 0; // ActivityTask.type
    if (activity.type == Activities::Merit) return MeritsOf(world, role);
    if (activity.type != Activities::Comeback || task.type != Invitation)
        return Count(world, role, activity, GoalOf(task));
    // Friends add up: 3 and 4 make 7. If the goal is to join an alliance, the sum is the number of
    // friends who are in one.
    int32_t ofFriends = 0;
    for (const int64_t invited : role.Kept<Activities>().invited)
        ofFriends += Count(world, world.Make(invited), activity, GoalOf(task));
    return ofFriends;
}

void Update(World& world, Role& role, ActivityData& activity, TaskData& task)
{
    // The row exists, because Begin leaves out tasks without one.
    const ActivityTask& row = *TablesOf(world).tasks.Get(task.taskId);
    if (row.tTaskLogicId == ExchangeOfGoods) return UpdateExchange(row, task, role);
    const int32_t target = GoalOf(row).Times();
    const ActivityInfo& info = *TablesOf(world).activities.Get(activity.activityId);
    const int32_t progress = Progress(world, role, info, row);
    // Only an Open task moves on, so a claimed one is not finished a second time.
    if (task.state == Activities::Open && progress >= target) task.state = Activities::Finished;
    // Whoever leaves his alliance has still been in one. A page that shows how far the role is reads it from its tasks.
    const bool isLadder = info.type == Activities::Pass || info.type == Activities::Merit;
    // With a target of 10, an Open task shows its true progress. Later a ladder at 14 shows 14
    // while others stop at 10, and neither falls below 10 when the count itself drops.
    task.progress = task.state == Activities::Open ? progress : isLadder ? std::max(progress, target) : target;
}

ActivityData Begin(const ActivityInfo& row, const Role& role, const ActivityTables& tables)
{
    // Everybody has come back, and invites others.
    constexpr int32_t OnBothSides = 2;
    // The code joins role and activity: role 12 and activity 5 give FRIEND12-5.
    ActivityData activity{.activityId = row.id,
                          .type = row.type == Activities::Comeback ? OnBothSides : 0,
                          ._ranCode = fmt::format("FRIEND{}-{}", role.id, row.id)};
    // Both lists go into one map, so an id that is in both makes a single task. Ids without a row
    // are dropped here, and Update and Claim rely on that when they use the row unchecked.
    for (const std::string* ids : {&row._taskId, &row._specialTaskId})
        for (const int32_t id : config::ReadInts(*ids, '|'))
            if (tables.tasks.Get(id)) activity.taskMap[id] = Share(TaskData{.taskId = id});
    return activity;
}

std::vector<qvio::Shared<ActivityData>> Listed(World& world, Role& role, std::optional<Activities::Type> type = {})
{
    // This is a copy of the list, so what is erased below stays with the role.
    std::vector<qvio::Shared<ActivityData>> listed = Activities::Of(world, role).all;
    if (type)
        std::erase_if(listed, [&](const auto& activity) {
            return TablesOf(world).activities.Get(activity->activityId)->type != *type;
        });
    return listed;
}

// 0, or why not.
int32_t Claim(World& world, Role& role, TaskData& task, int32_t times)
{
    // The state must be fresh from Activities::Of, and times at least 1, which AnswerClaim sees
    // to.
    const ActivityTask& row = *TablesOf(world).tasks.Get(task.taskId);
    if (row.tTaskLogicId == ExchangeOfGoods) {
        if (times > row.exchangeNum - task.rewardNum) return SoldOut;
        // The whole price is paid at once, 3 times 10 as 30, and before anything is counted: a
        // refusal leaves the task as it was.
        if (const int32_t refusal = Pay(role, {{row.tValue1, row.tValue2 * times}})) return refusal;
        task.rewardNum += times;
        // The purse and the exchanges left have just changed, and the reply reads both from the
        // task.
        UpdateExchange(row, task, role);
    } else {
        if (task.state != Activities::Finished) return NothingToClaim;
        // A common task pays only once, whatever number was asked for.
        times = 1;
        task.state = Activities::Claimed;
    }
    GiveReward(role, config::ReadGoods(row.reward(), '|', ','), times);
    return 0;
}

// Each task is claimed by itself: one that fails does not undo or stop the others. State and
// progress in the reply are those of the first task that succeeded.
void AnswerClaim(World& world, const LobbyRoleActivityGetRewardReq::Data& request, Role& role, Peer& client)
{
    LobbyRoleActivityRewardRep::Data reply{.activityId = request.activityId};
    ActivityData* activity = Activities::Of(world, role).Find(request.activityId);
    // This stands if the list is empty, or if the role has none of the tasks.
    int32_t refusal = NothingToClaim;
    for (const int32_t id : request.taskIds) {
        const auto* task = activity ? activity->taskMap.Get(id) : nullptr;
        const int32_t times = std::max(request.rewardCount, 1);
        if (task) refusal = Claim(world, role, **task, times);
        if (!task || refusal != 0) continue;
        if (reply.taskIds.empty())
            reply.state = (*task)->state, reply.progress = (*task)->progress,
            reply.exchangeCount = (*task)->exchangeCount;
        reply.taskIds.push_back(id);
        reply.rewardCount = times;
    }
    // The refusal cannot be 0 here, since a claim that returns 0 adds its id. If several failed,
    // the client hears the last reason.
    if (reply.taskIds.empty()) return Refuse<LobbyRoleActivityGetRewardReq>(client, refusal);
    client.Send<LobbyRoleActivityRewardRep>(reply);
}

void AnswerStage(World& world, int32_t activityId, Role& role, Peer& client)
{
    ActivityData* activity = Activities::Of(world, role).Find(activityId);
    // An exchange counts as claimed only when none of its exchanges is left.
    const bool isDone = activity && activity->state != Activities::StageClaimed &&
                        std::ranges::all_of(activity->taskMap,
                                            [](const auto& task) { return task.second->state == Activities::Claimed; });
    if (!isDone) return Refuse<LobbyRoleActivityGetStageRewardReq>(client, NothingToClaim);
    // Marked before the reward is given, so the next request is refused until the activity begins
    // anew.
    activity->state = Activities::StageClaimed;
    GiveReward(role, config::ReadGoods(TablesOf(world).activities.Get(activityId)->reward(), '|', ','));
    client.Send<LobbyRoleActivityStageRewardRep>({.activityId = activityId});
}

// The page has records of its own, with the same fields.
PageGemItemBean ToPage(const GemItemBean& item)
{
    // The item is written to bytes and read back as the other type. This works only as long as
    // both records have the same fields in the same order.
    const qvio::Octets bytes = qvio::ToBytes(item);
    qvio::OctetsStream reading(bytes.View());
    PageGemItemBean page;
    page.Unmarshal(reading);
    return page;
}

// An exchange that the role can afford is Finished as well, so it counts here. A stage reward does
// not.
bool HasReward(const ActivityData& activity)
{
    return std::ranges::any_of(activity.taskMap,
                               [](const auto& task) { return task.second->state == Activities::Finished; });
}

const Feature activities([](World& world) {
    constexpr int32_t PageOfMerits = 4;
    const auto page = [&world](const auto& request, Role& role, Peer& client) {
        LobbyActivityPageInfoRes::Data reply{.flipRedPoint = CardsToFlip(world, role)};
        reply.activity.activityList = Listed(world, role);
        // Page 4 shows the Merit activities and nothing else; every other page shows all but
        // these.
        std::erase_if(reply.activity.activityList, [&](const auto& activity) {
            const bool isMerit = TablesOf(world).activities.Get(activity->activityId)->type == Activities::Merit;
            return isMerit != (request.type == PageOfMerits);
        });
        for (const auto& item : ListItems(world, role))
            reply.gemShop.gemItems.push_back(Share(ToPage(*item)));
        client.Send<LobbyActivityPageInfoRes>(reply);
    };
    world.On<LobbyActivityPageInfoReq>(page);
    world.On<CompressLobbyActivityPageInfoReq>(page); // small enough as it is
    world.On<LobbyActivityPageInfoSeasonReq>([&world](const auto&, Role& role, Peer& client) {
        client.Send<LobbyActivityPageInfoSeasonRes>(
            {.activity = {.activityList = Listed(world, role, Activities::Season)}});
    });
    world.On<LobbyRoleActivityListReq>([&world](const auto&, Role& role, Peer& client) {
        client.Send<LobbyRoleActivityListRep>({.activityList = Listed(world, role)});
    });
    world.On<LobbyRoleActivityGetRewardReq>(
        [&world](const auto& request, Role& role, Peer& client) { AnswerClaim(world, request, role, client); });
    world.On<LobbyRoleActivityGetStageRewardReq>([&world](const auto& request, Role& role, Peer& client) {
        AnswerStage(world, request.activityId, role, client);
    });
    // Activities::Of updates the tasks first, so a finished one is reported even if the role has
    // not opened the page.
    world.OnPoll([&world](Role& role, LobbySynPoolRep::Data& reply) {
        for (const auto& activity : Activities::Of(world, role).all)
            if (HasReward(*activity)) reply.activityPointIds.push_back(activity->activityId);
    });
});

}

Activities& Activities::Of(World& world, Role& role)
{
    Activities& own = role.Kept<Activities>();
    const ActivityTables& tables = TablesOf(world);
    // The exchange stores today and returns the day before it, so only the first call of a day
    // sees a new one.
    const bool isNewDay = std::exchange(own.day, Now() / Day) != Now() / Day;
    if (own.all.empty())
        for (const ActivityInfo& row : tables.activities._data)
            own.all.push_back(Share(Begin(row, role, tables)));
    for (const auto& activity : own.all) {
        const ActivityInfo& row = *tables.activities.Get(activity->activityId);
        // This comes before the update, so that the fresh tasks are measured in the same call.
        // Rewards not claimed by then are gone, and so is the mark of a claimed stage.
        if (isNewDay && (row.type == Merit || row.resetType == OfADay)) *activity = Begin(row, role, tables);
        for (const auto& [id, task] : activity->taskMap)
            Update(world, role, *activity, *task);
    }
    return own;
}

// Only looks up and updates nothing, so callers go through Of first. An unknown id gives null.
ActivityData* Activities::Find(int32_t activityId)
{
    const auto found = std::ranges::find(all, activityId, [](const auto& each) { return each->activityId; });
    return found == all.end() ? nullptr : found->get();
}

}
