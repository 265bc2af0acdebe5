/*
 * Decides which event buttons there are and how they are grouped, remembers which of them the role
 * has tapped, and keeps the point states that the lobby reports. The listeners registered in
 * OnCreate store what a reply says and then raise Changed, upon which a view asks for the groups
 * and the marks again. Tapped ids and the count of received gifts are kept in Preferences under
 * keys that contain the role, while the other states live in memory.
 */
#include "client/events/entries/ActiviteButtonManager.h"

#include "client/core/ConfigSets.h"
#include "client/core/RoleManager.h"
#include "client/core/Session.h"
#include "client/core/loading/ResourceLoader.h"
#include "client/events/PanelEvents.h"
#include "client/events/entries/EntryRedPoint.h"
#include "client/events/entries/EntryRules.h"
#include "client/events/offers/ConditionGiftManager.h"
#include "client/profile/seasons/SeasonPass.h"
#include "client/session/player/RoleProgress.h"
#include "client/ui/PlayerState.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/battlefield_reward.h"
#include "config/tables/entry.h"
#include "config/tables/season.h"
#include "engine/device/Preferences.h"

#include <fmt/ranges.h>

#include <algorithm>

Ref<ActiviteButtonManager> ActiviteButtonManager::Instance()
{
    static Ref<ActiviteButtonManager> instance;
    return GameUtils::AddRoleManager(instance);
}

void ActiviteButtonManager::OnCreate()
{
    using This = ActiviteButtonManager;
    SocketWorker::AddProtListener<LobbyRedSignRes>(this, &This::OnLobbyRedSignRes);
    SocketWorker::AddProtListener<SeasonRewardListRep>(this, &This::OnSeasonRewardListRep);
    SocketWorker::AddProtListener<ActivityPassGetRewardRes>(this, &This::OnActivityPassGetRewardRes);
    SocketWorker::AddProtListener<GiftPackageRecieveListRep>(this, &This::OnGiftPackageRecieveListRep);
    DeadlineMissionManager::Instance();
    DeadlineMissionManager::AddUpdateFunc(this, &This::OnActivities);
    ConditionGiftManager::Instance()->_conditionGiftListChange.Add(this, [this] { Changed.Raise(); });
}

void ActiviteButtonManager::Request()
{
    AskQuietly<LobbyRedSignReq, LobbyRedSignRes>(this);
    AskQuietly<SeasonRewardListReq, SeasonRewardListRep>(this);
    AskQuietly<LobbyRoleActivityListReq, LobbyRoleActivityListRep>(this);
}

// --- Which there are

std::vector<ActiviteButtonManager::Entries> ActiviteButtonManager::GetGroups() const
{
    Entries entries;
    for (const EntryIndex& entry : Config<TEntryIndex>()._data)
        if (EntryRules::IsShown(entry)) entries.push_back(&entry);
    std::ranges::stable_sort(entries, {}, &EntryIndex::order);
    // A stable sort keeps the order within a group: entries with (group 2, order 1), (group 1,
    // order 2) and (group 1, order 3) end up as orders 2 and 3 together, then 1. Members of a
    // group have to be neighbours here, because the loop below compares an entry only with the
    // last group made.
    if (!IsUnfold) std::ranges::stable_sort(entries, {}, &EntryIndex::group);
    std::vector<Entries> groups;
    for (const EntryIndex* entry : entries) {
        if (IsUnfold || groups.empty() || groups.back().front()->group != entry->group) groups.emplace_back();
        groups.back().push_back(entry);
    }
    return groups;
}

static std::string SeenKey()
{
    return fmt::format("LastEntryIndex_{}", Session::RoleId());
}

// Kept as [3,8,12].
static std::vector<int32_t> GetSeen()
{
    std::string ids = Preferences::GetText(SeenKey());
    std::erase_if(ids, [](char each) { return each == '[' || each == ']'; });
    return config::ReadInts(ids, ',');
}

static void SetSeen(const std::vector<int32_t>& ids)
{
    Preferences::SetText(SeenKey(), fmt::format("[{}]", fmt::join(ids, ",")));
}

void ActiviteButtonManager::BeginSeen()
{
    // Tests for the key and not for an empty list, so the list is written once per role. Entries
    // that appear later are missing from it and therefore count as new.
    if (Preferences::Has(SeenKey())) return;
    std::vector<int32_t> shown;
    for (const Entries& group : GetGroups())
        for (const EntryIndex* entry : group)
            shown.push_back(entry->id);
    SetSeen(shown);
}

bool ActiviteButtonManager::IsNew(int32_t entryIndexId) const
{
    const std::vector<int32_t> seen = GetSeen();
    // With an empty list nothing is new. With [3,8] kept, 12 is new and 8 is not.
    return !seen.empty() && std::ranges::find(seen, entryIndexId) == seen.end();
}

void ActiviteButtonManager::AddEntryIndexId(int32_t entryIndexId)
{
    std::vector<int32_t> seen = GetSeen();
    if (std::ranges::find(seen, entryIndexId) != seen.end()) return;
    seen.push_back(entryIndexId);
    SetSeen(seen);
    Changed.Raise();
}

// --- News

void ActiviteButtonManager::RefreshView(int32_t type, bool state)
{
    if (type != -1) GiftRedState[type] = state;
    Changed.Raise();
}

void ActiviteButtonManager::FreshMainUILobbyGiftRed(bool state)
{
    Instance()->RefreshView(static_cast<int32_t>(PanelEvents::Tab2Type::GiftStore), state);
}

void ActiviteButtonManager::OnLobbyRedSignRes(const LobbyRedSignRes::Data& reply)
{
    // Get returns a pointer, so a sign that was not sent differs from one that is 0. The two flags
    // run in opposite directions: a missing or zero daily sign means checked in, while a missing
    // or zero calendar sign means no point. Both lead to no red point.
    const uint8_t* daily = reply.sign.Get(LobbyRedSignRes::DAILYSIGN);
    const uint8_t* calendar = reply.sign.Get(LobbyRedSignRes::DAILYSIGNNEW);
    RoleProgress::CheckedIn = !daily || !*daily;
    RoleProgress::SignInPoint = calendar && *calendar;
    using enum PanelEvents::Tab2Type;
    GiftRedState[static_cast<int32_t>(DailyCheckIn)] = !RoleProgress::CheckedIn;
    GiftRedState[static_cast<int32_t>(DailySignIn)] = RoleProgress::SignInPoint;
    PanelEvents::RefreshReds();
    Changed.Raise();
}

// Each level that was reached has a reward.
void ActiviteButtonManager::OnSeasonRewardListRep(const SeasonRewardListRep::Data& reply)
{
    _hasSeasonReward = !SeasonPass(reply).GetClaimable().empty();
    Changed.Raise();
}

static std::string GiftCountKey()
{
    // Needs EnterBattleData to be set. The battle's id is in the key so that the count of one
    // battle does not hide the gifts of the next.
    const auto& battle = *Session::EnterBattleData;
    return fmt::format("GiftPackageRecieveCount_{}_{}", battle.roleId, battle.id);
}

size_t ActiviteButtonManager::GiftPackageRecieveCount() const
{
    return static_cast<size_t>(Preferences::GetInt(GiftCountKey()));
}

void ActiviteButtonManager::OnGiftPackageRecieveListRep(const GiftPackageRecieveListRep::Data& reply)
{
    // The size of the whole list replaces the old count, so receiving the same reply twice changes
    // nothing.
    Preferences::SetInt(GiftCountKey(), static_cast<int64_t>(reply.recieveList.size()));
    Changed.Raise();
}
