/*
 * Runs the vote by which the leading alliance can end a battle early, and closes battles for
 * whatever cause. The state of a vote is kept with the battle: WatchVote opens the possibility,
 * DeclareWinReq starts the vote, and CountVotes weighs the choices by land after every voice and
 * at intervals, until it closes the battle or calls the vote off. Close is the common end for
 * votes, goals and time. It works out each player's result with OutcomeOf, records it for roles
 * and alliances, and removes the battle a little later.
 */
#include "protocol/messages/lobby/common.h"
#include "protocol/messages/ls/battlearrange.h"
#include "protocol/messages/ls/battlefield.h"
#include "protocol/messages/ls/battlefield_vote.h"
#include "standin/battle/BattleServer.h"
#include "standin/battle/Reports.h"
#include "standin/people/AllianceRecords.h"
#include "standin/world/FirstWin.h"
#include "standin/world/Inbox.h"
#include "standin/world/Refusals.h"
#include "standin/world/RoleBattles.h"

#include <algorithm>

// The leading alliance declares victory, and everybody votes on it with his territories.

namespace standin {

using namespace qv;
using qvio::Share;

// Serves as the pause between counts and is also sent to clients as their time of refreshing.
constexpr int64_t CountedEvery = 5'000; // milliseconds
constexpr double ClosesAfter = 5;       // seconds: until nobody asks any more

// Clients see these numbers in selfVoteState, where 0 stands for not having voted.
enum Choice : int32_t { Yes = 1, No = 2 };

namespace {

// Goes from nothing to canBeDeclared, then to isOn. A failed vote falls back to canBeDeclared,
// never to the beginning.
struct Vote {
    bool canBeDeclared = false, isOn = false;
    int64_t by = 0;                       // the alliance that has declared victory
    std::map<int64_t, int32_t> choices{}; // of the sides
    int64_t nextCount = 0;                // land changes hands meanwhile, and voters go
};

// Votes weigh as much as the land behind them. Land of nobody and of raiders is left out, so it
// doesn't count in the total either.
std::map<int64_t, int32_t> CountLand(const Battlefield& field)
{
    std::map<int64_t, int32_t> land;
    for (const auto& [territory, owner] : field.land.Holders())
        if (owner != 0 && !MapObjId::isNpc(owner)) land[owner]++;
    return land;
}

// Without any alliance the result is an empty entry, not an error.
LogicGangRankInfo FindLeader(const Battle& battle)
{
    const auto all = RankAlliances(battle);
    return all.empty() ? LogicGangRankInfo{} : *all.front();
}

// Whoever is in no alliance leads as the first of all players, with more than any alliance has.
bool Leads(const Player& player)
{
    const LogicGangRankInfo leader = FindLeader(player.battle);
    if (player.side.alliance > 0) return player.side.alliance == leader.gangId;
    const LogicMemnberRankInfo own = RankOf(player);
    // A tie is not enough: with 900 points against an alliance's 900, the lone player doesn't
    // lead.
    return own.rank == 1 && own.totalScore > leader.resultScore;
}

}

// All cities that players have belong to one of them, or to one alliance. Nobody plays the opponent, who has lost his.
static bool HasNoRivals(const Battle& battle)
{
    std::set<int64_t> rivals;
    for (const Unit& unit : battle.field.Units()) {
        const int64_t owner = unit.state.id.owner;
        // Raiders, destroyed cities and units other than cities make nobody a rival.
        if (MapObjId::isNpc(owner) || !IsCity(unit.state) || Has(unit.state, MapObjState::DEAD)) continue;
        if (owner == Forces::Enemy) return false;
        const int64_t alliance = battle.field.Sides().at(owner).alliance;
        // Two players of alliance 7 leave one entry, and a third without an alliance adds his own
        // id. That makes two, so there are rivals.
        rivals.insert(alliance > 0 ? alliance : owner);
    }
    // Without any such city the set is empty, which doesn't count as being without rivals.
    return rivals.size() == 1;
}

// Nobody waits for those who have no land any more.
static int64_t TimeUntilVote(Battle& battle)
{
    // Once the vote can be declared, this stays 0, even if rivals should appear again.
    if (battle.Kept<Vote>().canBeDeclared || HasNoRivals(battle)) return 0;
    return std::max<int64_t>(0, battle.start + battle.row.canVoteTime * Minute - Now());
}

// In percent. Some battles name no share of their own: there more than half decides, too.
static int32_t ShareNeeded(const Battle& battle)
{
    return battle.row.voteNeedPercent > 0 ? battle.row.voteNeedPercent : 51;
}

// Also decides who may declare: DeclareWinReq accepts only the state that is given here to members
// of the leading alliance. A player without an alliance doesn't get it, even where Leads is true
// for him.
static int32_t VoteBoxOf(const Player& player)
{
    const Vote& vote = player.battle.Kept<Vote>();
    if (vote.isOn)
        return vote.choices.contains(player.roleId) ? CheckMyVoteBoxStateRep::VOTEBOX_STATE_BOX_HAS_VOTED
                                                    : CheckMyVoteBoxStateRep::VOTEBOX_STATE_BOX;
    const bool leads = player.side.alliance > 0 && FindLeader(player.battle).gangId == player.side.alliance;
    return vote.canBeDeclared && leads ? CheckMyVoteBoxStateRep::VOTEBOX_STATE_HUANGGUAN
                                       : CheckMyVoteBoxStateRep::VOTEBOX_STATE_NOT_START;
}

namespace {

// Starts with the state in which nothing is going on, so the first message comes with the first
// change.
struct VoteBox {
    int32_t told = CheckMyVoteBoxStateRep::VOTEBOX_STATE_NOT_START;
};

}

// Who leads changes, and so does who belongs to an alliance.
static void TellVoteBox(Player& player)
{
    const int32_t now = VoteBoxOf(player);
    // Stores the new state and compares the old one in a single step, so a change is told once.
    if (std::exchange(player.Kept<VoteBox>().told, now) != now)
        player.Tell<CheckMyVoteBoxStateRep>({.myVoteBoxState = now});
}

// Tells once that the time has come.
static void WatchVote(Battle& battle)
{
    Vote& vote = battle.Kept<Vote>();
    if (vote.canBeDeclared || TimeUntilVote(battle) > 0) return;
    // Set before the messages, and the reason why later calls return at once.
    vote.canBeDeclared = true;
    const int64_t leader = FindLeader(battle).gangId;
    for (auto& [id, player] : battle.players)
        player.Tell<NotifyCanDeclareWin>({.notifyType = player.side.alliance == leader
                                                            ? NotifyCanDeclareWin::NOTIFY_FIRSTGANG
                                                            : NotifyCanDeclareWin::NOTIFY_OTHERS,
                                          .gangId = leader});
}

// How the vote stands, as the player's open window shows it.
static DeclareWinInfoRep::Data DescribeVote(const Player& player)
{
    const Vote& vote = player.battle.Kept<Vote>();
    LogicGangRankInfo leader = FindLeader(player.battle);
    // While no vote is on, a lone player who leads sees no alliance named as the first.
    if (!vote.isOn && player.side.alliance <= 0 && Leads(player)) leader = {};
    const auto own = vote.choices.find(player.roleId);
    DeclareWinInfoRep::Data reply{
        .firstGangId = leader.gangId,
        ._firstGangName = leader._name,
        .firstGangFlag = {._gangIcon = leader.gangFlagBean._gangIcon, .scoreLevel = 1, .flagLevel = 1},
        .canDeclareTimeRemain = TimeUntilVote(player.battle),
        .voteState = vote.isOn,
        .selfVoteState = own == vote.choices.end() ? 0 : own->second,
        .nextRefreshTime = CountedEvery,
        .winNeedPercent = ShareNeeded(player.battle),
        .battleTime = player.battle.end - Now(),
        .selfRank = RankOf(player).rank,
        .selfGangRank = AllianceRankOf(player),
        .selfCityCnt = player.field.land.CountCities(player.side),
        .voteType = 1};
    // The total covers everybody's land, also of those who haven't voted, so yes and no together
    // may stay below it.
    for (const auto& [owner, count] : CountLand(player.field)) {
        const auto choice = vote.choices.find(owner);
        reply.totalVoterCnt += count;
        if (owner == player.roleId) reply.myVoterCnt = count;
        if (choice == vote.choices.end()) continue;
        (choice->second == Yes ? reply.yesVoterCnt : reply.noVoterCnt) += count;
    }
    constexpr int32_t Block = 0xFFFFFFF; // without the kind of the territory
    // Only land whose owner has voted is coloured. The mask keeps the lower 28 bits: 0x30000012
    // becomes 0x12.
    for (const auto& [territory, owner] : player.field.land.Holders())
        if (const auto choice = vote.choices.find(owner); choice != vote.choices.end())
            reply.layoutMap[territory & Block] = choice->second;
    return reply;
}

// Sent after a declaration and after each count that doesn't close the battle, so open windows
// follow without asking.
static void TellVote(Battle& battle)
{
    for (auto& [id, player] : battle.players) {
        TellVoteBox(player);
        player.Tell<DeclareWinInfoRep>(DescribeVote(player));
    }
}

// A vote ends in one of three ways: enough land says yes, the declaring alliance no longer leads,
// or nobody is left who could still vote. A majority against it doesn't end it while some voters
// are open.
static void CountVotes(BattleServer& server, Battle& battle)
{
    Vote& vote = battle.Kept<Vote>();
    vote.nextCount = Now() + CountedEvery;
    int32_t all = 0, yes = 0, open = 0;
    for (const auto& [owner, count] : CountLand(battle.field)) {
        const auto choice = vote.choices.find(owner);
        all += count;
        // The land of alliances, and of who isn't there, has nobody to vote.
        const auto voter = battle.players.find(owner);
        // Who has lost his connection is no longer waited for, but a choice he has made still
        // counts.
        const bool mayVote = voter != battle.players.end() && !voter->second.connection.expired();
        open += choice == vote.choices.end() && mayVote ? count : 0;
        yes += choice != vote.choices.end() && choice->second == Yes ? count : 0;
    }
    // Nobody has voted for whoever leads by now.
    const LogicGangRankInfo leader = FindLeader(battle);
    const bool leads = leader.gangId == vote.by;
    // Multiplied out instead of divided, so nothing is rounded: of 20 territories at 51 percent,
    // 11 suffice, as 1100 >= 1020, while 10 don't. The 1 keeps a field without counted land from
    // passing with 0 >= 0.
    if (leads && yes * 100 >= ShareNeeded(battle) * std::max(all, 1))
        return server.Close(battle, BattleServer::ByVote, {leader._name});
    if (!leads || open == 0) {
        // Clears the choices and the declaring alliance but leaves victory open to be declared
        // again.
        vote = {.canBeDeclared = true};
        for (const auto& [id, player] : battle.players)
            player.Tell<RequestRes>({.reqType = DeclareWinReq::PROTOCOL_TYPE, .ret = TooFewForVictory});
    }
    // Also after a failed vote, when it shows the cleared state.
    TellVote(battle);
}

// Gives an empty description for an alliance that is not in the ranking, as for a player who has
// none.
static Outcome::Gang Describe(const Battle& battle, int64_t alliance)
{
    const auto all = RankAlliances(battle);
    const auto own = std::ranges::find(all, alliance, [](const auto& each) { return each->gangId; });
    if (own == all.end()) return {};
    int32_t experience = 0;
    // Experience is the sum of what the members in this battle have earned over all their levels.
    for (const auto& [id, player] : battle.players)
        if (player.side.alliance == alliance) experience += player.staff.earned;
    return {(*own)->_name,  (*own)->gangFlagBean._gangIcon, (*own)->rank, (*own)->resultScore, experience,
            (*own)->cityNum};
}

namespace {

// The most centres and buildings that a player has had at a time, by weapon.
struct MostHeld : std::map<int32_t, int32_t> {};

}

// Everything of the player's own that is not a troop, counted by weaType.
static std::map<int32_t, int32_t> HeldBy(const Player& player)
{
    std::map<int32_t, int32_t> held;
    for (const auto& unit : player.field.Units())
        if (unit.state.id.owner == player.roleId && !IsTroop(unit.state)) held[unit.state.objAttr.weaType]++;
    return held;
}

// Only ever raises the numbers. A kind he has lost entirely doesn't occur in HeldBy, and keeps its
// old maximum.
static void CountHeld(Player& player)
{
    auto& most = player.Kept<MostHeld>();
    for (const auto& [weapon, count] : HeldBy(player))
        most[weapon] = std::max(most[weapon], count);
}

// Serves both the real end and the question what an end would bring now, so nothing is paid out or
// marked as taken here.
Outcome BattleServer::OutcomeOf(Player& player, const std::string& cause, bool hasWon) const
{
    const SynRoleInfo::Data role = RoleOf(player);
    const LogicMemnberRankInfo own = RankOf(player);
    Purse::Goods goods = StockOf(player);
    Outcome outcome{.duration = static_cast<int32_t>((Now() - player.battle.start) / 1000),
                    .cause = cause,
                    .result = hasWon ? Outcome::Champion : Outcome::Lost,
                    .level = player.staff.level,
                    .rank = own.rank,
                    .score = own.totalScore,
                    .victories = player.staff.done.Of(DeedKind::KillArmy),
                    .lost = player.staff.done.Of(DeedKind::LostArmy),
                    .produced = player.staff.done.Of(DeedKind::TrainArmy),
                    .troops = role.curArmyNum,
                    .mostTroops = role.maxArmyNum,
                    .leadership = role.curLeaderPower,
                    .mostLeadership = role.maxLeaderPower,
                    .centres = HeldBy(player),
                    .resources = {{GT_MONEY, role.money},
                                  {GT_STEEL, goods[GT_STEEL]},
                                  {GT_RUBBER, goods[GT_RUBBER]},
                                  {GT_OIL, goods[GT_OIL]}},
                    .spent = player.staff.spent,
                    .own = Describe(player.battle, player.side.alliance),
                    .champion =
                        Describe(player.battle, hasWon ? player.side.alliance : FindLeader(player.battle).gangId)};
    outcome.reward = Outcome::RewardFor(content, player.battle.row.id, outcome.rank);
    if (hasWon) outcome.firstWin = FirstWinOf(world, player.role, player.battle.row.id);
    // The reward before the first win multiplies it is kept beside the multiplied one.
    outcome.without = outcome.reward;
    Multiply(world, outcome.firstWin, outcome.reward);
    // Comes after the multiplication on purpose of order: the daily reward is added once to both
    // sums and isn't multiplied. It is there only while it hasn't been taken today.
    if (const BattlefieldDayReward* today = FindDayReward(player))
        for (const auto& [id, count] : today->Goods())
            outcome.ofDay[id == GT_EXP ? GT_CHARACTEREXP : id] = count;
    for (const auto& [id, count] : outcome.ofDay) {
        outcome.reward[id] += count;
        outcome.without[id] += count;
    }
    // Brings the maximum up to date first, so that it can't be below the present number and the
    // losses can't be negative.
    CountHeld(player);
    // With 5 at most and 3 now, 2 are lost. A kind that is gone altogether also gets an entry of 0
    // among the centres.
    for (const auto& [weapon, most] : player.Kept<MostHeld>())
        outcome.lostCentres[weapon] = most - outcome.centres[weapon];
    return outcome;
}

namespace {

// Kept with the battle, which stays in the list for some seconds after it has been closed.
struct Closed {
    bool isDone = false;
};

}

// The lobby keeps the reward.
void BattleServer::Close(Battle& battle, const std::string& cause, const std::vector<std::string>& names)
{
    // The step that watches the time calls this again until the battle is removed. Without the
    // mark, players would be rewarded each time.
    if (std::exchange(battle.Kept<Closed>().isDone, true)) return;
    const int64_t leader = FindLeader(battle).gangId;
    for (auto& [id, player] : battle.players) {
        if (player.side.hasGivenUp) continue; // it is over for him, though he still looks
        // Before the outcome is worked out, so what these calls change for the player is still
        // part of it.
        for (const auto& call : onClose)
            call(player);
        // A goal makes winners of all who are still in. Otherwise the leading alliance wins, and a
        // lone player only when time has run out and he leads.
        const bool hasWon = cause == ByGoal || player.side.alliance == leader || (cause == ByTime && Leads(player));
        Outcome outcome = OutcomeOf(player, cause, hasWon);
        outcome.names = names;
        // Must follow OutcomeOf, which would find no daily reward once the day is marked.
        if (battle.row.dayReward) player.role.Kept<RoleBattles>().rewardedOn = Now() / Day;
        for (const Deed& deed : outcome.Ended())
            Count(player, deed.kind, deed.what, deed.times);
        NotifyBattlefieldClose::Data notice{.id = battle.id, .originalType = battle.row.id};
        // The names have to be in the outcome by now, as the notice is filled from it.
        outcome.WriteInto(notice);
        player.Tell<NotifyBattlefieldClose>(notice);
        player.role.Kept<RoleBattles>().End({battle.id, battle.row.id, battle.start, outcome});
        player.role.Kept<Inbox>().Forget(battle.id);
    }
    for (const auto& alliance : RankAlliances(battle)) {
        const Outcome::Gang gained = Describe(battle, alliance->gangId);
        const Alliance* known = world.alliances.Find(alliance->gangId);
        // An alliance that the world doesn't know takes part in the ranking but has no record to
        // write to.
        if (!known) continue;
        AllianceRecord& record = AllianceRecord::Of(world, *known);
        record.CountBattle(gained);
        record.Tell(LobbyLog::eGang, "##ALLIANCE_LOG_FOUGHT", std::to_string(gained.rank), battle.row._name);
    }
    End(battle);
    // The timer holds the id and a weak pointer, not the battle: by the time it runs, the list may
    // be gone, and then there is nothing to remove.
    thread.After(ClosesAfter, [id = battle.id, open = std::weak_ptr(battles)] {
        if (const auto all = open.lock()) all->erase(id);
    });
}

static const BattleFeature votes([](BattleServer& server) {
    // What it would bring if the battle ended now.
    server.On<CheckMyFutureIncomeReq>([&server](const auto&, Player& player, Peer& client) {
        CheckMyFutureIncomeRep::Data reply;
        // Reckons as if time had run out, so a lone player who leads sees the reward of a winner.
        for (const auto& [id, count] : server.OutcomeOf(player, BattleServer::ByTime, Leads(player)).reward)
            reply.rewardMap[id] = count;
        client.Send<CheckMyFutureIncomeRep>(reply);
    });
    server.EachSecond(CountHeld);
    server.EachStep(WatchVote);
    server.EachStep([&server](Battle& battle) {
        const Vote& vote = battle.Kept<Vote>();
        // Land and connections change without anybody voting, and a vote would hang if it were
        // counted only on a new voice.
        if (vote.isOn && Now() >= vote.nextCount) CountVotes(server, battle);
    });
    server.EachSecond(TellVoteBox);
    server.EachStep([&server](Battle& battle) {
        // isWon only chooses the cause here. The battle ends when its time is reached, in either
        // case.
        if (Now() >= battle.end) server.Close(battle, battle.isWon ? BattleServer::ByGoal : BattleServer::ByTime, {});
    });
    server.On<CheckMyVoteBoxStateReq>([](const auto&, Player& player, Peer& client) {
        client.Send<CheckMyVoteBoxStateRep>({.myVoteBoxState = VoteBoxOf(player)});
    });
    server.On<DeclareWinInfoReq>(
        [](const auto&, Player& player, Peer& client) { client.Send<DeclareWinInfoRep>(DescribeVote(player)); });
    server.On<DeclareWinReq>([](const auto&, Player& player, Peer& client) {
        // Victory may have become possible since the last step. Without this call, a request at
        // that very moment would be refused.
        WatchVote(player.battle);
        if (VoteBoxOf(player) != CheckMyVoteBoxStateRep::VOTEBOX_STATE_HUANGGUAN)
            return client.Send<DeclareWinRep>({.retCode = NotNow});
        Vote& vote = player.battle.Kept<Vote>();
        // The one who declares has not voted by that. He has to send his choice like the others.
        vote.isOn = true;
        vote.by = player.side.alliance;
        vote.nextCount = Now() + CountedEvery;
        // Who isn't there is against it.
        vote.choices = {{Forces::Enemy, No}};
        client.Send<DeclareWinRep>({});
        TellVote(player.battle);
    });
    server.On<DeclareWinVoteReq>([&server](const auto& request, Player& player, Peer& client) {
        Vote& vote = player.battle.Kept<Vote>();
        // The first choice stands, because try_emplace doesn't replace it and a second one is
        // refused. Whatever is not Yes counts as No.
        if (!vote.isOn || !vote.choices.try_emplace(player.roleId, request.voteType == Yes ? Yes : No).second)
            return client.Send<DeclareWinVoteRep>({.retCode = NotNow});
        client.Send<DeclareWinVoteRep>({});
        // After the reply, since this count may already close the battle.
        CountVotes(server, player.battle);
    });
});

}
