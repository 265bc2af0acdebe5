/*
 * Shows the daily merit tasks and a row of reward nodes that are reached as merit grows. The tasks
 * come from the tables and are drawn at once, while the nodes wait for the server's reply, which
 * fills _activity. A claim from any node asks for all reached ones together. Its reply marks them
 * as claimed in _activity, rebuilds the nodes from there and shows the goods added up.
 */
#include "client/events/merit/PanelBattleMeritMain.h"

#include "client/core/ConfigSets.h"
#include "client/core/Session.h"
#include "client/core/texts/Localization.h"
#include "client/core/time/ServerDate.h"
#include "client/events/entries/ActiviteButtonManager.h"
#include "client/events/merit/PanelBattleMeritRewardNodeItem.h"
#include "client/events/merit/PanelBattleMeritTaskItem.h"
#include "client/session/battlefield/CurrentBattle.h"
#include "client/ui/Countdown.h"
#include "client/ui/PlayerState.h"
#include "client/ui/Utility.h"
#include "client/ui/effects/PanelEffects.h"
#include "client/ui/goods/RewardIcons.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/activity.h"
#include "config/tables/daily.h"

#include <algorithm>

PANEL(PanelBattleMeritMain, nodes(GTaskItemList, GRewardNodeItemList, GCurMeritText, GResetTimeText, GEffectGraph),
      clicks(OnCloseClick));

void PanelBattleMeritMain::Start()
{
    After(0.5, [this] { GameUtils::PlayParticleEffect(GEffectGraph, "RisingEmbers"); });
    Request();
    SkeinPanel::SetData(); // the tasks are in the tables
    SetStart();
}

void PanelBattleMeritMain::Request()
{
    constexpr int32_t PageOfMerits = 4;
    AskToShow<LobbyActivityPageInfoReq, LobbyActivityPageInfoRes>(
        this, {.type = PageOfMerits, ._language = std::string(NameOf(Localization::CurLanguage()))},
        &PanelBattleMeritMain::OnLobbyActivityPageInfoRes);
}

void PanelBattleMeritMain::OnLobbyActivityPageInfoRes(const LobbyActivityPageInfoRes::Data& reply)
{
    // An empty list leaves _activity as it was, and front() needs at least one entry.
    if (reply.activity.activityList.empty()) return;
    _activity = reply.activity.activityList.front();
    TryUpdateView();
}

// --- The view

// What counts in the player's battlefield, else what counts in all.
static std::vector<const DailyMeritTask*> Tasks()
{
    std::vector<const DailyMeritTask*> own, general;
    for (const DailyMeritTask& row : Config<TDailyMeritTask>()._data) {
        if (row.mapid == 0) general.push_back(&row);
        // Without the test for 0, general rows would also count as own whenever
        // CurrentBattle::Id() gives 0.
        if (row.mapid != 0 && row.mapid == CurrentBattle::Id()) own.push_back(&row);
    }
    auto& tasks = own.empty() ? general : own;
    std::ranges::stable_sort(tasks, {}, &DailyMeritTask::order);
    return tasks;
}

void PanelBattleMeritMain::UpdateView()
{
    SkeinTools::SetGListData<PanelBattleMeritTaskItem>(
        GTaskItemList, Tasks(), [](auto& item, const auto* task, int32_t) { item.SetData(*task); });
    if (_activity) CreateRewardNodeList();
    ShowResetTime();
}

// At midnight all begins anew.
void PanelBattleMeritMain::ShowResetTime()
{
    // The format is captured by value, because the countdown still calls back after this method
    // has returned.
    Countdown::Show(GResetTimeText, ServerDate::EndOfToday(), {},
                    [format = GResetTimeText->GetDesigned()](int64_t seconds) {
                        return ui::Format(format, {Utility::SecondsToTimeLeftString(static_cast<double>(seconds))});
                    });
}

void PanelBattleMeritMain::CreateRewardNodeList()
{
    using Node = PanelBattleMeritRewardNodeItem::Node;
    int32_t merit = 0;
    std::vector<Node> nodes;
    for (const auto& [id, task] : _activity->taskMap) {
        // The highest progress of all tasks is taken as the merit: 30, 80 and 50 give 80. Tasks
        // without a table row count here too, though they get no node.
        merit = std::max(merit, task->progress);
        if (const ActivityTask* row = Config<TActivityTask>().Get(id)) nodes.push_back({task, row});
    }
    std::ranges::stable_sort(nodes, {}, [](const Node& node) { return node.row->order; });
    // Each node starts at the target of the one before, so this must follow the sort. Targets 20,
    // 50 and 100 give the second node a from of 20 and the third 50; the first keeps its default.
    for (size_t i = 1; i < nodes.size(); i++)
        nodes[i].from = nodes[i - 1].row->tValue2;
    SkeinTools::SetGListData<PanelBattleMeritRewardNodeItem>(
        GRewardNodeItemList, nodes,
        [&](auto& item, const Node& node, int32_t) { item.SetData(node, merit, [this] { RewardClickCallback(); }); });
    GCurMeritText->SetText(std::to_string(merit));
}

// --- Claiming: all that is reached

void PanelBattleMeritMain::RewardClickCallback()
{
    std::vector<int32_t> reached;
    for (const auto& [id, task] : _activity->taskMap)
        if (task->state == PanelBattleMeritRewardNodeItem::Reached) reached.push_back(id);
    Ask<LobbyRoleActivityGetRewardReq, LobbyRoleActivityRewardRep>(
        this, {.activityId = _activity->activityId, .taskIds = reached},
        &PanelBattleMeritMain::OnLobbyRoleActivityRewardRep);
}

void PanelBattleMeritMain::OnLobbyRoleActivityRewardRep(const LobbyRoleActivityRewardRep::Data& reply)
{
    std::map<int32_t, int32_t> received;
    for (const int32_t id : reply.taskIds) {
        // A task that the map lacks is passed over, but its goods still count below if it has a
        // table row.
        if (const auto* task = _activity->taskMap.Get(id)) (*task)->state = PanelBattleMeritRewardNodeItem::Claimed;
        const ActivityTask* row = Config<TActivityTask>().Get(id);
        if (!row) continue;
        // Goods are added up across tasks, so 10 and 15 of one kind show as a single entry of 25.
        for (const auto& [goods, count] : config::ReadGoods(row->reward(), '|', ','))
            received[goods] += count;
    }
    // Redraws from the states just changed, without asking the server for the page again.
    CreateRewardNodeList();
    if (!received.empty()) UIManager::Instance()->ShowGoodsResultShowDialog(ToRewards(received));
    ActiviteButtonManager::Instance()->Request(); // their button may lose its point
}
