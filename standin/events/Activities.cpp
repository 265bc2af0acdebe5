#include "standin/events/Activities.h"

#include "config/tables/Lists.h"
#include "config/tables/activity.h"
#include "protocol/messages/lobby/common.h"
#include "protocol/messages/lobby/compress.h"
#include "standin/events/Rewards.h"
#include "standin/world/Feature.h"
#include "standin/world/Payments.h"
#include "standin/world/Refusals.h"

#include <algorithm>

namespace standin {

using namespace qv;
using qvio::Share;

namespace {

constexpr int32_t ExchangeOfGoods = 216; // ActivityTask.tTaskLogicId

struct ActivityTables {
    TActivityInfo activities;
    TActivityTask tasks;
};

const ActivityTables& TablesOf(World& world)
{
    ActivityTables& tables = world.Kept<ActivityTables>();
    if (tables.activities._data.empty())
        tables = {world.content.ReadTable<TActivityInfo>("tactivity_info"),
                  world.content.ReadTable<TActivityTask>("tactivity_task")};
    return tables;
}

int32_t TargetOf(const ActivityTask& row)
{
    if (row.newCount >= 1) return row.newCount;
    return row.tValue2 == 0 ? row.tValue1 : row.tValue2;
}

// Those whose state follows from what the role owns.
void UpdateExchange(const ActivityTask& row, TaskData& task, const Role& role)
{
    task.progress = role.purse.Count(row.tValue1);
    task.exchangeCount = row.exchangeNum - task.rewardNum;
    task.state = task.exchangeCount == 0        ? Activities::Claimed
                 : task.progress >= row.tValue2 ? Activities::Finished
                                                : Activities::Open;
}

ActivityData Begin(const ActivityInfo& row, const Role& role, const ActivityTables& tables)
{
    constexpr int32_t Merits = 320; // earned today
    ActivityData activity{.activityId = row.id, ._ranCode = "FRIEND" + std::to_string(row.id)};
    int32_t number = 0;
    for (const int32_t id : config::ReadInts(row.taskId(), '|')) {
        const ActivityTask* task = tables.tasks.Get(id);
        if (!task) continue;
        const int32_t target = TargetOf(*task), place = number++;
        int32_t progress = place == 0 ? target : place == 1 ? target / 2 : 0;
        if (row.type == Activities::Merit) progress = Merits;
        if (row.type == Activities::Pass) progress = 25; // troops destroyed
        if (row.type == Activities::FirstCharge) progress = 0;
        if (row.type == Activities::Fund) progress = role.rank.level;
        activity.taskMap[id] = Share(TaskData{
            .taskId = id, .state = progress < target ? Activities::Open : Activities::Finished, .progress = progress});
    }
    return activity;
}

std::vector<qvio::Shared<ActivityData>> Listed(World& world, Role& role, bool onlyMerits = false)
{
    const ActivityTables& tables = TablesOf(world);
    std::vector<qvio::Shared<ActivityData>> listed;
    for (const auto& activity : Activities::Of(world, role).all) {
        for (const auto& [id, task] : activity->taskMap)
            if (const auto* row = tables.tasks.Get(id); row->tTaskLogicId == ExchangeOfGoods)
                UpdateExchange(*row, *task, role);
        if (!onlyMerits || tables.activities.Get(activity->activityId)->type == Activities::Merit)
            listed.push_back(activity);
    }
    return listed;
}

// Nothing when the reward isn't there to be taken.
bool Claim(World& world, Role& role, TaskData& task, int32_t times)
{
    const ActivityTask& row = *TablesOf(world).tasks.Get(task.taskId);
    if (row.tTaskLogicId == ExchangeOfGoods) {
        if (times > row.exchangeNum - task.rewardNum || !role.purse.Pay({{row.tValue1, row.tValue2 * times}}))
            return false;
        task.rewardNum += times;
        UpdateExchange(row, task, role);
    } else {
        if (task.state != Activities::Finished) return false;
        times = 1;
        task.state = Activities::Claimed;
    }
    Give(role, config::ReadGoods(row.reward(), '|', ','), times);
    return true;
}

void AnswerClaim(World& world, const LobbyRoleActivityGetRewardReq::Data& request, Role& role, Peer& client)
{
    LobbyRoleActivityRewardRep::Data reply{.activityId = request.activityId};
    ActivityData* activity = Activities::Of(world, role).Find(request.activityId);
    for (const int32_t id : request.taskIds) {
        const auto* task = activity ? activity->taskMap.Get(id) : nullptr;
        const int32_t times = std::max(request.rewardCount, 1);
        if (!task || !Claim(world, role, **task, times)) continue;
        if (reply.taskIds.empty())
            reply.state = (*task)->state, reply.progress = (*task)->progress,
            reply.exchangeCount = (*task)->exchangeCount;
        reply.taskIds.push_back(id);
        reply.rewardCount = times;
    }
    if (reply.taskIds.empty()) return Refuse<LobbyRoleActivityGetRewardReq>(client, NothingToClaim);
    client.Send<LobbyRoleActivityRewardRep>(reply);
}

void AnswerStage(World& world, int32_t activityId, Role& role, Peer& client)
{
    ActivityData* activity = Activities::Of(world, role).Find(activityId);
    const bool isDone = activity && activity->state != Activities::StageClaimed &&
                        std::ranges::all_of(activity->taskMap,
                                            [](const auto& task) { return task.second->state == Activities::Claimed; });
    if (!isDone) return Refuse<LobbyRoleActivityGetStageRewardReq>(client, NothingToClaim);
    activity->state = Activities::StageClaimed;
    Give(role, config::ReadGoods(TablesOf(world).activities.Get(activityId)->reward(), '|', ','));
    client.Send<LobbyRoleActivityStageRewardRep>({.activityId = activityId});
}

void FinishFirstCharge(World& world, Role& role)
{
    for (const auto& activity : Activities::Of(world, role).all) {
        if (TablesOf(world).activities.Get(activity->activityId)->type != Activities::FirstCharge) continue;
        for (const auto& [id, task] : activity->taskMap)
            if (task->state == Activities::Open) task->state = Activities::Finished, task->progress = 1;
    }
}

// The page has records of its own, with the same fields.
PageGemItemBean ToPage(const GemItemBean& item)
{
    const qvio::Octets bytes = qvio::ToBytes(item);
    qvio::OctetsStream reading(bytes.View());
    PageGemItemBean page;
    page.Unmarshal(reading);
    return page;
}

const Feature activities([](World& world) {
    constexpr int32_t Gems = 0;
    world.Kept<Deliveries>()[Gems] = [&world](Role& role, const PayPrototype&) { FinishFirstCharge(world, role); };
    constexpr int32_t PageOfMerits = 4;
    const auto page = [&world](const auto& request, Role& role, Peer& client) {
        LobbyActivityPageInfoRes::Data reply;
        reply.activity.activityList = Listed(world, role, request.type == PageOfMerits);
        for (const auto& item : ListItems(world, role))
            reply.gemShop.gemItems.push_back(Share(ToPage(*item)));
        client.Send<LobbyActivityPageInfoRes>(reply);
    };
    world.On<LobbyActivityPageInfoReq>(page);
    world.On<CompressLobbyActivityPageInfoReq>(page); // small enough as it is
    world.On<LobbyActivityPageInfoSeasonReq>([&world](const auto&, Role& role, Peer& client) {
        LobbyActivityPageInfoSeasonRes::Data reply;
        for (const auto& activity : Listed(world, role))
            if (TablesOf(world).activities.Get(activity->activityId)->type == Activities::Season)
                reply.activity.activityList.push_back(activity);
        client.Send<LobbyActivityPageInfoSeasonRes>(reply);
    });
    world.On<LobbyRoleActivityListReq>([&world](const auto&, Role& role, Peer& client) {
        client.Send<LobbyRoleActivityListRep>({.activityList = Listed(world, role)});
    });
    world.On<LobbyRoleActivityGetRewardReq>(
        [&world](const auto& request, Role& role, Peer& client) { AnswerClaim(world, request, role, client); });
    world.On<LobbyRoleActivityGetStageRewardReq>([&world](const auto& request, Role& role, Peer& client) {
        AnswerStage(world, request.activityId, role, client);
    });
});

}

Activities& Activities::Of(World& world, Role& role)
{
    Activities& own = role.Kept<Activities>();
    if (!own.all.empty()) return own;
    const ActivityTables& tables = TablesOf(world);
    for (const ActivityInfo& row : tables.activities._data)
        own.all.push_back(Share(Begin(row, role, tables)));
    return own;
}

ActivityData* Activities::Find(int32_t activityId)
{
    const auto found = std::ranges::find(all, activityId, [](const auto& each) { return each->activityId; });
    return found == all.end() ? nullptr : found->get();
}

}
