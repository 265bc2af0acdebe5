#include "config/tables/mission.h"
#include "protocol/messages/ls/mission.h"
#include "standin/battle/BattleServer.h"

#include <algorithm>

// One goal after the other, and beside them whatever else the battlefield asks for.

namespace standin {

using namespace qv;
using qvio::Share;

// What missions want.
enum Target : int32_t {
    KillArmy = 32,
    KillWeapon = 35,
    Collect = 40,
    BuildingLevelUp = 42,
    Occupy = 45,
    OccupySpecified = 47,
    HaveArmyType = 54,
    HaveTroops = 55,
    HaveBuildings = 56,
    ProtectDistrict = 111
};
constexpr int32_t None = -1, Goal = 1;

static int32_t Needed(int32_t target, int32_t one, int32_t two)
{
    return two == 0 ? one : target == BuildingLevelUp ? 1 : two;
}

int32_t BattleServer::Progress(const Player& player, int32_t target, int32_t one, int32_t two)
{
    const Staff& staff = player.staff;
    const auto count = [&](auto fits) {
        return static_cast<int32_t>(std::ranges::count_if(player.field.Units(), [&](const Battlefield::Unit& unit) {
            return unit.state.id.owner == player.roleId && fits(unit.state);
        }));
    };
    const auto known = [one](const std::map<int32_t, int32_t>& numbers) {
        const auto found = numbers.find(one);
        return found == numbers.end() ? 0 : found->second;
    };
    int32_t progress = 0;
    switch (target) {
    case KillArmy:
        progress = staff.victories;
        break;
    case KillWeapon:
        progress = known(staff.destroyed);
        break;
    case Collect:
        progress = known(staff.collected);
        break;
    case BuildingLevelUp:
        progress = count([=](const EnterAttr& object) { return object.objAttr.weaType == one && object.level >= two; });
        break;
    case Occupy:
        progress = static_cast<int32_t>(player.field.CitiesOf(player.side).cities.size()) - 1;
        break;
    case OccupySpecified:
        progress = player.field.HoldsCitadel(player.side);
        break;
    case HaveArmyType:
        progress = count([=](const EnterAttr& object) { return object.objAttr.orgType == one; });
        break;
    case HaveTroops:
    case HaveBuildings:
        progress = count([=](const EnterAttr& object) { return object.objAttr.weaType == one; });
        break;
    case ProtectDistrict:
        progress = static_cast<int32_t>((Now() - player.battle.start) / 60'000);
        break;
    default:
        break;
    }
    return std::clamp(progress, 0, Needed(target, one, two));
}

LogicMissionData BattleServer::Tell(const Player& player, const Mission& mission)
{
    const std::array<std::array<int32_t, 3>, 3> targets{{{mission.tOne, mission.tOnePOne, mission.tOnePTwo},
                                                         {mission.tTwo, mission.tTwoPOne, mission.tTwoPTwo},
                                                         {mission.tThree, mission.tThreePOne, mission.tThreePTwo}}};
    LogicMissionData data{.id = mission.id, .state = 1};
    int32_t* progress[] = {&data.progress1, &data.progress2, &data.progress3};
    for (size_t i = 0; i < targets.size(); ++i) {
        const auto [target, one, two] = targets[i];
        if (target == None) continue;
        *progress[i] = Progress(player, target, one, two);
        if (*progress[i] < Needed(target, one, two)) data.state = 0;
    }
    return data;
}

void BattleServer::AnswerMissions(Answers& answers)
{
    const auto missions = std::make_shared<const TMission>(content.ReadTable<TMission>("tmission"));
    const auto current = [missions](const Player& player) {
        std::vector<qvio::Shared<LogicMissionData>> list;
        bool hasGoal = false;
        for (const Mission& mission : missions->_data) {
            if (mission.battleId != player.battle.row.id || player.staff.submitted.contains(mission.id)) continue;
            if (mission.isGoal == Goal && std::exchange(hasGoal, true)) continue;
            list.push_back(Share(Tell(player, mission)));
        }
        return list;
    };
    On<LogicSynMissionDataReq>(answers, [missions, current](const auto&, Player& player, Peer& client) {
        LogicSynMissionDataRep::Data reply{.curMissionList = current(player), .expRate = 1};
        for (const auto& each : reply.curMissionList) {
            const int32_t target = missions->Get(each->id)->tOne;
            const auto* place = target == ProtectDistrict   ? player.field.Find(player.side.city)
                                : target == OccupySpecified ? player.field.Citadel()
                                                            : nullptr;
            if (!place) continue;
            const ParamBean where{
                .index = 0, ._name = place->state._name, .mapObjId = place->state.id, .point = place->state.curpos};
            reply.paramMap[each->id] = Share(ParamListBean{.paramBeans = {Share(where)}});
        }
        client.Send<LogicSynMissionDataRep>(reply);
    });
    On<LogicSubmitMissionReq>(answers, [missions, current](const auto& request, Player& player, Peer& client) {
        LogicSubmitMissionRep::Data reply;
        for (const int32_t id : request.missionIds) {
            const Mission* mission = missions->Get(id);
            if (!mission || Tell(player, *mission).state == 0 || !player.staff.submitted.insert(id).second) continue;
            player.role.purse.Add(
                {{mission->rewardId1, mission->rewardNum1}, {mission->rewardId2, mission->rewardNum2}});
            reply.missionIds.push_back(id);
        }
        reply.curMainMissionList = current(player);
        client.Send<LogicSubmitMissionRep>(reply);
    });
}

}
