// What the lobby tells of the role again and again, and how far the role has come.

#include "client/core/ConfigSets.h"
#include "client/core/loading/ResourceLoader.h"
#include "client/core/texts/Localization.h"
#include "client/core/time/UtilityTools.h"
#include "client/session/ServerDate.h"
#include "client/session/player/LobbyRequest.h"
#include "client/session/player/PlayerShortcuts.h"
#include "client/session/scenes/Game.h"
#include "client/session/scenes/GameLobbyManager.h"
#include "client/ui/panels/SkeinManager.h"
#include "config/tables/battlefield.h"
#include "config/tables/daily.h"
#include "config/tables/guide.h"
#include "config/tables/settings.h"
#include "engine/Clock.h"

#include <algorithm>

// In milliseconds: 3,600,000 to the hour and 86,400,000 to the day. Times built from these need 64
// bits, since 25 days already overflow 32.
static constexpr int64_t Hour = 60 * 60 * 1000;
static constexpr int64_t Day = 24 * Hour;

// Keyed by the number of a RemindType. Each accepted poll answer replaces the whole map.
Map<int32_t, uint8_t> GameLobbyManager::RemindMap;
bool GameLobbyManager::HasNotify = false;
bool GameLobbyManager::IsShowBindAccount = false;
bool GameLobbyManager::CheckedIn = false;
bool GameLobbyManager::SignInPoint = false;
double GameLobbyManager::_lastLogin = 0;
int64_t GameLobbyManager::_techTreeFreeTime = 0;
Event<> GameLobbyManager::OnLobbyLogionReqEvent;
Event<> GameLobbyManager::OnSevenLogindaysStateChanged;
Event<> GameLobbyManager::OnTechTreeFreeTimeChanged;

// --- Time

int64_t GameLobbyManager::RegisterTime()
{
    // Moved by the server's offset: 8 hours add 28,800,000 ms. Compare it only with dates on the
    // same clock. It is 0 without role data.
    return RoleData ? RoleData->registerTime + ServerTimeOffsetHours * Hour : 0;
}

int64_t GameLobbyManager::getBattleTime()
{
    const int64_t begin = Game::FirstPlayerCreateCityTime();
    // Whole seconds from a difference in milliseconds: 90,500 gives 90. A begin below 1 means
    // there is no start to count from.
    return begin < 1 ? 0 : (ServerTime() - begin) / 1000;
}

// Counted by the server's calendar.
int32_t GameLobbyManager::getBattleDay()
{
    const int64_t begin = Game::FirstPlayerCreateCityTime();
    if (begin < 1) return 0;
    const int64_t offset = ServerTimeOffsetHours * Hour;
    // Both times are cut to whole days before they are subtracted, so the day changes at midnight
    // by the server's offset and not 24 hours after the start. A begin at 23:00 and a time of
    // 01:00 on the next date are two hours apart, yet give day 2; the added 1 makes the first day
    // 1.
    return static_cast<int32_t>((ServerTime() + offset) / Day - (begin + offset) / Day) + 1;
}

// --- The poll

// Nobody waits for an answer: what arrives is taken as it comes.
Routine GameLobbyManager::SyncPool()
{
    constexpr double PollSeconds = 5;
    for (;;) {
        // The role and session are read anew on each turn, so after another login the same poll
        // goes on with the new session.
        SocketWorker::Instance()->SendHttpSync<LobbySynPoolReq>({.roleId = RoleId(), ._sessionId = SessionId});
        co_await Seconds(PollSeconds);
    }
}

bool GameLobbyManager::IsOfSession(const LobbySynPoolRep::Data& reply)
{
    // The server may send "sessionError" in place of an id; the second test refuses it even if
    // SessionId held the same text.
    return reply._sessionId == SessionId && reply._sessionId != "sessionError";
}

// The poll goes on while the player logs in again: what it asked before may still be answered after, for the session
// that was. A session that is really lost is told again by the next poll.
bool GameLobbyManager::IsSessionLost(const LobbySynPoolRep::Data& reply)
{
    constexpr double LongestAnswer = 10;
    // With a foreign session id, an answer 4 seconds after the last login is taken for a late one,
    // while at 12 seconds the session counts as lost.
    return !IsOfSession(reply) && Clock::RealNow() - _lastLogin > LongestAnswer;
}

void GameLobbyManager::TakeReminders(const LobbySynPoolRep::Data& reply)
{
    HasNotify = !reply.versionNotcie.empty();
    RemindMap = reply.remindMap;
    // The push count comes outside the map, so it is written after the copy, which would otherwise
    // wipe it. Any total above 0 is stored as 1.
    RemindMap[static_cast<int32_t>(RemindType::PushMessage)] = reply.totalPushNum > 0;
}

void GameLobbyManager::OnLobbySynPoolRep(const LobbySynPoolRep::Data& reply)
{
    // A lost session leads to a new login, while a late answer for an old one is dropped by the
    // next line without a word.
    if (IsSessionLost(reply)) return ReLoginForError("ConnectError_LobbySessionErr");
    if (!IsOfSession(reply)) return;
    if (reply.isRefreshRoleActiveBattles > 0 && _panelGameLobby) _panelGameLobby->RequestDoingBattleCopy();
    if (reply.isRefreshRoom > 0) OnRefreashRoom.Raise();
    TakeReminders(reply);
    // The points are drawn from RemindMap, so this follows TakeReminders.
    ShowRedTips();
    OnRemindMapChange.Raise(RemindMap);
}

static bool IsReminded(RemindType type)
{
    // A missing entry and an entry of 0 both count as not reminded; ShowRedTips tells the two
    // apart with isNamed.
    const uint8_t* reminded = GameLobbyManager::RemindMap.Get(static_cast<int32_t>(type));
    return reminded && *reminded;
}

// A button shows its point as long as any of its reasons is there. One that the lobby doesn't name stays as it is.
void GameLobbyManager::ShowRedTips()
{
    using enum RemindType;
    // The messages and the account flag need no main screen, so they come before the return for a
    // missing one.
    if (IsReminded(NotStartNewBattle)) UIManager::Instance()->ShowErrorMessage(Localization::Get("NotStartNewBattle"));
    if (IsReminded(BattleMaxNum)) UIManager::Instance()->ShowErrorMessage(Localization::Get("BattleMaxNum"));
    IsShowBindAccount = IsReminded(Bind);
    if (!_panelGameLobby) return;

    const auto isNamed = [](RemindType type) { return RemindMap.Get(static_cast<int32_t>(type)) != nullptr; };
    // Each named type gets the state of its whole group. If the map holds Mail as 0 and
    // PushMessage as 1, the point for Mail is shown too.
    static const std::vector<RemindType> Groups[] = {
        {RemindType::Mail, HasBattleAccount, PushMessage}, {SkinCombinationTab, TechmoneyPoint}, {OfficerUnlockPoint}};
    for (const auto& group : Groups)
        for (const RemindType type : group)
            if (isNamed(type)) _panelGameLobby->ShowNewRedTip(type, std::ranges::any_of(group, IsReminded));
}

// --- How far the role has come

void GameLobbyManager::SetTechTreeFreeTime(int64_t time)
{
    // Stored before the event, so that listeners find the new time.
    _techTreeFreeTime = time;
    OnTechTreeFreeTimeChanged.Raise();
}

static bool IsRegisteredAfter(const char* setting)
{
    // Without a readable date the answer is false. The comparison is strict: a registration at
    // exactly the set time doesn't count.
    const auto date = UtilityTools::ReadDate(Config<TClientConfig>().Text(setting, ""));
    return date && GameLobbyManager::RegisterTime() > *date;
}

bool GameLobbyManager::IsNewRookie()
{
    // Readiness is tested first, so the setting isn't read while resources are still loading.
    // Until then no role is a rookie.
    return ResourceLoader::IsReady() && IsRegisteredAfter("eNewRookieTime");
}

bool GameLobbyManager::IsShowSevendayaLogin()
{
    return IsRegisteredAfter("eSevenDaysLoginRegisterTime");
}

bool GameLobbyManager::IsFinishGuide()
{
    // Roles that aren't rookies count as finished without a look at their steps, and so does
    // everyone until the resources are ready. For a rookie each step in the table must be done; an
    // empty table counts as done.
    if (!IsNewRookie()) return true;
    return RoleData && std::ranges::all_of(Config<TGuideMain>()._data,
                                           [](const GuideMain& step) { return GetFinishByGuideId(step.stepId); });
}

bool GameLobbyManager::GetFinishByGuideId(int32_t guideId)
{
    return RoleData && RoleData->finishGuideIDs.contains(guideId);
}

void GameLobbyManager::RefreshSevendaysLogionState(int32_t key, int32_t value)
{
    // Role data must be loaded before this is called. A state already held for the key is
    // overwritten.
    RoleData->sevenLoginMap[key] = value;
    OnSevenLogindaysStateChanged.Raise();
}

int32_t GameLobbyManager::OnGetSevendaysLogionStateByday(int32_t day)
{
    // A day without an entry reads as 0, just like a missing role.
    const int32_t* state = RoleData ? RoleData->sevenLoginMap.Get(day) : nullptr;
    return state ? *state : 0;
}

void GameLobbyManager::RefreshFirstJoinGangState()
{
    // Needs loaded role data too; the event follows the change, so listeners see the 1.
    RoleData->firstJoinGang = 1;
    OnLobbyLogionReqEvent.Raise();
}

bool GameLobbyManager::CheckIfShowDailyCheckIn()
{
    const auto today = ServerDate::Today();
    // The key is month and day without a year, so one row serves every year. A date without a row
    // shows no check-in.
    return Config<TDailySign>().Get({today.month, today.day});
}

// --- Kinds of battlefields

template <class Test>
static bool Is(int32_t battleId, Test test)
{
    // A battle id that isn't in the table fails the test, so the checks built on this answer false
    // for it.
    const Battlefield* row = Config<TBattlefield>().Get(battleId);
    return row && test(*row);
}

bool GameLobbyManager::isScoreBatttle(int32_t battleId)
{
    // Takes in type 2 as well, so whatever isAutoNoneBatttle accepts is also a score battle.
    return Is(battleId, [](const Battlefield& row) { return row.newMemberType == 1 || row.newMemberType == 2; });
}

bool GameLobbyManager::isAutoNoneBatttle(int32_t battleId)
{
    return Is(battleId, [](const Battlefield& row) { return row.newMemberType == 2; });
}

bool GameLobbyManager::isRandomSingleBattle(int32_t battleId)
{
    return Is(battleId, [](const Battlefield& row) { return row.matchRuleId == 4; });
}

bool GameLobbyManager::IsNewbieBattlefield(int32_t battleId)
{
    // The same column holds 2 for IsPlotBattlefield, so a battlefield is never both.
    return Is(battleId, [](const Battlefield& row) { return row.missiongoalisOpen == 1; });
}

bool GameLobbyManager::IsPlotBattlefield(int32_t battleId)
{
    return Is(battleId, [](const Battlefield& row) { return row.missiongoalisOpen == 2; });
}

bool GameLobbyManager::IsInPersonalBattle()
{
    // Asks about the battle last written to EnterBattleData, which EnterBattleScene fills before
    // it connects.
    return Is(EnterBattleData->battleId,
              [](const Battlefield& row) { return row.memberType == Battlefield::Personal; });
}

bool GameLobbyManager::IsInGangBattle()
{
    return Is(EnterBattleData->battleId,
              [](const Battlefield& row) { return row.memberType == Battlefield::Alliances; });
}

// --- The main screen

void GameLobbyManager::ShowMainUI(bool isShow)
{
    if (!_panelGameLobby) return;
    _panelGameLobby->Panel->SetVisible(isShow);
    // Raised only on opening, once the panel is visible; hiding it tells the listeners nothing.
    if (isShow) SkeinManager::Opening().Raise(_panelGameLobby->Panel->GetResourceName());
}

void GameLobbyManager::ShowBlur(bool isShow)
{
    if (_panelGameLobby) _panelGameLobby->SetBlurFilterSize(isShow ? GameUtils::BLUR_SIZE : 0);
}

void GameLobbyManager::EnterSelectBattle(int32_t type, int32_t roleBattleType)
{
    if (_panelGameLobby) _panelGameLobby->RequestBattleList(type, roleBattleType);
    OnEnterSelectBattle.Raise();
}

void GameLobbyManager::LeaveSelectBattle(bool isShowCardMenu)
{
    if (_panelGameLobby && isShowCardMenu) _panelGameLobby->UpdateCardMenuData();
    // The role's battles are asked for on each leave, with or without the card menu.
    if (_panelGameLobby) _panelGameLobby->RequestDoingBattleCopy();
    OnLeaveSelectBattle.Raise();
}
