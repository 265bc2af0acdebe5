/*
 * Keeps one activity's record for the page derived from it and redraws after each notice of
 * DeadlineMissionManager. A notice swaps the record for the manager's newest one with the same id,
 * then the view is updated. Countdowns are set from that record, and some of them redraw when they
 * run out, which moves the page to its next phase. SetData must have stored a record before the
 * methods that read the times or the id are called.
 */
#include "client/events/ActivityPage.h"

#include "client/core/texts/Localization.h"
#include "client/core/time/ServerClock.h"
#include "client/events/DeadlineMissionManager.h"
#include "client/ui/Countdown.h"
#include "client/ui/PlayerState.h"
#include "client/ui/Utility.h"

void ActivityPage::OnCreate()
{
    DeadlineMissionManager::AddUpdateFunc(this, &ActivityPage::OnDeadlineMissionUpdate);
}

void ActivityPage::SetData(Shared<DeadlineActiveInfo> info)
{
    if (!info) return;
    _info = std::move(info);
    SkeinPanel::SetData();
}

// The manager may have a new record of the activity.
void ActivityPage::OnDeadlineMissionUpdate(DeadlineMissionMsgType, int32_t)
{
    if (!_info) return;
    if (auto newest = DeadlineMissionManager::Instance()->GetActiveInfoById(_info->activityId))
        _info = std::move(newest);
    TryUpdateView();
}

bool ActivityPage::IsAnother()
{
    // Stores the id and compares the old one in a single step, so a second call for the same
    // activity gives false.
    return std::exchange(_shownActivity, _info->activityId) != _info->activityId;
}

static std::string ForEver(int64_t)
{
    return Localization::Get("Act_info_time4");
}

void ActivityPage::ShowTime(const Ref<ui::Text>& text)
{
    // Left times are whole seconds; one more and the moment is past.
    const auto count = [&](int64_t seconds, std::function<void()> over,
                           Countdown::Format format = Countdown::WithoutZeros) {
        // With 4300 ms left the record says 4, so the countdown ends after 5000 ms, 700 ms past
        // the moment. A redraw then finds the next phase instead of the old one with 0 left.
        Countdown::Show(text, ServerClock::Now() + (seconds + 1) * 1000, std::move(over), format);
    };
    const auto redraw = [this] { TryUpdateView(); };
    if (!_info->GetMissionIsStart()) return count(_info->GetMissionStartLeftTime(), redraw);
    const bool isForEver = _info->GetIsForeverMission();
    if (_info->GetIsInMissionTime())
        return count(_info->GetMissionEndLeftTime(), redraw, isForEver ? ForEver : Countdown::WithoutZeros);
    if (isForEver) {
        // An earlier countdown on this text would otherwise write over the fixed words.
        Countdown::Stop(text);
        return text->SetText(ForEver(0));
    }
    count(_info->GetGetRewardEndLeftTime(), {}, [](int64_t left) {
        return Localization::Get("season_task_info_title_time") +
               Utility::SecondsToTimeLeftString(static_cast<double>(left));
    });
}

void ActivityPage::ShowEnd(const Ref<ui::Text>& text)
{
    Countdown::Show(text, ServerClock::Now() + (_info->GetGetRewardEndLeftTime() + 1) * 1000, {},
                    Countdown::WithoutZeros);
}

void ActivityPage::Claim(const std::vector<Shared<DeadlineMissionInfo>>& tasks)
{
    std::vector<int32_t> ids;
    for (const auto& task : tasks)
        if (task->_state == DeadlineMissionInfo::State::Finished) ids.push_back(task->_taskId);
    if (ids.empty()) return;
    // The 0 stands for no single task, as the list names them.
    DeadlineMissionManager::Instance()->sendGetLobbyRoleActivityGetReward(_info->activityId, 0, 1, ids);
}
