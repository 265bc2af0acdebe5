/*
 * Answers questions about the role's progress from Session::RoleData and the config tables, and
 * writes the few changes that the client knows before the next login. The questions give a plain
 * default while there is no role. The writers of role data need one, so they may be called only
 * after the login.
 */
#include "client/session/player/RoleProgress.h"

#include "client/core/ConfigSets.h"
#include "client/core/Session.h"
#include "client/core/loading/ResourceLoader.h"
#include "client/core/time/ServerDate.h"
#include "client/core/time/UtilityTools.h"
#include "config/tables/daily.h"
#include "config/tables/guide.h"
#include "config/tables/settings.h"
#include "protocol/messages/lobby/role.h"

#include <algorithm>

// Above 0 it lights the red point of the "more" button, see RedPoints::Update.
static int64_t techTreeFreeTime = 0;

int64_t RoleProgress::RegisterTime()
{
    return Session::RoleData ? UtilityTools::UtcToServerTime(Session::RoleData->registerTime) : 0;
}

static bool IsRegisteredAfter(const char* setting)
{
    const auto date = UtilityTools::ReadDate(Config<TClientConfig>().Text(setting, ""));
    // A setting that can't be read as a date makes this false, as if the role were older than it.
    return date && RoleProgress::RegisterTime() > *date;
}

bool RoleProgress::IsNewRookie()
{
    // Readiness is asked first, so the table isn't read while resources are still loading.
    return ResourceLoader::IsReady() && IsRegisteredAfter("eNewRookieTime");
}

bool RoleProgress::IsFinishGuide()
{
    // The guide is for new roles; an older one counts as finished whatever its steps say.
    if (!IsNewRookie()) return true;
    return Session::RoleData && std::ranges::all_of(Config<TGuideMain>()._data, [](const GuideMain& step) {
               return GetFinishByGuideId(step.stepId);
           });
}

bool RoleProgress::GetFinishByGuideId(int32_t guideId)
{
    return Session::RoleData && Session::RoleData->finishGuideIDs.contains(guideId);
}

void RoleProgress::SetRank(int32_t rank)
{
    LobbyLoginRep::Data& role = *Session::RoleData;
    // The two ranks rise together only while they are equal, so this comparison must come before
    // level is overwritten. With both at 4, a rank of 5 sets both to 5; with rankLevel 6 and level
    // 4, rankLevel stays 6.
    if (role.rankLevel == role.level) role.rankLevel = rank;
    role.level = rank;
}

bool RoleProgress::IsShowSevendayaLogin()
{
    return IsRegisteredAfter("eSevenDaysLoginRegisterTime");
}

void RoleProgress::RefreshSevendaysLogionState(int32_t day, int32_t state)
{
    Session::RoleData->sevenLoginMap[day] = state;
    OnSevenLogindaysStateChanged.Raise();
}

int32_t RoleProgress::OnGetSevendaysLogionStateByday(int32_t day)
{
    // Get, unlike the index above, adds no entry for a day that isn't known; such a day has state
    // 0.
    const int32_t* state = Session::RoleData ? Session::RoleData->sevenLoginMap.Get(day) : nullptr;
    return state ? *state : 0;
}

void RoleProgress::RefreshFirstJoinGangState()
{
    // The alliance button shows its red point while this is 0, so 1 takes the reason away.
    Session::RoleData->firstJoinGang = 1;
    OnLobbyLogionReqEvent.Raise();
}

int64_t RoleProgress::TechTreeFreeTime()
{
    return techTreeFreeTime;
}

void RoleProgress::SetTechTreeFreeTime(int64_t time)
{
    techTreeFreeTime = time;
    OnTechTreeFreeTimeChanged.Raise();
}

bool RoleProgress::CheckIfShowDailyCheckIn()
{
    const auto today = ServerDate::Today();
    // True when the table has a row for today's month and day.
    return Config<TDailySign>().Get({today.month, today.day});
}
