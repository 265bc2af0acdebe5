/*
 * Shows the season's missions, one activity to a tab, with progress, time and tasks. Each time the
 * page is shown it asks the lobby; the reply goes through DeadlineMissionManager, which gives back
 * the activities for the tabs, and one of them is passed to SetData for UpdateView to draw. A
 * claimed reward leads to another request. _info is the activity on view, and _activities has the
 * order of the tabs.
 */
#include "client/profile/seasons/PanelSeasonMission.h"

#include "client/core/texts/Localization.h"
#include "client/events/DeadlineMissionManager.h"
#include "client/events/SmartConvert.h"
#include "client/profile/seasons/PanelSeasonMissionItem.h"
#include "client/profile/seasons/PanelSeasonMissionTabItem.h"
#include "client/session/reports/Monitor.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/waiting/Ask.h"

#include <fmt/format.h>

#include <algorithm>

PANEL(PanelSeasonMission, nodes(TitleLabel, NumInfoLabel, TimeLabel, TimeDescLabel, ContentLabel, ItemList, TabList),
      controllers(isNull));

void PanelSeasonMission::OnCreate()
{
    ActivityPage::OnCreate();
    Listen<LobbyRoleActivityRewardRep>(&PanelSeasonMission::OnClaimed);
}

void PanelSeasonMission::Start()
{
    TabList->onItemClick.Add(this, [this](ui::Event&) {
        // The tabs are filled from _activities in order, so the selected index fits both.
        SetData(_activities[TabList->GetSelectedIndex()]);
        ItemList->ScrollTo(0);
    });
    SetStart();
}

// Each time the page is shown.
void PanelSeasonMission::OnEnable()
{
    Request();
}

void PanelSeasonMission::Request()
{
    constexpr int32_t Tasks = 3;
    AskToShow<LobbyActivityPageInfoSeasonReq, LobbyActivityPageInfoSeasonRes>(
        this, {.type = Tasks, ._language = std::string(NameOf(Localization::CurLanguage()))},
        &PanelSeasonMission::OnPage);
}

void PanelSeasonMission::OnPage(const LobbyActivityPageInfoSeasonRes::Data& reply)
{
    const auto manager = DeadlineMissionManager::Instance();
    // Has to come before GetActiveMissions, because the page takes its activities from the manager
    // and not from the reply itself. The conversion turns them into the message type that the
    // manager takes.
    manager->OnSeasonActivities(SmartConvert<LobbyRoleActivityListRep>(reply.activity));
    _activities = manager->GetActiveMissions();
    // The manager's active missions are not limited to the season, so the others are dropped from
    // this page's own list.
    std::erase_if(_activities, [](const auto& activity) { return !activity->IsSeasonMission(); });
    // Lowest priority number first; equal ones keep the manager's order.
    std::ranges::stable_sort(_activities, {}, [](const auto& activity) { return activity->GetPrioprity(); });
    SetPage("isNull", !_activities.empty());
    // Leaves before front() below, which needs at least one activity.
    if (_activities.empty()) return;
    // Keeps the player on the same activity through a refresh. On the first reply, when _info is
    // still null, or when that activity is gone, the first tab is taken.
    const auto shown = std::ranges::find_if(
        _activities, [this](const auto& activity) { return _info && activity->activityId == _info->activityId; });
    SetData(shown == _activities.end() ? _activities.front() : *shown);
}

// What else a claim has changed the lobby knows a little later.
void PanelSeasonMission::OnClaimed(const LobbyRoleActivityRewardRep::Data&)
{
    constexpr double UntilTheLobbyKnows = 0.5;
    After(UntilTheLobbyKnows, [this] { Request(); });
}

void PanelSeasonMission::UpdateView()
{
    ShowTabs();
    TitleLabel->SetText(_info->GetTitle());
    TimeDescLabel->SetText(_info->GetTimeDesc());
    ContentLabel->SetText(_info->GetContent());
    // Finished of all: with 5 missions, 2 of them unfinished, it reads "3/5".
    NumInfoLabel->SetText(
        fmt::format("{}/{}", _info->missionCount - _info->notFinishedMissionCount, _info->missionCount));
    ShowTime(TimeLabel);
    SkeinTools::SetGListData<PanelSeasonMissionItem>(
        ItemList, _info->tasks, [this](auto& item, const auto& task, int32_t) {
            // Each row gets the same callback, which acts on the whole activity: it reports every
            // finished task and then passes all tasks to Claim, not just the one of the row.
            item.SetData(task, *_info, [this] {
                for (const auto& each : _info->tasks)
                    if (each->_state == DeadlineMissionInfo::State::Finished)
                        Monitor::FinishedGrowthActivityTask(each->_taskId);
                Claim(_info->tasks);
            });
        });
}

void PanelSeasonMission::ShowTabs()
{
    // Swaps each activity for the manager's newest one with the same id. Where the manager has
    // none the old one stays, so the tabs keep their number and order.
    for (auto& activity : _activities)
        if (auto newest = DeadlineMissionManager::Instance()->GetActiveInfoById(activity->activityId))
            activity = std::move(newest);
    SkeinTools::SetGListData<PanelSeasonMissionTabItem>(
        TabList, _activities, [](auto& tab, const auto& activity, int32_t) {
            tab.SetData(activity->GetTabTitle(), static_cast<TabSuperscript>(activity->GetSuperscript()),
                        activity->GetHaveActiveCanGet());
        });
    // Compared by id and not by pointer, since the loop above may have put another object in place
    // of the one in _info.
    const auto shown =
        std::ranges::find(_activities, _info->activityId, [](const auto& each) { return each->activityId; });
    TabList->SetSelectedIndex(static_cast<int>(shown - _activities.begin()));
}
