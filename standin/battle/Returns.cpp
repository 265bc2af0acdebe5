#include "config/tables/Lists.h"
#include "config/tables/territory.h"
#include "standin/battle/BattleServer.h"

#include <algorithm>

// Enemies who come back to the same place again and again.

namespace standin {

using namespace qv;
using qvio::Share;

namespace {

struct Returns {
    std::map<int32_t, int64_t> next; // by point, milliseconds since 1970 (UTC)
};

}

std::vector<qvio::Shared<NpcRefreshBean>> BattleServer::ReturnPoints(Battle& battle) const
{
    const Returns& returns = battle.Kept<Returns>();
    std::vector<qvio::Shared<NpcRefreshBean>> list;
    for (const NpcRefresh& point : npcs._data)
        if (const auto next = returns.next.find(point.id);
            point.battlefieldId == battle.row.id && next != returns.next.end())
            list.push_back(Share(NpcRefreshBean{.id = point.id,
                                                ._bornPos = point._bornPos,
                                                .refreshTime = std::max<int64_t>(0, next->second - Now()) / 1000}));
    return list;
}

void BattleServer::ReturnEnemies(Battle& battle)
{
    Returns& returns = battle.Kept<Returns>();
    bool isNews = false;
    for (const NpcRefresh& point : npcs._data) {
        if (point.battlefieldId != battle.row.id) continue;
        int64_t& next = returns.next[point.id];
        if (next > Now()) continue;
        isNews = true;
        next = Now() + point.intervals * 1000;
        const std::vector<int32_t> place = config::ReadInts(point._bornPos, '|');
        Battlefield::Side& raiders = battle.field.Join(Battlefield::Raiders, "Raiders");
        const auto left = std::ranges::count_if(battle.field.Units(), [](const Battlefield::Unit& unit) {
            return unit.state.id.owner == Battlefield::Raiders && unit.state.objAttr.speed > 0;
        });
        if (place.size() != 2 || left >= point.numLimit) continue;
        const Vector2D middle{static_cast<float>(place[0]), static_cast<float>(place[1])};
        for (size_t i = 0; const int32_t weapon : config::ReadInts(point._npcConfig, '|'))
            if (const CombatWeaponInfo* row = weapons.Get(weapon))
                battle.field.Drop(raiders, *row, Battlefield::PlaceInCompany(middle, i++));
    }
    if (!isNews) return;
    for (auto& [id, player] : battle.players)
        if (const auto client = player.connection.lock())
            client->Send<SceneNpcRefreshInfoRes>({.npcRefreshList = ReturnPoints(battle)});
}

void BattleServer::AnswerReturns(Answers& answers)
{
    On<SceneNpcRefreshInfoReq>(answers, [this](const auto&, Player& player, Peer& client) {
        client.Send<SceneNpcRefreshInfoRes>({.npcRefreshList = ReturnPoints(player.battle)});
    });
}

}
