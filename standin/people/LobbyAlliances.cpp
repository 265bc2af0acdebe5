/*
 * Lets roles found, find, join, run and leave alliances through lobby messages, and ranks
 * alliances by points, by cups and by attacks. The Feature at the end first fills the world with
 * three alliances and then registers the handlers, which keep a reference to the world and run
 * when a message or a poll comes. Members, duties, badge and money lie in the Alliance; points,
 * rule, privileges, applicants and logs lie in its AllianceRecord. A handler that changes
 * something checks the role first, since the lines after the check dereference the role's
 * alliance.
 */
#include "client/core/time/UtilityTools.h"
#include "config/tables/season.h"
#include "protocol/messages/common/kinds.h"
#include "protocol/messages/lobby/common.h"
#include "protocol/messages/lobby/gang.h"
#include "protocol/messages/lobby/gang_duty.h"
#include "protocol/messages/lobby/gang_join.h"
#include "protocol/messages/lobby/ranklist.h"
#include "protocol/messages/lobby/tournament.h"
#include "standin/people/AllianceRecords.h"
#include "standin/people/Presence.h"
#include "standin/people/Ranked.h"
#include "standin/text/FindName.h"
#include "standin/world/Deeds.h"
#include "standin/world/Enemies.h"
#include "standin/world/Feature.h"
#include "standin/world/Inbox.h"
#include "standin/world/Looks.h"
#include "standin/world/ReadAnswer.h"
#include "standin/world/Refusals.h"
#include "standin/world/Reminders.h"
#include "standin/world/ScoreLevels.h"

#include <ranges>
#include <tuple>

// Founding, finding and leading alliances in the lobby.

namespace standin {

using namespace qv;
using qvio::Share;
using qvio::Shared;

namespace {

constexpr int32_t Joined = 1, Waits = 2;                // joinResult
constexpr int32_t SpecialBadge = 21, LastingBadge = 22; // of the badges' table
constexpr int64_t YearsAgo = 7 * 365 * Day;

// Those that are there before anybody has founded one.
void Populate(World& world)
{
    struct Known {
        const char *name, *badge;
        int32_t rule;
        // Its chief, as he stands in the ranking of all players.
        int64_t id;
        const char* chief;
        int32_t place, level, experience, score;
    };
    // All three start with the same 1200 points, so their age alone decides their places at first:
    // the order of this table is the order in which the rankings show them.
    for (const Known& each :
         {Known{"Iron Legion", "gang_Badge_1002", AllianceRecord::JoinsAtOnce, 3003, "Dirk", 3, 27, 6930000, 9010900},
          {"The Honourable Company of River Pilots", "gang_Badge_1007", AllianceRecord::WaitsForApproval, 3001,
           "Cornelius Waals", 1, 30, 15120000, 9120000},
          {"Northern Lights", "gang_Badge_1005", AllianceRecord::JoinsAtOnce, 3002, "Eve", 2, 29, 11480000, 9050400}}) {
        Alliance& alliance = world.alliances.Found(each.name, each.badge);
        Role& chief = world.MakeAbsent(each.chief, each.id);
        chief.rank = {each.level, each.experience, each.experience};
        chief.Kept<Deeds>().past.Add(0, DeedKind::BattleScore, 0, each.score);
        CountVictories(chief, each.place);
        world.alliances.Join(chief.id, alliance);
        AllianceRecord& record = AllianceRecord::Of(world, alliance);
        record.rule = each.rule;
        // Moves the founding back by 7 * 365 = 2555 days. RankAll leaves out alliances founded
        // after the time it is asked for, so without this the three would be missing from the
        // rankings of seasons that are over.
        record.founded -= YearsAgo;
        record.past = {.level = 2,
                       .experience = 340,
                       .score = 1200,
                       .battles = 7,
                       .firstPlaces = 1,
                       .thirdPlaces = 2,
                       .cities = 9};
    }
}

// By their points, the oldest first among equals.
int32_t PlaceOf(World& world, const Alliance& alliance)
{
    // The negated points give the alliance with the most points the smallest key, and the id
    // settles ties. With 1200 points for ids 5 and 6 and 900 points for id 7, the keys are (-1200,
    // 5), (-1200, 6) and (-900, 7).
    const auto order = [&world](const Alliance& each) {
        return std::pair(-AllianceRecord::Of(world, each).past.score, each.id);
    };
    // Counts the keys that are strictly smaller, so an alliance doesn't count itself: of the keys
    // above, id 6 has one before it and gets place 2. An alliance that isn't in the list, such as
    // one from Enemies, gets the place it would take there. Each call goes through the whole list,
    // and Describe makes one call for each entry of a page.
    return 1 + static_cast<int32_t>(std::ranges::count_if(
                   world.alliances.All(), [&](const auto& each) { return order(each.second) < order(alliance); }));
}

// One entry of the search result. Only applyState depends on the asker: it tells whether the
// record holds an application of his.
Shared<LobbyGangRank> Describe(World& world, const Alliance& alliance, int64_t asker)
{
    const AllianceRecord& record = AllianceRecord::Of(world, alliance);
    return Share(LobbyGangRank{.gangId = alliance.id,
                               .rankId = PlaceOf(world, alliance),
                               ._gangName = alliance.name,
                               ._leaderName = AllianceRecord::LeaderOf(world, alliance),
                               .gangersNum = static_cast<int32_t>(alliance.members.size()),
                               .gangersMax = AllianceRecord::MostMembers,
                               .applyState = record.Has(asker),
                               .applyStrategy = record.rule,
                               .applyLimitLevel = record.lowestLevel,
                               .gangLevel = record.past.level,
                               .gangFlagBean = AllianceRecord::FlagOf(world, alliance),
                               .score = record.past.score});
}

// Also used for alliances that only Enemies knows. The member limit is MostMembers here in both
// cases; the handler of LobbySelfGangInfoReq lowers it afterwards for those.
LobbySelfGangInfoRep::Data DescribeAll(World& world, const Alliance& alliance)
{
    const AllianceRecord& record = AllianceRecord::Of(world, alliance);
    LobbySelfGangInfoRep::Data reply{.id = alliance.id,
                                     .seqId = alliance.id - Alliances::First,
                                     ._name = alliance.name,
                                     .ranking = PlaceOf(world, alliance),
                                     .level = record.past.level,
                                     .gangLevelCurExp = record.past.experience,
                                     .gangLevelMaxExp = AllianceRecord::ExperiencePerLevel,
                                     ._leaderName = AllianceRecord::LeaderOf(world, alliance),
                                     .memberCnt = static_cast<int32_t>(alliance.members.size()),
                                     .memberLimit = AllianceRecord::MostMembers,
                                     ._notice = record.notice,
                                     .money = static_cast<float>(alliance.money),
                                     .buildTime = record.founded,
                                     .accountGangScore = record.past.score,
                                     .championNum = record.past.firstPlaces,
                                     .senondPlaceNum = record.past.secondPlaces,
                                     .thirdPlaceNum = record.past.thirdPlaces,
                                     .enterBattleCount = record.past.battles,
                                     .disbandCountDown = -1,
                                     .applyStrategy = record.rule,
                                     .applyStrategyLevel = record.lowestLevel,
                                     .gangFlagBean = AllianceRecord::FlagOf(world, alliance)};
    // The duty stands first in the pair, so that plain sorting orders the members by the number of
    // their duty and then by id: (1, 3003) comes before (2, 3001).
    std::vector<std::pair<int32_t, int64_t>> byDuty;
    for (const auto& [id, duty] : alliance.members)
        byDuty.emplace_back(duty, id);
    std::ranges::sort(byDuty);
    for (const auto& [duty, id] : byDuty) {
        Role& member = world.Make(id);
        const Looks& looks = Looks::Of(member);
        reply.memberList.push_back(Share(LobbyGangMember{.id = id,
                                                         ._name = member.name,
                                                         ._head = looks.head,
                                                         .headFrame = looks.frame,
                                                         .duty = {static_cast<uint8_t>(duty)},
                                                         .level = member.rank.level,
                                                         .state = member.BattleType(),
                                                         .isOnline = member.Kept<Presence>().IsThere(),
                                                         .battleScorelevel = ScoreLevelOf(world, member).level}));
    }
    return reply;
}

// Keeps the order in which the record holds the applicants. Without any, the reply has the
// alliance's id and an empty list. The ids listed here are what LobbyGangApplyHandleReq takes as
// targetId.
LobbyGangApprovalInfoRep::Data DescribeApplicants(World& world, const Alliance& alliance)
{
    LobbyGangApprovalInfoRep::Data reply{.id = alliance.id};
    for (const int64_t id : AllianceRecord::Of(world, alliance).applicants) {
        Role& role = world.Make(id);
        reply.memberApplys.push_back(Share(LobbyMemberApply{.id = id,
                                                            ._name = role.name,
                                                            .battleScoreLevel = ScoreLevelOf(world, role).level,
                                                            .level = role.rank.level,
                                                            ._roleIcon = Looks::Of(role).head,
                                                            .headFrame = Looks::Of(role).frame}));
    }
    return reply;
}

// By their points, the oldest first among equals: those that were there at that time.
LobbyGangRanklistRep::Data RankAll(World& world, int64_t asker, int64_t time)
{
    std::vector<GangRankListBean> all;
    for (const auto& [id, alliance] : world.alliances.All()) {
        const AllianceRecord& record = AllianceRecord::Of(world, alliance);
        // The time only decides who takes part, and an alliance founded at that very moment does.
        // Points, level and members are the present ones, also for a season that is over.
        if (record.founded > time) continue;
        all.push_back({.gangId = id,
                       ._gangName = alliance.name,
                       ._leaderName = AllianceRecord::LeaderOf(world, alliance),
                       .curMemberCnt = static_cast<int32_t>(alliance.members.size()),
                       .maxMemberCnt = AllianceRecord::MostMembers,
                       .gangLevel = record.past.level,
                       .battlescore = record.past.score,
                       .gangFlagBean = AllianceRecord::FlagOf(world, alliance)});
    }
    // The sort has to be stable: equals keep the order in which the world lists them, while
    // PlaceOf compares their ids. The two must agree, or an alliance would show one place here and
    // another in its own description.
    std::ranges::stable_sort(all, std::greater(), &GangRankListBean::battlescore);
    LobbyGangRanklistRep::Data reply;
    const Alliance* own = world.alliances.Of(asker);
    // Places count from 1. The fields on the asker's own alliance keep their defaults when he has
    // none or when it was founded after the given time.
    for (int32_t place = 0; const GangRankListBean& each : all) {
        reply.gangRankListMap[++place] = Share(each);
        if (own && own->id == each.gangId) reply.selfGangRankPosition = place, reply.selfGangRankInfo = each;
    }
    return reply;
}

// Who has attacked the alliance most often comes first.
LobbyEnemyRanklistRep::Data RankEnemies(World& world, const Alliance* attacked)
{
    std::vector<EnemyRankListBean> all;
    // A role without an alliance gets an empty list.
    if (attacked)
        for (const auto& [id, attacks] : world.Kept<Enemies>().Of(attacked->id)) {
            const Alliance* known = world.alliances.Find(id);
            // An attacker is either an alliance of this world or one that Enemies keeps itself.
            // The second lookup is dereferenced unchecked, so Enemies must be able to find each id
            // it has counted attacks for, unless the world still has that alliance.
            const Alliance& alliance = known ? *known : *world.Kept<Enemies>().Find(id);
            const auto members = static_cast<int32_t>(alliance.members.size());
            // An alliance from Enemies takes no members, so its limit is set to its present
            // number: one with 12 members shows 12 of 12.
            all.push_back({.gangId = id,
                           ._gangName = alliance.name,
                           ._leaderName = AllianceRecord::LeaderOf(world, alliance),
                           .gangFlagBean = AllianceRecord::FlagOf(world, alliance),
                           .curMemberCnt = members,
                           .maxMemberCnt = known ? AllianceRecord::MostMembers : members,
                           .count = attacks});
        }
    std::ranges::stable_sort(all, std::greater(), &EnemyRankListBean::count);
    LobbyEnemyRanklistRep::Data reply;
    for (int32_t place = 0; const EnemyRankListBean& each : all)
        reply.gangRankListMap[++place] = Share(each);
    return reply;
}

// A refusal leaves its handler through "return client.Send", so that the client gets one answer
// and the steps below don't run.
void AnswerJoining(World& world)
{
    world.On<LobbyGangRankReq>([&world](const auto& request, Role& role, Peer& client) {
        constexpr int32_t PageSize = 30;
        // Pointers into the world's list, good only while this handler runs and founds or removes
        // no alliance.
        std::vector<const Alliance*> found;
        for (const auto& [id, alliance] : world.alliances.All())
            if (FindName(alliance.name, request._name) != std::string::npos) found.push_back(&alliance);
        // After the last page the first one comes again.
        const int32_t page = int64_t{request.pageNum} * PageSize < std::ssize(found) ? request.pageNum : 0;
        // Pages count from 0, and the reply names the page that is really sent. With 65 alliances
        // found, page 2 begins at 60 and is sent with its 5 entries; page 3 would begin at 90, so
        // page 0 is sent instead. The product is taken in 64 bits because a large page number
        // would overflow 32.
        LobbyGangRankRep::Data reply{.createNeedMoney = AllianceRecord::Price, .createNeedLevel = 1, .pageNum = page};
        for (const Alliance* each : found | std::views::drop(page * PageSize) | std::views::take(PageSize))
            reply.gangRanks.push_back(Describe(world, *each, role.id));
        client.Send<LobbyGangRankRep>(reply);
    });
    world.On<LobbyGangRanklistReq>([&world](const auto&, Role& role, Peer& client) {
        client.Send<LobbyGangRanklistRep>(RankAll(world, role.id, Now()));
    });
    // The table is read once, when the handlers are registered. The handler shares ownership of
    // it, since it runs long after this method has returned.
    const auto seasons =
        std::make_shared<const TCompetitionSeason>(world.content.ReadTable<TCompetitionSeason>("tcompetition_season"));
    world.On<LobbyCompetitionGangRanklistReq>([&world, seasons](const auto& request, Role& role, Peer& client) {
        const CompetitionSeason* season = seasons->Get(request.seasonNum);
        // An unknown season or a date that can't be read gives 0, and then no alliance founded
        // after time 0 is listed. For a season that is still running the end lies ahead, so the
        // smaller value below, the present, is used.
        const int64_t end = season ? UtilityTools::ReadDate(season->endTime()).value_or(0) : 0;
        client.Send<LobbyGangRanklistRep>(RankAll(world, role.id, std::min(end, Now())));
    });
    world.On<LobbyCreateGangReq>([&world](const auto& request, Role& role, Peer& client) {
        if (world.alliances.Of(role.id)) return client.Send<LobbyCreateGangRep>({.retCode = LeaveAllianceFirst});
        if (world.alliances.IsTaken(request._name)) return client.Send<LobbyCreateGangRep>({.retCode = NameIsTaken});
        // Paying is the last check, so that a role which already has an alliance or asks for a
        // taken name is refused without losing gold. Nothing after it can refuse.
        if (const int32_t refusal = Pay(role, {{GT_GOLD, AllianceRecord::Price}}))
            return client.Send<LobbyCreateGangRep>({.retCode = refusal});
        const Alliance& alliance = AllianceRecord::Found(world, role, request._name, request._badgeId, request.strategy,
                                                         request.strategyLevel);
        client.Send<LobbyCreateGangRep>({.gangId = alliance.id, ._gangName = alliance.name});
    });
    world.On<LobbyApplyJoinGangReq>([&world](const auto& request, Role& role, Peer& client) {
        Alliance* alliance = world.alliances.Find(request.gangId);
        if (!alliance) return client.Send<LobbyApplyJoinGangRep>({.retCode = NoSuchAlliance});
        if (world.alliances.Of(role.id)) return client.Send<LobbyApplyJoinGangRep>({.retCode = LeaveAllianceFirst});
        // Asked before Apply, so that a role which doesn't meet the alliance's conditions is
        // neither taken in nor put among the applicants.
        if (const int32_t refusal = AllianceRecord::WhyNot(world, *alliance, role))
            return client.Send<LobbyApplyJoinGangRep>({.retCode = refusal});
        // Apply tells whether the role has become a member at once. If it hasn't, the answer
        // carries -1 in place of the alliance's id, along with Waits, so that the client doesn't
        // take the role for a member.
        const bool waits = !AllianceRecord::Apply(world, *alliance, role.id);
        client.Send<LobbyApplyJoinGangRep>({.gangId = waits ? -1 : alliance->id, .joinResult = waits ? Waits : Joined});
    });
    world.On<LobbyQuitGangReq>([&world](const auto&, Role& role, Peer& client) {
        Alliance* own = world.alliances.Of(role.id);
        if (!own) return client.Send<LobbyQuitGangRep>({.retCode = NoAlliance});
        // A chief can't leave others behind without one: he has to hand over his duty first, which
        // LobbyChangeMemberDutyReq does. When he is the last member, he may go.
        if (own->members.size() > 1 && own->members.at(role.id) == GangDuty::Chief)
            return client.Send<LobbyQuitGangRep>({.retCode = ChiefMustStay});
        AllianceRecord::Quit(world, role.id);
        client.Send<LobbyQuitGangRep>({});
    });
    // A chief whom nobody plays takes in whoever has applied.
    world.OnPoll([&world](Role& role, LobbySynPoolRep::Data&) {
        // Runs at the poll of the applicant, not of the chief: someone who applied to an alliance
        // that waits for approval becomes a member at his own next poll. The result of Decide is
        // dropped, as a poll has no code to carry it.
        for (auto& [id, alliance] : world.alliances.All())
            if (AllianceRecord::Of(world, alliance).Has(role.id) && !AllianceRecord::IsLedByPlayer(world, alliance))
                AllianceRecord::Decide(world, alliance, role.id, true);
    });
    world.OnPoll([&world](Role& role, LobbySynPoolRep::Data& reply) {
        // The order of the two conditions matters: May has to be false for a role without an
        // alliance, because the second one dereferences it.
        Remind(reply, Reminder::NewMember,
               AllianceRecord::May(world, role.id, AllianceRecord::AnswerApplications) &&
                   !AllianceRecord::Of(world, *world.alliances.Of(role.id)).applicants.empty());
    });
    world.On<LobbyEnemyRanklistReq>([&world](const auto&, Role& role, Peer& client) {
        role.Kept<Inbox>().isForEnemies = true;
        // RankEnemies accepts null, so a role without an alliance needs no refusal here.
        client.Send<LobbyEnemyRanklistRep>(RankEnemies(world, world.alliances.Of(role.id)));
    });
    world.On<LobbyGangApprovalInfoReq>([&world](const auto&, Role& role, Peer& client) {
        const Alliance* own = world.alliances.Of(role.id);
        if (!own) return client.Send<LobbyGangApprovalInfoRep>({.retCode = NoAlliance});
        client.Send<LobbyGangApprovalInfoRep>(DescribeApplicants(world, *own));
    });
    world.On<LobbyGangApplyHandleReq>([&world](const auto& request, Role& role, Peer& client) {
        // This check also covers roles without an alliance: May must be false for them, as the
        // alliance is dereferenced below. The other handlers that ask May rely on the same.
        if (!AllianceRecord::May(world, role.id, AllianceRecord::AnswerApplications))
            return client.Send<LobbyGangApplyHandleRep>({.retCode = NotAllowed});
        // Decide runs while the answer is put together, and its result becomes the code that the
        // client sees.
        client.Send<LobbyGangApplyHandleRep>(
            {.retCode = AllianceRecord::Decide(world, *world.alliances.Of(role.id), request.targetId, request.isAccept),
             .roleId = request.targetId});
    });
}

// Those that have fought, by their victories, their cups and their cities; the oldest first among equals.
std::vector<TournamentGangScoreRankInfo> RankTournament(World& world)
{
    std::vector<TournamentGangScoreRankInfo> all;
    for (const auto& [id, alliance] : world.alliances.All()) {
        const AllianceRecord::Past& past = AllianceRecord::Of(world, alliance).past;
        // An alliance without battles is left out entirely and so has no rank, even if it has
        // cities.
        if (past.battles > 0)
            all.push_back({.gangId = id,
                           .gangFlagBean = AllianceRecord::FlagOf(world, alliance),
                           ._name = alliance.name,
                           ._leader = AllianceRecord::LeaderOf(world, alliance),
                           .championCount = past.firstPlaces,
                           .cupNum = past.firstPlaces + past.secondPlaces + past.thirdPlaces,
                           .totalCityCnt = past.cities});
    }
    // Tuples compare from left to right: one first place outranks any number of lower cups, and
    // the cities count only when victories and cups are equal. Full ties keep the order of the
    // world's list, which needs a stable sort.
    std::ranges::stable_sort(all, std::greater(), [](const TournamentGangScoreRankInfo& each) {
        return std::tuple(each.championCount, each.cupNum, each.totalCityCnt);
    });
    // Numbered only after sorting. The ranks run from 1 without gaps, also among equals, and the
    // paging in AnswerTournament is computed from them.
    for (int32_t place = 0; TournamentGangScoreRankInfo & each : all)
        each.rank = ++place;
    return all;
}

void AnswerTournament(World& world)
{
    world.On<TournamentGangScoreRankInfoReq>([&world](const auto& request, Role& role, Peer& client) {
        // What isn't set below stays as ReadAnswer gives it. That includes totalPage when nobody
        // has fought yet, and myRank when the role's alliance isn't ranked.
        auto reply = ReadAnswer<TournamentGangScoreRankInfoRep, TournamentGangScoreRankInfoReq>(world, role, request);
        const Alliance* own = world.alliances.Of(role.id);
        // At least 1, because the page is found by dividing by it.
        const int32_t count = std::max(request.count, 1);
        for (const TournamentGangScoreRankInfo& each : RankTournament(world)) {
            // Pages count from 1 here. With 3 to a page, rank 3 gives 2 / 3 + 1 = 1 and rank 4
            // gives 3 / 3 + 1 = 2. Each round overwrites the value, so after the last of 7
            // alliances it is 6 / 3 + 1 = 3, the number of pages.
            reply.totalPage = (each.rank - 1) / count + 1;
            if (reply.totalPage == request.page) reply.tournamentGangScoreRankInfoList.push_back(Share(each));
            // Set whichever page is asked for, so the role sees its own alliance's rank on all of
            // them.
            if (own && own->id == each.gangId) reply.myRank = each;
        }
        client.Send<TournamentGangScoreRankInfoRep>(reply);
    });
}

// What its chief has changed, or whoever else may.
void LogChange(World& world, const Role& role, const char* what)
{
    // Dereferences the role's alliance, so callers first make sure through May or leads that there
    // is one. What has changed is passed as the key of a text, like the message itself.
    AllianceRecord::Of(world, *world.alliances.Of(role.id))
        .Tell(LobbyLog::eGang, "##ALLIANCE_LOG_CHANGED", role.name, what);
}

void AnswerRecord(World& world)
{
    world.On<LobbySelfGangInfoReq>([&world](const auto& request, Role& role, Peer& client) {
        // An id of 0 asks for the role's own alliance.
        const Alliance* alliance =
            request.gangId == 0 ? world.alliances.Of(role.id) : world.alliances.Find(request.gangId);
        // The world's alliances come first; Enemies is asked only for ids that they don't have.
        // "alliance" stays null in that case, which is how the lines below tell the two kinds
        // apart.
        const Alliance* shown = alliance ? alliance : world.Kept<Enemies>().Find(request.gangId);
        if (!shown)
            return client.Send<LobbySelfGangInfoRep>({.retCode = request.gangId == 0 ? NoAlliance : NoSuchAlliance});
        LobbySelfGangInfoRep::Data reply = DescribeAll(world, *shown);
        if (!alliance) reply.memberLimit = reply.memberCnt; // the computer's takes nobody
        client.Send<LobbySelfGangInfoRep>(reply);
    });
    world.On<LobbyChangeAnnouncementReq>([&world](const auto& request, Role& role, Peer& client) {
        if (!AllianceRecord::May(world, role.id, AllianceRecord::WriteNotice))
            return client.Send<LobbyChangeAnnouncementRep>({.retCode = NotAllowed});
        AllianceRecord::Of(world, *world.alliances.Of(role.id)).notice = request._announcement;
        LogChange(world, role, "##PRIVILEGE_NOTICE");
        client.Send<LobbyChangeAnnouncementRep>({});
    });
    world.On<LobbyChangeBadgeReq>([&world](const auto& request, Role& role, Peer& client) {
        if (!AllianceRecord::May(world, role.id, AllianceRecord::ChangeBadge))
            return client.Send<LobbyChangeBadgeRep>({.retCode = NotAllowed});
        // The badge lies in the Alliance itself and not in its record, unlike the notice above.
        world.alliances.Of(role.id)->badge = request._badge;
        LogChange(world, role, "##PRIVILEGE_BADGE");
        client.Send<LobbyChangeBadgeRep>({});
    });
    // Those that it has won.
    world.On<LobbyBadgeListReq>([&world](const auto&, Role& role, Peer& client) {
        const Alliance* own = world.alliances.Of(role.id);
        LobbyBadgeListRep::Data reply;
        // One first place is enough for both badges, and more bring nothing further. Without one
        // the map stays empty. The -1 stands where the other badge has its three days.
        if (own && AllianceRecord::Of(world, *own).past.firstPlaces > 0)
            reply.specialBadgeMap = {{SpecialBadge, 3 * Day}, {LastingBadge, -1}};
        client.Send<LobbyBadgeListRep>(reply);
    });
    world.On<LobbyGangSetApplyStrategy>([&world](const auto& request, Role& role, Peer& client) {
        // Kept in a variable because this message has a single answer for both outcomes, sent at
        // the end with 0 or the refusal.
        const bool may = AllianceRecord::May(world, role.id, AllianceRecord::SetRule);
        if (may) {
            AllianceRecord::ChangeRule(world, *world.alliances.Of(role.id), request.strategy, request.strategyLevel);
            LogChange(world, role, "##PRIVILEGE_RULE");
        }
        Answer<LobbyGangSetApplyStrategy>(client, may ? 0 : int32_t{NotAllowed});
    });
    world.On<LobbyGangLogListReq>([&world](const auto& request, Role& role, Peer& client) {
        // The answer repeats the id and type that were asked for, but the entries come from the
        // role's own alliance, whichever id was sent. Without an alliance the list is empty.
        LobbyGangLogListRep::Data reply{.gangId = request.gangId, .type = request.type};
        if (const Alliance* own = world.alliances.Of(role.id))
            reply.logs = AllianceRecord::Of(world, *own).log[request.type];
        client.Send<LobbyGangLogListRep>(reply);
    });
    world.On<LobbyGangDelLogReq>([&world](const auto& request, Role& role, Peer& client) {
        // The request names no type, so the ids are looked for in the logs of all types. The
        // answer repeats the ids as they came, also those that no entry had.
        if (const Alliance* own = world.alliances.Of(role.id))
            for (auto& [type, entries] : AllianceRecord::Of(world, *own).log)
                std::erase_if(entries, [&](const auto& entry) {
                    return std::ranges::find(request.ids, entry->id) != request.ids.end();
                });
        client.Send<LobbyGangDelLogRep>({.ids = request.ids});
    });
}

// --- Duties

struct PrivilegeText {
    // The group counts from 1 and picks its name from Groups; the id is the key under which a
    // record stores whether a duty has the privilege.
    int32_t group, id;
    const char *name, *description; // keys of texts
};
constexpr const char* Groups[] = {"##PRIVILEGES_1", "##PRIVILEGES_2", "##PRIVILEGES_3"};
// A new entry needs a group from 1 to 3 or a further name in Groups. Its id must also be in the
// privileges of every duty that PrivilegesIn returns, because the answer below reads them with
// at(), which throws for a missing one.
constexpr PrivilegeText Privileges[] = {
    {1, AllianceRecord::AnswerApplications, "##PRIVILEGE_APPLICATIONS", "##PRIVILEGE_APPLICATIONS_TEXT"},
    {1, AllianceRecord::GiveDuties, "##PRIVILEGE_DUTIES", "##PRIVILEGE_DUTIES_TEXT"},
    {1, AllianceRecord::Expel, "##PRIVILEGE_EXPEL", "##PRIVILEGE_EXPEL_TEXT"},
    {2, AllianceRecord::WriteNotice, "##PRIVILEGE_NOTICE", "##PRIVILEGE_NOTICE_TEXT"},
    {2, AllianceRecord::ChangeBadge, "##PRIVILEGE_BADGE", "##PRIVILEGE_BADGE_TEXT"},
    {2, AllianceRecord::SetRule, "##PRIVILEGE_RULE", "##PRIVILEGE_RULE_TEXT"},
    {3, AllianceRecord::Negotiate, "##PRIVILEGE_RELATIONS", "##PRIVILEGE_RELATIONS_TEXT"},
    {3, AllianceRecord::CallToBattle, "##PRIVILEGE_CALL", "##PRIVILEGE_CALL_TEXT"}};

void AnswerDuties(World& world)
{
    world.On<LobbyGangPrivilegeReq>([&world](const auto&, Role& role, Peer& client) {
        const Alliance* own = world.alliances.Of(role.id);
        if (!own) return client.Send<LobbyGangPrivilegeRep>({.retCode = NoAlliance});
        LobbyGangPrivilegeRep::Data reply;
        for (const auto& [duty, privileges] : AllianceRecord::PrivilegesIn(world, *own)) {
            JobPrivilegeBean job;
            for (const PrivilegeText& each : Privileges) {
                // Groups are made when their first privilege comes up: the first entry of the
                // table creates group 1, and the next two find it there.
                if (!job.groupPrivilege.Get(each.group))
                    job.groupPrivilege[each.group] = Share(GroupPrivilegeBean{._groupName = Groups[each.group - 1]});
                job.groupPrivilege[each.group]->usablePrivilege[each.id] =
                    Share(SinglePrivilegeBean{.isOpen = privileges.at(each.id),
                                              .isconfigurable = duty != GangDuty::Chief,
                                              ._privilegeDescribe = each.description,
                                              ._privilegeName = each.name});
            }
            reply.jobPrivilege[duty] = Share(job);
        }
        client.Send<LobbyGangPrivilegeRep>(reply);
    });
    // The handlers below take a copy of this, since they run when this method's locals are gone.
    // It is stricter than May: only the chief passes, whatever privileges the other duties have.
    const auto leads = [&world](const Role& role) {
        const Alliance* own = world.alliances.Of(role.id);
        return own && own->members.at(role.id) == GangDuty::Chief;
    };
    world.On<LobbyChangeDutyPrivilegeReq>([&world, leads](const auto& request, Role& role, Peer& client) {
        if (!leads(role)) return client.Send<LobbyChangeDutyPrivilegeRep>({.retCode = NotAllowed});
        // A reference into the record, so the loop changes what is stored. Only the privileges
        // named in the request change; the others of that duty stay as they were.
        auto& privileges = AllianceRecord::Of(world, *world.alliances.Of(role.id)).privileges[request.targetDuty];
        for (const auto& [id, isOpen] : request.targetPrivilege)
            privileges[id] = isOpen;
        LogChange(world, role, "##GANG_TAB_DUTIES");
        client.Send<LobbyChangeDutyPrivilegeRep>({});
    });
    world.On<LobbyDefaultDutyPrivilegeReq>([&world, leads](const auto& request, Role& role, Peer& client) {
        if (!leads(role)) return client.Send<LobbyDefaultDutyPrivilegeRep>({.retCode = NotAllowed});
        // Replaces the duty's whole set, so that every earlier change to it is lost at once.
        AllianceRecord::Of(world, *world.alliances.Of(role.id)).privileges[request.targetDuty] =
            AllianceRecord::Defaults()[request.targetDuty];
        LogChange(world, role, "##GANG_TAB_DUTIES");
        client.Send<LobbyDefaultDutyPrivilegeRep>({});
    });
    world.On<LobbyChangeMemberDutyReq>([&world, leads](const auto& request, Role& role, Peer& client) {
        const bool handsOver = request.duty.value == GangDuty::Chief;
        // Naming a new chief takes the chief himself. For other duties the privilege GiveDuties is
        // enough, which is checked next together with the target.
        if (handsOver && !leads(role)) return client.Send<LobbyChangeMemberDutyRep>({.retCode = NotAllowed});
        if (const int32_t refusal =
                AllianceRecord::WhyNotTo(world, role.id, AllianceRecord::GiveDuties, request.targetId))
            return client.Send<LobbyChangeMemberDutyRep>({.retCode = refusal});
        // Assigning through the brackets would add an id that isn't a member yet, so this relies
        // on WhyNotTo having refused targets outside the alliance.
        auto& members = world.alliances.Of(role.id)->members;
        members[request.targetId] = request.duty.value;
        // Keeps the alliance at one chief: when chief A names B, B becomes chief and A a plain
        // member in the same request.
        if (handsOver) members[role.id] = GangDuty::Member;
        client.Send<LobbyChangeMemberDutyRep>({});
    });
    world.On<LobbyKickGangMemberReq>([&world](const auto& request, Role& role, Peer& client) {
        if (const int32_t refusal = AllianceRecord::WhyNotTo(world, role.id, AllianceRecord::Expel, request.targetId))
            return client.Send<LobbyKickGangMemberRep>({.retCode = refusal});
        AllianceRecord::ExpelMember(world, request.targetId);
        client.Send<LobbyKickGangMemberRep>({.roleId = request.targetId});
    });
}

// Populate runs before any handler is registered, so the first request already finds the three
// alliances.
const Feature alliances([](World& world) {
    Populate(world);
    AnswerJoining(world);
    AnswerRecord(world);
    AnswerTournament(world);
    AnswerDuties(world);
});

}

}
