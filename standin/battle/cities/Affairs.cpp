/*
 * Answers what a player asks about his cities and his country. The country is put together anew at
 * each request by walking the territories and the units. The list of cities starts with those that
 * the land names for the player's side, which also get an hourly output, and goes on with those
 * his alliance shares. The log of the alliance comes from AllianceLogs, which is kept with the
 * battle.
 */
#include "config/GoodType.h"
#include "protocol/messages/ls/globallist_affairs.h"
#include "protocol/messages/ls/login.h"
#include "standin/battle/BattleServer.h"
#include "standin/battle/Reports.h"
#include "standin/battle/cities/AllianceLog.h"

// What a player's cities have.

namespace standin {

using namespace qv;
using qvio::Share;

static bool IsOfAlliance(const Player& player, const EnterAttr& object)
{
    // A side without an alliance has -1 there, which must not be taken for an owner.
    return player.side.alliance > 0 && object.id.owner == player.side.alliance && BranchOf(object) == Branch::Centre;
}

// A city that his alliance shares, also as a wonder or a stronghold. What it has conquered itself has no store.
static bool IsShared(const Player& player, const Unit& unit)
{
    return IsOfAlliance(player, unit.state) && unit.depot;
}

static CityBean ResourcesOf(const Unit& city, const Side& side)
{
    // A city without a depot is described with no goods.
    CityInfo info = CityOf(city.state, city.depot ? city.depot->goods : Purse::Goods());
    if (info.id.isGang()) info.resMap[GT_MONEY] = Share(ResInfo()); // each member keeps his own
    return {.id = info.id,
            .type = info.type == Weapon::Stronghold ? Weapon::Wonder : info.type, // else shown as a player's own
            ._name = info._name,
            .resMap = info.resMap,
            .level = info.level,
            .pos = city.state.curpos,
            .isCapital = info.id == side.city,
            .isInProtection = info.id.owner == side.id && Shields::SecondsLeft(side) > 0,
            .transportId = info.id,
            .state = city.state.objAttr.curState.value};
}

// All that brings money, as it stands on the map.
static NationalInfoRes::Data CountryOf(Player& player, const BattleServer& server)
{
    NationalInfoRes::Data country;
    // The comparison adds 1 for a territory of the player's and 0 for another.
    for (const auto& [territory, owner] : player.field.land.Holders())
        country.areaNum += owner == player.roleId;
    for (const Unit& unit : player.field.Units()) {
        const EnterAttr& state = unit.state;
        country.gangCityNum += IsOfAlliance(player, state);
        // Cities of the alliance are counted above but add no income: only what the player owns is
        // asked.
        const int32_t income = state.id.owner == player.roleId ? server.IncomeFrom(player, state) : 0;
        if (income == 0) continue;
        country.outputBuildingList.push_back(Share(OutputBuildingInfo{.weapType = state.objAttr.weaType,
                                                                      ._key = state._name,
                                                                      .value = income,
                                                                      .pos = state.curpos,
                                                                      .buildingId = state.id,
                                                                      .state = state.objAttr.curState.value}));
    }
    return country;
}

static const BattleFeature affairs([](BattleServer& server) {
    server.world.OnLogin([](Role&, LobbyLoginRep::Data& reply) { reply.openFunction = 1; });
    server.On<NationalInfoReq>([&server](const auto&, Player& player, Peer& client) {
        client.Send<NationalInfoRes>(CountryOf(player, server));
    });
    server.On<CityAndResReq>([](const auto&, Player& player, Peer& client) {
        CityAndResRep::Data reply;
        for (const auto& city : player.field.land.CitiesOf(player.side).cities) {
            // Relies on the land naming no city whose unit is gone.
            const auto* unit = player.field.Find(city->id);
            reply.cityList.push_back(Share(ResourcesOf(*unit, player.side)));
            CityOutputInfo2 output{._name = city->_name};
            // The same hourly amount holds for every grown good: at 10 a minute it is 600.
            const int32_t anHour = Depot::AMinute * 60;
            for (const int32_t goods : Depot::Grown)
                output.resMap[goods] = Share(
                    ResOutputInfo2{{Share(OutputInfo2{city->_name, anHour, city->pos, city->id, city->type, 0})}});
            reply.cityOutputs[city->id] = Share(output);
        }
        // Shared cities join the list alone, without an entry in the outputs.
        for (const auto& unit : player.field.Units())
            if (IsShared(player, unit)) reply.cityList.push_back(Share(ResourcesOf(unit, player.side)));
        // An alliance without a log gets an empty one here, so that case needs no check.
        reply.gangLogList = player.battle.Kept<AllianceLogs>().all[player.side.alliance];
        client.Send<CityAndResRep>(reply);
    });
});

}
