/*
 * Holds the tabs of the achievements and keeps their marks and points up to date. Start registers
 * for two replies, creates the display of points and the pages, and then sets up the tabs. Both
 * replies run through ShowSummary, which marks the tab buttons, sets the common reminder and
 * passes the points to the display and to the page of heads.
 */
#include "client/profile/achievements/PanelAchievementsMain.h"

#include "client/core/Session.h"
#include "client/profile/achievements/PanelPersonalAndLeagueMain.h"
#include "client/profile/achievements/PanelPortraitUnlockMain.h"
#include "client/profile/results/PanelTiantiAchievementMain.h"
#include "client/session/player/RemindType.h"
#include "client/session/player/Reminders.h"
#include "client/ui/goods/PanelTitleResource.h"
#include "config/tables/role.h"

PANEL(PanelAchievementsMain, nodes(TabCom, Tab0, TitleResourceCom, GPersonalTabBtn, GGangTabBtn, GSeasonTabBtn),
      clicks(OnCloseClick));

void PanelAchievementsMain::SetData(EAchievementTabType tab, std::function<void()> callback)
{
    _callback = std::move(callback);
    // The values of the enum serve as page numbers, so their order must match the controller: the
    // ladder tab is 2 and the seasons are 3.
    TabCom->GetController("tab")->SetSelectedIndex(tab);
}

void PanelAchievementsMain::Start()
{
    Listen<LobbyAchievementCategorizedRep>(&PanelAchievementsMain::OnList);
    Listen<LobbyAchievementReceiveRep>(&PanelAchievementsMain::OnReceived);
    // ShowSummary uses _resources and _heads unchecked, so both have to exist before a reply is
    // handled.
    _resources = SkeinManager::AddComponentScript<PanelTitleResource>(TitleResourceCom);
    _resources->SetData({.achievementPoints = 0});
    for (const auto tab : {e_personalTab, e_gangTab, e_seasonTab})
        AddTab<PanelPersonalAndLeagueMain>(tab, tab != e_personalTab)->SetData(tab);
    AddTab<PanelTiantiAchievementMain>(e_MMRTab);
    _heads = AddTab<PanelPortraitUnlockMain>(e_portraitUnlockTab);
    _heads->SetData(0); // until a reply tells the points
    InitTabs();
    SetStart();
}

// Each reply tells of all kinds.
template <class Reply>
void PanelAchievementsMain::ShowSummary(const Reply& reply)
{
    // Becomes true as soon as one kind has something to receive. If that is the alliance alone,
    // its button is marked and the other two are not, yet the common reminder is set.
    bool canReceive = false;
    for (const auto& [button, summary] : {std::pair(GPersonalTabBtn, &reply.roleAchievementsSummary),
                                          std::pair(GGangTabBtn, &reply.gangAchievementsSummary),
                                          std::pair(GSeasonTabBtn, &reply.seasonAchievementsSummary)}) {
        button->GetController("red")->SetSelectedIndex(summary->canReceive);
        canReceive |= summary->canReceive;
    }
    // The role data may be absent; the reminder below is set all the same.
    if (const auto& role = Session::RoleData) role->canReceiveAchievement = canReceive;
    Reminders::Set(RemindType::Achievement, canReceive);
    _resources->SetData({.achievementPoints = reply.achievementPoints});
    _heads->SetData(reply.achievementPoints);
}

int32_t PanelAchievementsMain::GetTargetNum(const LobbyAchievementSteps& step)
{
    // The last value that is at least 1 wins: 10, 0, 0 gives 10, while 10, 3, 0 gives 3. If
    // neither value3 nor value2 qualifies, value1 is returned whatever it is.
    return step.value3 >= 1 ? step.value3 : step.value2 >= 1 ? step.value2 : step.value1;
}

void PanelAchievementsMain::OnCloseClick(ui::Event&)
{
    // Moved out before Close, so that the callback outlasts the panel's members and a second click
    // cannot run it again.
    const auto closed = std::exchange(_callback, {});
    Close();
    if (closed) closed();
}
