/*
 * Keeps one record for each alliance, in a map by its id, while the membership itself stays in
 * world.alliances; questions of privilege need both. Apply either takes a role in at once or puts
 * it among the applicants, and Decide later takes it off that list. Both let it in through TakeIn,
 * which joins it, strikes its other applications and writes the log. Leaving goes the other way
 * round: log and refusals come first, while the alliance still has its member.
 */
#include "standin/people/AllianceRecords.h"

#include "config/tables/gang.h"
#include "protocol/messages/common/kinds.h"
#include "standin/people/Membership.h"
#include "standin/people/Presence.h"
#include "standin/world/Inbox.h"
#include "standin/world/Refusals.h"
#include "standin/world/TextAbout.h"

#include <algorithm>
#include <utility>

namespace standin {

using namespace qv;
using qvio::Share;

struct AllRecords {
    std::map<int64_t, AllianceRecord> of;
};

std::map<int32_t, std::map<int32_t, bool>> AllianceRecord::Defaults()
{
    // Duties are compared as numbers, a smaller one standing higher: whatever comes up to
    // DeputyChief gets every privilege, an Official gets WriteNotice alone. Each pair has an
    // entry, also where the answer is false.
    std::map<int32_t, std::map<int32_t, bool>> all;
    for (int32_t duty = GangDuty::Chief; duty <= GangDuty::Member; ++duty)
        for (const int32_t each :
             {AnswerApplications, GiveDuties, Expel, WriteNotice, ChangeBadge, SetRule, Negotiate, CallToBattle})
            all[duty][each] = duty <= GangDuty::DeputyChief || (duty == GangDuty::Official && each == WriteNotice);
    return all;
}

int32_t NextLogId()
{
    // One counter serves all alliances, from 1 upwards. Notices relies on it: a greater id means a
    // later entry.
    static int32_t last = 0;
    return ++last;
}

void AllianceRecord::Tell(int32_t type, const char* text, const std::string& name, const std::string& what)
{
    constexpr int32_t OneText = 5; // row of the log templates
    const std::string title = TextAbout(name, text, what);
    // New entries go to the front, so each type's list runs from the newest to the oldest. The
    // title is stored a second time as the template's parameter, and Notices reads paramMap[0], so
    // an entry without parameters must not get into the log.
    log[type].insert(log[type].begin(), Share(LobbyLog{.id = NextLogId(),
                                                       ._time = "##ALLIANCE_LOG_TODAY",
                                                       ._title = title,
                                                       .template_ = OneText,
                                                       .paramMap = {Share(LobbyLogProperty{"{text}", title})}}));
}

std::vector<qvio::Shared<Log>> AllianceRecord::Notices() const
{
    std::vector<qvio::Shared<Log>> all;
    for (const auto& [type, entries] : log)
        for (const auto& entry : entries)
            all.push_back(
                Share(Log{.id = entry->id,
                          ._time = entry->_time,
                          ._title = entry->_title,
                          .template_ = entry->template_,
                          .paramMap = {Share(LogProperty{entry->paramMap[0]->_key, entry->paramMap[0]->_value})}}));
    // The map yields the entries type by type, each list being in order only in itself. Sorting by
    // descending id merges them into one sequence.
    std::ranges::stable_sort(all, std::greater(), &Log::id);
    return all;
}

void AllianceRecord::CountBattle(const Outcome::Gang& gained)
{
    past.battles++;
    // The comparison counts as 1 or 0, so at most one of the three places grows with a battle.
    past.firstPlaces += gained.rank == 1;
    past.secondPlaces += gained.rank == 2;
    past.thirdPlaces += gained.rank == 3;
    past.cities += gained.cities;
    past.score += gained.score;
    past.experience += gained.experience;
    // Experience beyond a full level is carried over: 900 and 250 more make 1150, which is one
    // level and 150 left. The division has to come before the remainder is taken.
    past.level += past.experience / ExperiencePerLevel;
    past.experience %= ExperiencePerLevel;
}

AllianceRecord& AllianceRecord::Of(World& world, const Alliance& alliance)
{
    // The first question about an alliance creates its record with the default values. References
    // stay good while other records are added, since a std::map doesn't move its entries.
    return world.Kept<AllRecords>().of[alliance.id];
}

std::map<int32_t, std::map<int32_t, bool>> AllianceRecord::PrivilegesIn(World& world, const Alliance& alliance)
{
    // This is a copy, so the extra right to call is never stored. Once a player leads the
    // alliance, its own settings count again.
    auto all = Of(world, alliance).privileges;
    if (!IsLedByPlayer(world, alliance))
        for (auto& [duty, privileges] : all)
            privileges[CallToBattle] = true;
    return all;
}

bool AllianceRecord::May(World& world, int64_t role, Privilege privilege)
{
    const Alliance* own = world.alliances.Of(role);
    // A duty or privilege without an entry comes out as false; [] adds it to the temporary copy
    // only. Without an alliance the answer is false as well.
    return own && PrivilegesIn(world, *own)[own->members.at(role)][privilege];
}

int32_t AllianceRecord::WhyNotTo(World& world, int64_t role, Privilege privilege, int64_t member)
{
    // This check has to come first: it also makes sure that the role has an alliance, which the
    // next line dereferences. Nobody may do anything to a chief, not even the chief himself.
    if (!May(world, role, privilege)) return NotAllowed;
    const auto& members = world.alliances.Of(role)->members;
    const auto subject = members.find(member);
    if (subject == members.end()) return PlayerHasLeft; // the asker's list was older
    return subject->second == GangDuty::Chief ? int32_t{NotAllowed} : 0;
}

bool AllianceRecord::IsLedByPlayer(World& world, const Alliance& alliance)
{
    return std::ranges::any_of(alliance.members, [&world](const std::pair<const int64_t, int32_t>& member) {
        return member.second == GangDuty::Chief && world.Make(member.first).Kept<Presence>().lastPoll > 0;
    });
}

// The first level that takes more points than these.
static int32_t ScoreLevelFor(World& world, int32_t score)
{
    // The table is read on first use and then kept with the world.
    auto& levels = world.Kept<TLobbyGangBattlescoreLevel>();
    if (levels._data.empty())
        levels = world.content.ReadTable<TLobbyGangBattlescoreLevel>("tlobby_gang_battlescore_level");
    // Each row holds the points of its own step, so they are summed up. With steps of 100 and 200,
    // a score of 99 is in the first level and 100 already in the second; whatever exceeds the
    // whole sum stays in the last.
    int32_t taken = 0;
    for (const LobbyGangBattlescoreLevel& each : levels._data)
        if ((taken += each.battlescore) > score) return each.level;
    return levels._data.back().level;
}

GangFlagBean AllianceRecord::FlagOf(World& world, const Alliance& alliance)
{
    return {._gangIcon = alliance.badge,
            .scoreLevel = ScoreLevelFor(world, Of(world, alliance).past.score),
            .flagLevel = 1};
}

std::string AllianceRecord::LeaderOf(World& world, const Alliance& alliance)
{
    for (const auto& [id, duty] : alliance.members)
        if (duty == GangDuty::Chief)
            if (const Role* role = world.Find(id)) return role->name;
    return "";
}

// Whoever has applied to others, too, has found his.
static void Join(World& world, Alliance& alliance, int64_t role)
{
    world.alliances.Join(role, alliance);
    for (auto& [id, record] : world.Kept<AllRecords>().of)
        std::erase(record.applicants, role);
}

Alliance& AllianceRecord::Found(World& world, const Role& chief, const std::string& name, const std::string& badge,
                                int32_t rule, int32_t lowestLevel)
{
    Alliance& alliance = world.alliances.Found(name, badge);
    Join(world, alliance, chief.id);
    Of(world, alliance).Tell(LobbyLog::eGang, "##ALLIANCE_LOG_FOUNDED", chief.name);
    // A new record starts with JoinsAtOnce, so founding with WaitsForApproval counts as a change
    // and can bring the first applicant.
    ChangeRule(world, alliance, rule, lowestLevel);
    return alliance;
}

void AllianceRecord::ChangeRule(World& world, Alliance& alliance, int32_t rule, int32_t lowestLevel)
{
    AllianceRecord& record = Of(world, alliance);
    // True only on the change to WaitsForApproval. Saving the same rule again, perhaps with
    // another level, brings no new applicant.
    const bool asksFromNowOn = std::exchange(record.rule, rule) != rule && rule == WaitsForApproval;
    // WhyNot reads this level from the record, so it is set before the checks below. The loop
    // there walks a copy, because Decide takes names off the list.
    record.lowestLevel = lowestLevel;
    // Nobody waits at an open door.
    if (rule == JoinsAtOnce)
        for (const int64_t waiting : std::vector(record.applicants))
            if (WhyNot(world, alliance, world.Make(waiting)) == 0) Decide(world, alliance, waiting, true);
    if (!asksFromNowOn) return;
    // Whoever is alone here has somebody to decide about, unless he asks for a higher rank.
    const Role& lund = world.MakeAbsent("Private Lund");
    if (!world.alliances.Of(lund.id) && WhyNot(world, alliance, lund) == 0) Apply(world, alliance, lund.id);
}

int32_t AllianceRecord::WhyNot(World& world, const Alliance& alliance, const Role& applicant)
{
    // A rank equal to lowestLevel is enough. Whether the applicant already has an alliance isn't
    // asked here.
    if (IsFull(alliance)) return AllianceIsFull;
    return applicant.rank.level < Of(world, alliance).lowestLevel ? int32_t{RankTooLow} : 0;
}

static void TakeIn(World& world, Alliance& alliance, int64_t role)
{
    Join(world, alliance, role);
    AllianceRecord::Of(world, alliance).Tell(LobbyLog::eGangmMember, "##ALLIANCE_LOG_JOINED", world.Make(role).name);
}

bool AllianceRecord::Apply(World& world, Alliance& alliance, int64_t role)
{
    // Neither room nor rank is checked here, so callers ask WhyNot first, as ChangeRule does.
    AllianceRecord& record = Of(world, alliance);
    if (record.rule == WaitsForApproval) {
        if (!record.Has(role)) record.applicants.push_back(role);
        return false;
    }
    TakeIn(world, alliance, role);
    TellMembership(world, role, false);
    return true;
}

int32_t AllianceRecord::Decide(World& world, Alliance& alliance, int64_t role, bool agrees)
{
    AllianceRecord& record = Of(world, alliance);
    if (agrees && IsFull(alliance)) return AllianceIsFull; // he waits on
    // Taken off the list before the members are told, so that TellOfApplicants removes the news of
    // him from their inboxes.
    const bool hasWaited = std::erase(record.applicants, role) > 0;
    for (const auto& [member, duty] : alliance.members)
        TellOfApplicants(world, world.Make(member));
    // Another one may have taken him in meanwhile.
    if (const Alliance* own = world.alliances.Of(role)) return agrees && own != &alliance ? int32_t{HasAlliance} : 0;
    // A second answer to the same application changes nothing and is no error.
    if (!hasWaited) return 0;
    if (!agrees) {
        world.Make(role).Kept<Inbox>().Put(
            Inbox::Tell(alliance.id, Inbox::ApplicationRefused, TextAbout(alliance.name, "##TOLD_REFUSAL")));
        return 0;
    }
    TakeIn(world, alliance, role);
    TellMembership(world, role);
    return 0;
}

void AllianceRecord::TellOfApplicants(World& world, Role& role)
{
    // Stays empty for a role that may not answer, so the purge below also clears what it was told
    // while it still had that right.
    std::vector<int64_t> waiting;
    if (May(world, role.id, AnswerApplications)) waiting = Of(world, *world.alliances.Of(role.id)).applicants;
    Inbox& inbox = role.Kept<Inbox>();
    for (auto* list : {&inbox.messages, &inbox.news})
        std::erase_if(*list, [&](const auto& each) {
            return each->type == Inbox::Application && std::ranges::count(waiting, each->id) == 0;
        });
    for (const int64_t id : waiting)
        if (std::ranges::none_of(inbox.messages,
                                 [id](const auto& each) { return each->type == Inbox::Application && each->id == id; }))
            inbox.Put(Inbox::Tell(id, Inbox::Application, TextAbout(world.Make(id).name, "##TOLD_APPLICATION")));
}

static void Leave(World& world, int64_t role, const char* how)
{
    // The role must have an alliance. Everything that needs the alliance or its record is done
    // before the role is taken out.
    Alliance& own = *world.alliances.Of(role);
    AllianceRecord& record = AllianceRecord::Of(world, own);
    record.Tell(LobbyLog::eGangmMember, how, world.Make(role).name);
    // With its last member the alliance ends: nobody could answer them any more.
    while (own.members.size() == 1 && !record.applicants.empty())
        AllianceRecord::Decide(world, own, record.applicants.front(), false);
    world.alliances.Leave(role);
    world.Make(role).Kept<Inbox>().ForgetWars();
}

void AllianceRecord::Quit(World& world, int64_t role)
{
    Leave(world, role, "##ALLIANCE_LOG_LEFT");
}

void AllianceRecord::ExpelMember(World& world, int64_t role)
{
    Leave(world, role, "##ALLIANCE_LOG_EXPELLED");
    // Comes after Leave, so that the role is described without its old alliance. Quit sends no
    // such news.
    TellMembership(world, role);
}

void AllianceRecord::TellMembership(World& world, int64_t role, bool byOthers)
{
    Role& told = world.Make(role);
    LobbySynRoleInfoRep::Data news = DescribeRole(world, told);
    news.state = byOthers;
    told.Tell<LobbySynRoleInfoRep>(news);
}

}
