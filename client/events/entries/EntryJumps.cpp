/*
 * Finds out which link of an entry to open and which dot its button shows, and opens the panel
 * behind that link on a tap. GetJumpData asks Look about the links in their order; Look chooses
 * the source of the dot by the link's table or kind, and hands activities to LookAtActivity.
 * OnJumpClick works from the same result, so a tap leads to the link that the dot belongs to.
 * JumpData only points to a config row and does not own it.
 */
#include "client/core/ConfigSets.h"
#include "client/core/Session.h"
#include "client/core/loading/ResourceLoader.h"
#include "client/core/time/ServerDate.h"
#include "client/events/PanelEvents.h"
#include "client/events/entries/ActiviteButtonManager.h"
#include "client/events/entries/EntryRedPoint.h"
#include "client/events/entries/EntryRules.h"
#include "client/session/battlefield/CurrentBattle.h"
#include "client/session/player/RoleProgress.h"
#include "client/session/reports/Monitor.h"
#include "client/shop/pay/Offers.h"
#include "client/ui/PlayerState.h"
#include "client/ui/panels/UIManager.h"
#include "config/tables/activity.h"
#include "config/tables/daily.h"
#include "config/tables/entry.h"

#include <algorithm>

// What waits behind the buttons that lead to events, and the way there.

using Dot = ActiviteButtonManager::Dot;
using JumpData = ActiviteButtonManager::JumpData;

static Dot RedIf(bool isOn)
{
    return isOn ? Dot::Red : Dot::None;
}

// --- What waits

// Whatever follows them in an entry is never reached.
static bool IsAlwaysOpen(const EntryLinks& link)
{
    return link.linkTableName() == "competition_season" || link.linkTableName() == "battlefield_giftpackage";
}

JumpData ActiviteButtonManager::GetJumpData(const EntryIndex& entry) const
{
    const auto links = EntryRules::GetEntryLinksList(entry);
    // With links A without a dot, B blue and for sale, and C red, the result is C. Without C it is
    // A and not B, because the fallback below looks at the first link again. If A itself is blue
    // and for sale, that fallback still shows its blue dot.
    for (const EntryLinks* link : links)
        if (const JumpData jump = Look(entry, *link); (jump.dot != Dot::None && !jump.isForSale) || IsAlwaysOpen(*link))
            return jump;
    // An entry without links gives a JumpData whose entryLink is null, which OnJumpClick has to
    // test before it goes on.
    return links.empty() ? JumpData() : Look(entry, *links.front());
}

static bool CanSignIn()
{
    const bool isNew = GameUtils::IsShowDailySignInNew();
    // The && binds tighter than the conditional, so CheckedIn and CheckIfShowDailyCheckIn matter
    // only when isNew is false.
    return isNew ? RoleProgress::SignInPoint : !RoleProgress::CheckedIn && RoleProgress::CheckIfShowDailyCheckIn();
}

// Each month has rows of its own.
static EntryRedPoint SignInPointOf(int32_t id)
{
    const auto* row = Config<TDailySign>().Get({ServerDate::Today().month, id});
    // Without a row for this month the point has rule 0, for which IsOn returns false and SetSeen
    // stores nothing.
    return row ? EntryRedPoint{"daily_sign", id, row->redPromptRule, row->redParameter} : EntryRedPoint();
}

JumpData ActiviteButtonManager::Look(const EntryIndex& entry, const EntryLinks& link) const
{
    const std::string table = link.linkTableName();
    const int32_t id = EntryRules::GetJumpId(entry.startTime(), link);
    if (table == "activity_info") return LookAtActivity(entry, link);
    if (table == "lobby_giftbag") return {&link, id, RedIf(!ConfigSets::GetAllLobbyGiftReaded())};
    if (table == "activity_sevendays_login") return {&link, id, RedIf(GameUtils::IsHaveCanGetSevendays())};
    if (table == "competition_season_reward") return {&link, id, RedIf(_hasSeasonReward)};
    // Carries no dot, yet GetJumpData stops at it because IsAlwaysOpen accepts the table. The id
    // is chosen by the battlefield and not by the day.
    if (table == "battlefield_giftpackage") return {&link, EntryRules::GetBattleGiftId(link)};
    if (table == "daily_sign") return {&link, id, RedIf(SignInPointOf(id).IsOn(CanSignIn()))};
    // The kind is looked at only after the table names, so a link whose table is handled above is
    // judged by its table alone.
    if (link.entryType == EntryRules::SeasonMission)
        return {&link, id, RedIf(DeadlineMissionManager::Instance()->CanGetSeasonReward())};
    return {&link, id};
}

// Of several activities the first that has not given everything yet.
static int32_t FirstUnfinished(const EntryLinks& link)
{
    const auto ids = config::ReadInts(link.linkTableId(), '|');
    const auto found = std::ranges::find_if(ids, [](int32_t id) {
        const auto activity = DeadlineMissionManager::Instance()->GetActiveInfoById(id);
        return activity && activity->GetIsActive() && !activity->IsFinalRewardTaken();
    });
    // For 5|6|7, where 5 has given its final reward and 6 is not active, the search finds 7. If
    // none qualifies, the last id is used so that the button still has an activity to look at; -1
    // is left for an empty list.
    return found != ids.end() ? *found : ids.empty() ? -1 : ids.back();
}

static EntryRedPoint PointOf(const ActivityInfo& row)
{
    return {"activity_info", row.id, row.redPromptRule, row.redParameter};
}

JumpData ActiviteButtonManager::LookAtActivity(const EntryIndex& entry, const EntryLinks& link) const
{
    const int32_t id =
        link.entryType == EntryRules::Several ? FirstUnfinished(link) : EntryRules::GetJumpId(entry.startTime(), link);
    const ActivityInfo* row = Config<TActivityInfo>().Get(id);
    if (!row) return {&link, id};
    bool isBlue = false;
    // The call also sets isBlue, so isBlue may be read only after it.
    const bool canGet = DeadlineMissionManager::Instance()->GetActiveCanGetById(id, isBlue);
    // Blue with something to get is returned with isForSale false, so GetJumpData stops there.
    // Blue with nothing to get is marked for sale and gives way to later links. For a link of
    // several activities that second case is not blue at all: it falls through to the red rule
    // with canGet false.
    if (isBlue && (canGet || link.entryType != EntryRules::Several)) return {&link, id, Dot::Blue, !canGet};
    return {&link, id, RedIf(PointOf(*row).IsOn(canGet))};
}

// --- The way there

void ActiviteButtonManager::OnJumpClick(const EntryIndex& entry)
{
    const JumpData jump = GetJumpData(entry);
    if (!jump.entryLink) return;
    const bool inBattle = GameUtils::IsInBattle();
    const auto& battle = *Session::EnterBattleData;
    // IsNew has to be read before AddEntryIndexId below stores the id; afterwards each tap would
    // be reported as one on a known entry.
    Monitor::SetEntryLinkClick(jump.entryLink->linkId, !IsNew(entry.id), jump.dot == Dot::Red, IsUnfold,
                               inBattle ? battle.id : 0, inBattle ? battle.battleId : 0,
                               inBattle ? CurrentBattle::getBattleTime() : 0,
                               inBattle ? CurrentBattle::getBattleDay() : 0);
    Monitor::SetOpenAcivity(jump.entryLink->linkTableName());
    AddEntryIndexId(entry.id);
    JumpEntryLink(jump);
    // AddEntryIndexId raises Changed only for a first tap, and does so before JumpEntryLink marks
    // the red point as seen. This one lets the buttons drop that point.
    Changed.Raise();
}

void ActiviteButtonManager::JumpEntryLink(const JumpData& jump)
{
    enum SeasonTab : int32_t { Info, Reward, Mission };
    const Ref<UIManager> windows = UIManager::Instance();
    const std::string table = jump.entryLink->linkTableName();
    const int32_t type = jump.entryLink->entryType;
    if (table == "activity_info") {
        // Marks the row from which the dot was worked out. For a link of several activities that
        // is the one FirstUnfinished chose, not the whole list.
        if (const auto* row = Config<TActivityInfo>().Get(jump.jumpId)) PointOf(*row).SetSeen();
        if (type == EntryRules::BattleMerit) return windows->OpenPanel("PanelBattleMeritMain");
        // A link of several activities passes all its ids. Otherwise the vector is built from a
        // count and a value, with the comparison as the count: 5 gives one element, 5, and -1
        // gives an empty vector.
        return windows->AddPopupPanel<PanelEvents>()->JumpActivityTab(
            type == EntryRules::Several ? config::ReadInts(jump.entryLink->linkTableId(), '|')
                                        : std::vector<int32_t>(jump.jumpId > 0, jump.jumpId)); // none today
    }
    if (table == "lobby_giftbag")
        return windows->AddPopupPanel<PanelEvents>()->JumpTab(static_cast<PanelEvents::Tab1Type>(jump.jumpId));
    if (table == "daily_sign") {
        SignInPointOf(jump.jumpId).SetSeen();
        return windows->AddPopupPanel<PanelEvents>()->JumpDailySign();
    }
    if (table == "competition_season") return windows->OpenPanel("PanelSeason", int32_t(Info));
    if (table == "competition_season_reward") return windows->OpenPanel("PanelSeason", int32_t(Reward));
    if (table == "activity_sevendays_login") return windows->OpenPanel("PanelSevendaysLoginMain");
    if (table == "battlefield_giftpackage") return windows->OpenPanel("PanelBattleGift", jump.jumpId);
    if (type == EntryRules::SeasonMission) return windows->OpenPanel("PanelSeason", int32_t(Mission));
    // A link that matches nothing up to here opens no panel, though OnJumpClick has already
    // reported the tap and stored the entry as seen.
    if (type == EntryRules::Questionnaire) windows->OpenPanel("PanelQuestionnaire");
}
