/*
 * Works out who leads in a battle, afresh from the battlefield for each request; no table is kept
 * between requests. RankPlayers makes one row for each side that is a player's, and the rest
 * starts from these rows: RankAlliances adds them up by alliance, RankPlayersBy sorts them again
 * by another figure, RankOf and FiguresOf pick out a single one. Places are written last, by
 * SetRanks, as they depend on finished sums. The feature at the end ties the clients' requests to
 * these functions.
 */
#include "protocol/messages/ls/battlearrange.h"
#include "protocol/messages/ls/gang.h"
#include "standin/battle/BattleServer.h"
#include "standin/world/Looks.h"

#include <algorithm>

// Who leads: players by what they have destroyed and taken, alliances by all that their members have, alone or
// together.

namespace standin {

using namespace qv;
using qvio::Share;
using qvio::Shared;

constexpr int32_t PerCity = 100, PerVictory = 10; // points

// Places from 1 on, the most points first.
template <class Info>
static void SetRanks(std::vector<Shared<Info>>& all, int32_t Info::*points)
{
    // Stable, so equals stay in the order in which they came, but they don't share a place: 50, 50
    // and 20 points give the places 1, 2 and 3.
    std::ranges::stable_sort(all, std::greater(), [points](const auto& each) { return (*each).*points; });
    for (size_t i = 0; i < all.size(); ++i)
        all[i]->rank = static_cast<int32_t>(i) + 1;
}

// Goes through all units of the field at each call, and RankPlayers calls it twice for each row.
static int32_t CountOf(const Battle& battle, int64_t side, int32_t weapon)
{
    return static_cast<int32_t>(std::ranges::count_if(battle.field.Units(), [&](const Unit& unit) {
        return unit.state.id.owner == side && unit.state.objAttr.weaType == weapon;
    }));
}

std::vector<Shared<LogicMemnberRankInfo>> RankPlayers(const Battle& battle)
{
    std::vector<Shared<LogicMemnberRankInfo>> all;
    for (const auto& [id, side] : battle.field.Sides()) {
        // An alliance can own things on the field under an id of its own. It gets no row here;
        // RankAlliances adds its cities.
        if (MapObjId::isNpc(id) || MapObjId::isGang(id)) continue;
        const auto player = battle.players.find(id);
        // An empty tally for whom nobody plays, so the row below can ask for deeds without another
        // check.
        const Tally done = player == battle.players.end() ? Tally() : player->second.staff.done;
        const int32_t cities = battle.field.land.CountCities(side);
        // Whom nobody plays has points for his land alone: else a hard fight would cost its winner the first place.
        const int32_t fought = player == battle.players.end() ? 0 : side.destroyed * PerVictory;
        // With 3 cities and 4 destroyed, a side that is played has 3 * 100 + 4 * 10 = 340 points,
        // and one that nobody plays has 300.
        const int32_t score = cities * PerCity + fought;
        // The rank is left out here, since it's known only when all rows are there. Online means
        // that the connection still exists; asking whether it has expired doesn't keep it alive.
        all.push_back(Share(LogicMemnberRankInfo{
            .roleId = id,
            ._name = side.name,
            .battleLevel = player == battle.players.end() ? 1 : player->second.staff.level,
            .battleScore = score,
            .fightScore = fought,
            .totalScore = score,
            .kill = side.destroyed,
            .dead = side.lost,
            .isQuit = side.hasGivenUp,
            ._gangName = side.allianceName,
            .gangId = side.alliance,
            .camp = side.area,
            .build = done.Of(DeedKind::Build),
            .cityNum = cities,
            .isOnline = player != battle.players.end() && !player->second.connection.expired(),
            .villageNum = CountOf(battle, id, Weapon::Camp),
            .resNum = CountOf(battle, id, Weapon::Works),
            .goodsNum =
                player == battle.players.end() || battle.product == 0 ? 0 : StockOf(player->second)[battle.product]}));
        // Found by the id alone, as there may be no Role to ask. A player's own looks replace it
        // below.
        all.back()->_roleIcon = Looks::FirstHead(id);
        if (player == battle.players.end()) continue;
        const Looks& looks = Looks::Of(player->second.role);
        all.back()->_roleIcon = looks.head;
        all.back()->headFrame = looks.frame;
    }
    SetRanks(all, &LogicMemnberRankInfo::totalScore);
    return all;
}

// The places by total score are overwritten. That first sorting still matters, since the second is
// stable: of two players with 5 kills each, the one with 340 points comes before the one with 300.
static std::vector<Shared<LogicMemnberRankInfo>> RankPlayersBy(const Battle& battle,
                                                               int32_t LogicMemnberRankInfo::*points)
{
    auto all = RankPlayers(battle);
    SetRanks(all, points);
    return all;
}

// The player's side must be on the field under his id, as the row found is used without a check.
// The caller gets a copy, which outlives the list.
LogicMemnberRankInfo RankOf(const Player& player)
{
    const auto all = RankPlayers(player.battle);
    const auto own = std::ranges::find(all, player.roleId, [](const auto& each) { return each->roleId; });
    return **own;
}

// Rows arise from members alone: an alliance without a member among the ranked sides doesn't
// appear, whatever it owns. Needs the order of RankPlayers, see the leader below.
std::vector<Shared<LogicGangRankInfo>> RankAlliances(const Battle& battle)
{
    std::vector<Shared<LogicGangRankInfo>> all;
    for (const auto& member : RankPlayers(battle)) {
        // An id of 0 or less counts as having no alliance.
        if (member->gangId <= 0) continue;
        auto known = std::ranges::find(all, member->gangId, [](const auto& each) { return each->gangId; });
        if (known == all.end()) {
            // The row was made from this same map, so its id is there and at() doesn't throw.
            const Side& side = battle.field.Sides().at(member->roleId);
            // Members arrive with the highest total score first. So whoever opens the row is the
            // best of them, and the alliance shows his name as its leader and his camp as its own.
            all.push_back(Share(LogicGangRankInfo{.gangId = member->gangId,
                                                  ._name = member->_gangName,
                                                  ._leader = member->_name,
                                                  .level = 1,
                                                  .camp = member->camp,
                                                  .gangFlagBean = {._gangIcon = side.badge, .flagLevel = 1}}));
            // Adding a row may have moved the list in memory, so the iterator from the search
            // can't be used any more.
            known = std::prev(all.end());
        }
        (*known)->resultScore += member->totalScore;
        (*known)->battleNum++;
        (*known)->cityNum += member->cityNum;
    }
    for (const auto& alliance : all) {
        const auto shared =
            static_cast<int32_t>(std::ranges::count_if(battle.field.Units(), [&alliance](const Unit& unit) {
                // Cities that belong to the alliance itself, with its id as the owner instead of a
                // member's. Those marked as dead don't count.
                return unit.state.id.owner == alliance->gangId && IsCity(unit.state) &&
                       !Has(unit.state, MapObjState::DEAD);
            }));
        alliance->cityNum += shared;
        // Both fields get the same sum: members with 340 and 300 points and two shared cities make
        // 640 + 2 * 100 = 840.
        alliance->score = alliance->resultScore += shared * PerCity;
    }
    SetRanks(all, &LogicGangRankInfo::resultScore);
    return all;
}

// Gives 0 for a player without an alliance, which is no place, as places start from 1.
int32_t AllianceRankOf(const Player& player)
{
    const auto all = RankAlliances(player.battle);
    const auto own = std::ranges::find(all, player.side.alliance, [](const auto& each) { return each->gangId; });
    return own == all.end() ? 0 : (*own)->rank;
}

void TellRank(const Player& player, Peer& client)
{
    LogicRankRep::Data reply{.startTime = player.battle.start, .leftTime = player.battle.end - Now()};
    reply.roleRank = RankOf(player).rank;
    reply.gangRank = AllianceRankOf(player);
    client.Send<LogicRankRep>(reply);
}

// A player's figures here, for whoever looks at him.
static RoleInfoBean FiguresOf(const Battle& battle, const TRoleLevel& levels, int64_t role)
{
    // Stays at its defaults when the role has no row in this battle.
    RoleInfoBean figures;
    for (const auto& each : RankPlayers(battle))
        if (each->roleId == role)
            figures = {.battleLevel = each->battleLevel,
                       .battleRank = each->rank,
                       .killCount = each->kill,
                       .deadCount = each->dead,
                       .score = each->totalScore};
    if (const auto player = battle.players.find(role); player != battle.players.end())
        figures.battleExp = player->second.staff.experience;
    // The experience needed depends on the battlefield as well as on the level. Where the table
    // has no such row, -1 goes out instead.
    const RoleLevel* level = levels.Get({battle.row.id, figures.battleLevel});
    figures.battleMaxExp = level ? level->exp : -1;
    return figures;
}

static const BattleFeature ranks([](BattleServer& server) {
    // The table is read once, when the feature is set up, and then lives in the handler.
    server.On<ShowBattleRoleInfoReq>([levels = server.content.ReadTable<TRoleLevel>("trole_level")](
                                         const auto& request, Player& player, Peer& client) {
        client.Send<ShowbattleRoleInfoRep>({.dataStatistics = FiguresOf(player.battle, levels, request.targetId)});
    });
    server.On<LogicRankReq>([](const auto&, Player& player, Peer& client) { TellRank(player, client); });
    server.On<LogicGangRankReq>([&server](const auto&, Player& player, Peer& client) {
        const auto all = RankAlliances(player.battle);
        // The list is constant but holds shared pointers, so the rows themselves can still be
        // filled in. The limit comes from the server, which RankAlliances doesn't know.
        for (const auto& alliance : all)
            alliance->battleMax = server.MostMembers(alliance->gangId, alliance->battleNum);
        client.Send<LogicGangRankRep>({.gangRankInfoList = all});
    });
    server.On<LogicAllMemberRankReq>([](const auto&, Player& player, Peer& client) {
        client.Send<LogicAllMemberRankRep>({.isOld = false, .allMemberList = RankPlayers(player.battle)});
    });
    server.On<LogicAllMemberBattleRankReq>([](const auto&, Player& player, Peer& client) {
        client.Send<LogicAllMemberBattleRankRep>(
            {.allMemberList = RankPlayersBy(player.battle, &LogicMemnberRankInfo::kill)});
    });
    server.On<LogicAllMemberCityRankReq>([](const auto&, Player& player, Peer& client) {
        client.Send<LogicAllMemberCityRankRep>(
            {.allMemberList = RankPlayersBy(player.battle, &LogicMemnberRankInfo::cityNum)});
    });
    server.On<LogicAllMemberGoodsRankReq>([](const auto&, Player& player, Peer& client) {
        client.Send<LogicAllMemberGoodsRankRep>(
            {.allMemberList = RankPlayersBy(player.battle, &LogicMemnberRankInfo::goodsNum)});
    });
});

}
