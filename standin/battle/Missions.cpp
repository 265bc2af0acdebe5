#include "config/MissionTargetType.h"
#include "config/tables/mission.h"
#include "protocol/messages/ls/mission.h"
#include "standin/battle/BattleServer.h"
#include "standin/battle/Reports.h"
#include "standin/battle/Techs.h"
#include "standin/lobby/Battles.h"

#include <algorithm>
#include <functional>

// One goal after the other, and beside them whatever else the battlefield asks for.

namespace standin {

using namespace qv;
using qvio::Share;
using qvio::Shared;

using Kind = MissionTargetType;
constexpr int32_t Goal = 1;
constexpr int8_t Unfinished = 0, ToSubmit = 1; // states of a mission
constexpr double SeenUntil = 4;                // seconds: the last reward, before the battle closes

// What a mission wants: most kinds say of what and how many, some only how many, and a building names its level.
struct Target {
    Kind kind;
    int32_t what, number;

    int32_t Times() const { return number == 0 ? what : kind == Kind::BuildingLevelUp ? 1 : number; }
};

using Fits = std::function<bool(const EnterAttr&)>;

static Fits IsA(int32_t weapon)
{
    return [weapon](const EnterAttr& object) { return object.objAttr.weaType == weapon; };
}

static int32_t Count(const Battlefield& field, int64_t owner, const Fits& fits)
{
    return static_cast<int32_t>(std::ranges::count_if(
        field.Units(), [&](const Unit& unit) { return unit.state.id.owner == owner && fits(unit.state); }));
}

static int32_t Known(const std::map<int32_t, int32_t>& numbers, int32_t id)
{
    const auto found = numbers.find(id);
    return found == numbers.end() ? 0 : found->second;
}

// Can be more than is needed.
static int32_t Progress(Player& player, const Target& target)
{
    const Staff& staff = player.staff;
    const auto count = [&player](const Fits& fits) { return Count(player.field, player.roleId, fits); };
    switch (target.kind) {
    case Kind::KillArmy:
        return staff.victories;
    case Kind::KillWeaponId:
        return Known(staff.destroyed, target.what);
    case Kind::Collect:
        return Known(staff.collected, target.what);
    case Kind::Build:
        return staff.built;
    case Kind::BuildingLevelUp:
        return count([&target](const EnterAttr& object) {
            return object.objAttr.weaType == target.what && object.level >= target.number;
        });
    case Kind::Occupy:
        return Known(staff.captured, target.what);
    case Kind::OccupySpecified:
        return player.field.land.HoldsCitadel(player.side);
    case Kind::MakeArmament:
        return Known(staff.made, target.what);
    case Kind::TrainArmy:
        return Known(staff.formed, target.what);
    case Kind::HaveArmyType:
        return count([&target](const EnterAttr& object) { return object.objAttr.orgType == target.what; });
    case Kind::HaveArmyNavyAir:
    case Kind::HaveSpecifyBuild:
        return count(IsA(target.what));
    case Kind::UsePolicy:
        return staff.policiesUsed;
    case Kind::ProtectDistrict:
        return static_cast<int32_t>((Now() - player.battle.start) / 60'000);
    case Kind::TechUnlock:
        return CountResearched(player);
    default:
        return 0;
    }
}

static LogicMissionData Tell(Player& player, const Mission& mission)
{
    LogicMissionData data{.id = mission.id, .state = ToSubmit};
    const auto tell = [&](const Target& target, int32_t& progress) {
        if (target.kind <= Kind::None) return;
        progress = std::clamp(Progress(player, target), 0, target.Times());
        if (progress < target.Times()) data.state = Unfinished;
    };
    tell({Kind{mission.tOne}, mission.tOnePOne, mission.tOnePTwo}, data.progress1);
    tell({Kind{mission.tTwo}, mission.tTwoPOne, mission.tTwoPTwo}, data.progress2);
    tell({Kind{mission.tThree}, mission.tThreePOne, mission.tThreePTwo}, data.progress3);
    return data;
}

static std::vector<Shared<LogicMissionData>> CurrentMissions(const TMission& missions, Player& player)
{
    std::vector<Shared<LogicMissionData>> list;
    bool hasGoal = false;
    for (const Mission& mission : missions._data) {
        if (mission.battleId != player.battle.row.id || player.staff.submitted.contains(mission.id)) continue;
        if (mission.isGoal == Goal && std::exchange(hasGoal, true)) continue;
        list.push_back(Share(Tell(player, mission)));
    }
    return list;
}

// Says only that something was reached: the client then asks for the missions.
static void TellOfProgress(const TMission& missions, Player& player)
{
    std::vector<int32_t> progress;
    for (const auto& mission : CurrentMissions(missions, player))
        progress.insert(progress.end(), {mission->id, mission->progress1, mission->progress2, mission->progress3});
    if (std::exchange(player.staff.progress, progress) == progress) return;
    player.Tell<LogicMissionCanSubmitRep>({});
}

static float FromFront(const Player& player, const Unit& unit)
{
    return Distance(unit.state.curpos, player.side.front);
}

static const Unit* FoeNearestToFront(const Player& player, const Fits& fits)
{
    const Unit* nearest = nullptr;
    for (const Unit& unit : player.field.Units()) {
        if (unit.house || !player.field.diplomacy.AreFoes(player.roleId, unit.state.id.owner) || !fits(unit.state))
            continue;
        if (!nearest || FromFront(player, unit) < FromFront(player, *nearest)) nearest = &unit;
    }
    return nearest;
}

// Where a mission can be done. None: anywhere.
static const Unit* PlaceOf(const Player& player, const Mission& mission)
{
    constexpr float InSight = 150;
    switch (Kind{mission.tOne}) {
    case Kind::ProtectDistrict:
        return player.field.Find(player.side.city);
    case Kind::OccupySpecified:
        return player.field.land.Citadel();
    case Kind::Occupy:
        return FoeNearestToFront(player, IsA(mission.tOnePOne));
    case Kind::KillArmy: {
        const auto* troop = FoeNearestToFront(
            player, [](const EnterAttr& object) { return IsTroop(object) && BranchOf(object) == Branch::Land; });
        // Far away one sees their cities alone.
        return troop && FromFront(player, *troop) < InSight ? troop : FoeNearestToFront(player, IsA(Weapon::City));
    }
    default:
        return nullptr;
    }
}

// Whoever plays alone has won when all goals are reached.
static bool HasWonAlone(const TMission& missions, Player& player)
{
    return player.battle.row.id == Battles::FirstBattlefield &&
           std::ranges::none_of(CurrentMissions(missions, player),
                                [&missions](const auto& mission) { return missions.Get(mission->id)->isGoal == Goal; });
}

static void CloseSoon(BattleServer& server, int32_t battleId)
{
    server.thread.After(SeenUntil, [&server, battleId, alive = std::weak_ptr(server.battles)] {
        if (alive.expired()) return;
        if (const auto battle = server.battles->find(battleId); battle != server.battles->end())
            server.Close(battle->second, BattleServer::ByGoal, {});
    });
}

static const BattleFeature goals([](BattleServer& server) {
    const auto missions = std::make_shared<const TMission>(server.content.ReadTable<TMission>("tmission"));
    server.EachSecond([missions](Player& player) { TellOfProgress(*missions, player); });
    server.On<LogicSynMissionDataReq>([missions](const auto&, Player& player, Peer& client) {
        LogicSynMissionDataRep::Data reply{.curMissionList = CurrentMissions(*missions, player), .expRate = 1};
        for (const auto& each : reply.curMissionList)
            if (const auto* place = PlaceOf(player, *missions->Get(each->id)))
                reply.paramMap[each->id] =
                    Share(ParamListBean{.paramBeans = {Share(ParamBean{.index = 0,
                                                                       ._name = place->state._name,
                                                                       .mapObjId = place->state.id,
                                                                       .point = place->state.curpos})}});
        client.Send<LogicSynMissionDataRep>(reply);
    });
    server.On<LogicSubmitMissionReq>([&server, missions](const auto& request, Player& player, Peer& client) {
        LogicSubmitMissionRep::Data reply;
        for (const auto& each : CurrentMissions(*missions, player)) {
            if (each->state == Unfinished || std::ranges::count(request.missionIds, each->id) == 0) continue;
            const Mission& mission = *missions->Get(each->id);
            player.staff.submitted.insert(mission.id);
            Give(player, {{mission.rewardId1, mission.rewardNum1}, {mission.rewardId2, mission.rewardNum2}});
            reply.missionIds.push_back(mission.id);
        }
        reply.curMainMissionList = CurrentMissions(*missions, player);
        client.Send<LogicSubmitMissionRep>(reply);
        if (!reply.missionIds.empty() && HasWonAlone(*missions, player)) CloseSoon(server, player.battle.id);
    });
});

}
