/*
 * Shows the screen before the lobby, with two strands that run side by side. SetData stores the
 * callback that leads on, and both the button and a new role's counter end in Enter, which closes
 * the panel and calls it. The notices are asked for in Start; their reply is stored, sets the mark
 * for unread ones and may open the notices window by itself.
 */
#include "client/session/scenes/PanelEnterGameMain.h"

#include "client/core/CommonConfig.h"
#include "client/core/LocalTime.h"
#include "client/core/texts/Localization.h"
#include "client/core/texts/NumberText.h"
#include "client/session/login/AccountManager.h"
#include "client/session/notices/Notices.h"
#include "client/session/reports/Monitor.h"
#include "client/ui/waiting/Ask.h"
#include "engine/device/Preferences.h"

#include <fmt/chrono.h>

#include <algorithm>

PANEL(PanelEnterGameMain, nodes(GVersionText, Time), clicks(OnAnnouncementClick, OnAccountClick, OnEnterGameClick),
      controllers(isShowrad, show_state));

void PanelEnterGameMain::SetData(std::function<void()> closeCallback, bool isNew)
{
    _closeCallback = std::move(closeCallback);
    _isNewRole = isNew;
    SkeinPanel::SetData();
}

void PanelEnterGameMain::Start()
{
    // The player may have read some meanwhile.
    Listen<LobbySynPoolRep>(&PanelEnterGameMain::OnPoll);
    // Without them the player enters all the same.
    AskToShow<LobbyVersionNoticeReq, LobbyVersionNoticeRes>(
        this, {._language = std::string(NameOf(Localization::CurLanguage()))}, &PanelEnterGameMain::OnNotices, [] {});
    SetStart();
}

void PanelEnterGameMain::UpdateView()
{
    GVersionText->SetText(CommonConfig::Instance().DisplayVersion());
    Panel->GetController("show_state")->SetSelectedIndex(_isNewRole);
    if (_isNewRole) StartRoutine(CountUp());
}

Routine PanelEnterGameMain::CountUp()
{
    constexpr int LongestWait = 60;
    // Shows 1 to 59 and waits a second after each, so Enter follows about 59 seconds after the
    // first number.
    for (int seconds = 1; seconds < LongestWait; seconds++) {
        Time->SetText(WithValue("CN_TIME_S", seconds));
        co_await Seconds(1);
    }
    Enter();
}

void PanelEnterGameMain::OnEnterGameClick(ui::Event&)
{
    Enter();
}

void PanelEnterGameMain::Enter()
{
    Monitor::SetNewLoginEnter();
    // Taken out of the member before the panel closes, so that it runs once at most though a click
    // and the counter can both come here, and so that the call no longer depends on the panel.
    const auto callback = std::exchange(_closeCallback, nullptr);
    Close();
    if (callback) callback();
}

void PanelEnterGameMain::OnAccountClick(ui::Event&)
{
    AccountManager::Instance()->ChangeAccount();
}

// --- Notices

static std::string Today()
{
    return fmt::format("{:%Y/%m/%d}", LocalTime());
}

// The newest may ask to be read at once, always or once a day.
static bool OpensByItself(const VersionNotice& newest)
{
    constexpr int32_t Always = 1, Daily = 2;
    if (newest.bubble != Daily) return newest.bubble == Always;
    // The day is kept for each notice by its id, 7 giving the key "AnnoundementPoint_daily7", so a
    // new notice opens even if an older one has done so today. Asking also stores the day: a
    // second call on the same day returns false.
    const std::string day = fmt::format("AnnoundementPoint_daily{}", newest.id);
    const bool isNew = Preferences::GetText(day) != Today();
    Preferences::SetText(day, Today());
    return isNew;
}

void PanelEnterGameMain::OnNotices(const Shared<LobbyVersionNoticeRes::Data>& reply)
{
    _notices = reply;
    ShowPoint();
    const auto all = Notices::NewestFirst(*_notices);
    if (!all.empty() && OpensByItself(*all.front())) ShowNotices();
}

void PanelEnterGameMain::ShowNotices()
{
    // A click before the reply has come, or with no notice to show, opens nothing.
    if (_notices && !Notices::NewestFirst(*_notices).empty())
        UIManager::Instance()->OpenPanel("PanelAnnouncementDialog", _notices);
}

void PanelEnterGameMain::ShowPoint()
{
    // The mark is on while at least one notice is unread. Before the reply _notices is null and
    // the mark stays off, which matters because OnPoll can call this at any time.
    const bool isNew = _notices && !std::ranges::all_of(Notices::NewestFirst(*_notices),
                                                        [](const auto& notice) { return Notices::IsRead(*notice); });
    Panel->GetController("isShowrad")->SetSelectedIndex(isNew);
}

void PanelEnterGameMain::OnAnnouncementClick(ui::Event&)
{
    Monitor::SetAnnouncementInfo(true);
    ShowNotices();
}
