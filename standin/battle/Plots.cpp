/*
 * Works out anew, whenever it is asked, how far a player has come through the stages of a
 * battlefield, from his cities, his victories and the citadel. The same calculation serves the
 * request, the check once a second, the claim of a reward and the close of the battle, and it also
 * remembers the stages that are passed. Rewards taken are kept with the role, passed stages with
 * the player in the battle. When the last stage is done, the time is compared with the record of
 * that battlefield.
 */
#include "config/tables/Lists.h"
#include "config/tables/battlefield.h"
#include "protocol/messages/common/kinds.h"
#include "protocol/messages/lobby/role.h"
#include "protocol/messages/ls/mission.h"
#include "standin/battle/BattleServer.h"
#include "standin/people/AllianceRecords.h"
#include "standin/world/ReadAnswer.h"
#include "standin/world/Refusals.h"

#include <map>
#include <set>
#include <utility>

// The story of a battlefield, whose stages the player goes through one after the other.

namespace standin {

using namespace qv;
using qvio::Share;

// The numbers go to clients as the state of a stage, so they have to stay 0, 1 and 2.
enum RewardState : int32_t { NotEarned, Waits, Taken };

namespace {

struct Story {
    std::set<std::pair<int32_t, int32_t>> taken; // battles and their stages
};

// Holds on to goals once reached, though the cities may be lost later; the flag lets the whole
// story count for the record only once.
struct Passed {
    std::set<int32_t> stages; // in this battle
    bool isAll = false;
};

// Of this game, by battlefield. Before, others have set one on each.
struct Records : std::map<int32_t, LobbyBattlePlotRecordRep::Data> {};

}

static LobbyBattlePlotRecordRep::Data RecordOn(World& world, Role& role, int32_t battlefield)
{
    // A record set in this game goes before the one that ReadAnswer supplies.
    const Records& records = world.Kept<Records>();
    const auto own = records.find(battlefield);
    return own != records.end()
               ? own->second
               : ReadAnswer<LobbyBattlePlotRecordRep, LobbyBattlePlotRecordReq>(world, role, {.battleId = battlefield});
}

// Whoever has come through the whole story, with his alliance, if he has one.
static void CountForRecord(World& world, Player& player)
{
    enum Position { Leader = 1, Officer, Member };
    const int32_t battlefield = player.battle.row.id;
    const int64_t time = Now() - player.battle.start;
    // Only a shorter time replaces the record; an equal one leaves it as it is.
    if (time >= RecordOn(world, player.role, battlefield).costTime) return;
    LobbyBattlePlotRecordRep::Data record{.battleId = battlefield, .time = Now(), .costTime = time};
    if (const Alliance* alliance = world.alliances.Of(player.roleId)) {
        record.gangId = alliance->id;
        record._gangName = alliance->name;
        record.gangFlagBean = AllianceRecord::FlagOf(world, *alliance);
        for (const auto& [id, duty] : alliance->members)
            record.members[world.Make(id).name] = duty == GangDuty::Chief      ? Leader
                                                  : duty <= GangDuty::Official ? Officer
                                                                               : Member;
    } else {
        record._gangName = player.role.name;
        record.members[player.role.name] = Leader;
    }
    world.Kept<Records>()[battlefield] = record;
}

static const Feature records([](World& world) {
    world.On<LobbyBattlePlotRecordReq>([&world](const auto& request, Role& role, Peer& client) {
        client.Send<LobbyBattlePlotRecordRep>(RecordOn(world, role, request.battleId));
    });
});

static const BattleFeature plots([](BattleServer& server) {
    const auto plots = std::make_shared<const TBattlePlot>(server.content.ReadTable<TBattlePlot>("tbattle_plot"));
    // What each stage asks for, as its text in the table says.
    const auto stageOf = [](const BattlePlot& plot, Player& player) {
        // Both numbers are capped at the goal, because a stage is done when the two lists are
        // equal: 12 victories count as 10 of 10, while an uncapped 12 would never match. The
        // citadel counts as 0 or 1.
        const int32_t cities = player.field.land.CountCities(player.side);
        const int32_t victories = player.staff.done.Of(DeedKind::KillArmy);
        BattlePlotRewardBean stage{.id = plot.id};
        if (plot.battlePlotOrder == 1)
            stage.curNum = {std::min(victories, 3)}, stage.maxNum = {3};
        else if (plot.battlePlotOrder == 2)
            stage.curNum = {std::min(cities, 2), std::min(victories, 10)}, stage.maxNum = {2, 10};
        else
            stage.curNum = {player.field.land.HoldsCitadel(player.side)}, stage.maxNum = {1};
        // Whoever loses a city again has come through all the same.
        if (player.Kept<Passed>().stages.contains(plot.id)) stage.curNum = stage.maxNum;
        const bool isTaken = player.role.Kept<Story>().taken.contains({player.battle.id, plot.id});
        stage.state = isTaken ? Taken : stage.curNum == stage.maxNum ? Waits : NotEarned;
        return stage;
    };
    const auto storyOf = [plots, stageOf](Player& player) {
        LogicBattlePlotRep::Data reply{.sceneId = player.battle.id, .curId = -1, .startTime = player.battle.start};
        constexpr int32_t WithStory = 2;
        if (player.battle.row.missiongoalisOpen != WithStory) return reply;
        for (const BattlePlot& plot : plots->_data) {
            if (plot._mapId != player.battle.row._mapFile) continue;
            BattlePlotRewardBean stage = stageOf(plot, player);
            // What is done already counts once the player has come so far.
            if (reply.curId != -1 && stage.state == Waits) stage.state = NotEarned;
            if (reply.curId == -1 && stage.state == NotEarned) reply.curId = plot.id;
            if (stage.state == Waits) player.Kept<Passed>().stages.insert(plot.id);
            reply.battlePlotReward[plot.id] = Share(stage);
        }
        return reply;
    };
    server.On<LogicBattlePlotReq>(
        [storyOf](const auto&, Player& player, Peer& client) { client.Send<LogicBattlePlotRep>(storyOf(player)); });
    // Whoever has come through a stage hears of its reward at once.
    server.EachSecond([&server, storyOf](Player& player) {
        Passed& passed = player.Kept<Passed>();
        // Read before the story is worked out, as that adds the newly passed stages; a larger size
        // afterwards means there is news.
        const size_t known = passed.stages.size();
        const LogicBattlePlotRep::Data story = storyOf(player);
        if (passed.stages.size() > known) player.Tell<LogicBattlePlotRep>(story);
        // The current stage is also -1 where a battlefield has no story, so the list of stages
        // must have something in it.
        const bool isAll = story.curId == -1 && !story.battlePlotReward.empty();
        if (isAll && !std::exchange(passed.isAll, true)) CountForRecord(server.world, player);
    });
    const auto take = [plots](Player& player, int32_t plot) {
        // Nothing is checked here: callers pass only stages whose reward waits, or the goods would
        // be given twice. The note makes the next calculation show the stage as taken.
        player.role.Kept<Story>().taken.emplace(player.battle.id, plot);
        for (const config::GoodsCount& goods : config::ReadGoods(plots->Get(plot)->_battleReward, ';', '|'))
            Give(player, {{goods.goodsId, goods.count}});
    };
    server.On<LogicTakeBattlePlotRewardReq>([storyOf, take](const auto& request, Player& player, Peer& client) {
        const LogicBattlePlotRep::Data story = storyOf(player);
        const auto* stage = story.battlePlotReward.Get(request.plotId);
        if (!stage || (*stage)->state != Waits) return Refuse<LogicTakeBattlePlotRewardReq>(client, NothingToClaim);
        take(player, request.plotId);
        client.Send<LogicTakeBattlePlotRewardRep>({.plotId = request.plotId});
    });
    server.OnClose([storyOf, take](Player& player) {
        // Rewards that nobody has claimed are handed out when the battle closes, also for a stage
        // passed since the last check.
        const LogicBattlePlotRep::Data story = storyOf(player);
        for (const auto& [plot, stage] : story.battlePlotReward)
            if (stage->state == Waits) take(player, plot);
    });
});

}
