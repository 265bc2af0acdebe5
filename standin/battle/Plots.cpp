#include "config/tables/Lists.h"
#include "config/tables/battlefield.h"
#include "protocol/messages/ls/mission.h"
#include "standin/battle/BattleServer.h"
#include "standin/world/Refusals.h"

#include <set>
#include <utility>

// The story of a battlefield, whose stages the player goes through one after the other.

namespace standin {

using namespace qv;
using qvio::Share;

enum RewardState : int32_t { NotEarned, Waits, Taken };

namespace {

struct Story {
    std::set<std::pair<int32_t, int32_t>> taken; // battles and their stages
};

struct Passed {
    std::set<int32_t> stages; // in this battle
};

}

static const BattleFeature plots([](BattleServer& server) {
    const auto plots = std::make_shared<const TBattlePlot>(server.content.ReadTable<TBattlePlot>("tbattle_plot"));
    // What each stage asks for, as its text in the table says.
    const auto stageOf = [](const BattlePlot& plot, Player& player) {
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
    server.EachSecond([storyOf](Player& player) {
        const std::set<int32_t>& passed = player.Kept<Passed>().stages;
        const size_t known = passed.size();
        const LogicBattlePlotRep::Data story = storyOf(player);
        if (passed.size() > known) player.Tell<LogicBattlePlotRep>(story);
    });
    const auto take = [plots](Player& player, int32_t plot) {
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
        const LogicBattlePlotRep::Data story = storyOf(player);
        for (const auto& [plot, stage] : story.battlePlotReward)
            if (stage->state == Waits) take(player, plot);
    });
});

}
