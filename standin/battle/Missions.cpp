/*
 * Follows the missions of a battlefield for each player: what is asked now, how far he is, and
 * what he gets for it. Count records deeds, Progress reads them or looks at the field, and
 * Describe makes a mission's state from that. Each second the player is told if something changed,
 * and the battle is brought to its end once the goals are reached. Rewards are given on request,
 * or when the battle closes.
 */
#include "config/tables/mission.h"
#include "protocol/messages/ls/giftPackage.h"
#include "protocol/messages/ls/mission.h"
#include "standin/battle/BattleServer.h"
#include "standin/battle/Reports.h"
#include "standin/battle/Techs.h"
#include "standin/world/Battles.h"
#include "standin/world/Pace.h"
#include "standin/world/TextAbout.h"

#include <algorithm>
#include <functional>

// One goal after the other, and beside them whatever else the battlefield asks for.

namespace standin {

using namespace qv;
using qvio::Share;
using qvio::Shared;

constexpr int32_t OnTheWay = 1;                // Mission.isGoal: one after the other
constexpr int8_t Unfinished = 0, ToSubmit = 1; // states of a mission
constexpr int64_t WaitsForClaims = Minute;     // when all goals are reached, and for what the player still wants here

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

// Can be more than is needed. Most goals count what has been done, some look at what is there.
static int32_t Progress(Player& player, const Goal& goal)
{
    const auto count = [&player](const Fits& fits) { return Count(player.field, player.roleId, fits); };
    switch (goal.kind) {
    case DeedKind::BuildingLevelUp:
        return count([&goal](const EnterAttr& object) {
            // A higher level also fulfils the goal, so building on doesn't undo it.
            return object.objAttr.weaType == goal.what && object.level >= goal.number;
        });
    case DeedKind::OccupySpecified:
        // A yes or no that becomes 1 or 0.
        return player.field.land.HoldsCitadel(player.side);
    case DeedKind::HaveArmyType:
        return count([&goal](const EnterAttr& object) { return object.objAttr.orgType == goal.what; });
    case DeedKind::HaveArmyNavyAir:
        return count(IsA(goal.what));
    case DeedKind::HaveSpecifyBuild:
        return count([&goal](const EnterAttr& object) {
            // What is still being built doesn't count yet.
            return object.objAttr.weaType == goal.what && !Has(object, MapObjState::Buiding);
        });
    case DeedKind::ProtectDistrict:
        // Full minutes since the battle began: 150,000 milliseconds give 2.
        return static_cast<int32_t>((Now() - player.battle.start) / 60'000);
    case DeedKind::TechUnlock:
        return CountResearched(player);
    default:
        // Deeds that were added up by the Count for players below.
        return player.staff.done.Of(goal.kind, goal.What());
    }
}

// Starts from ToSubmit, and any goal that falls short turns it to Unfinished. It only reads, so
// SubmitAll and HasReachedAll can ask about missions without marking them as reached.
static LogicMissionData Describe(Player& player, const Mission& mission)
{
    LogicMissionData data{.id = mission.id, .state = ToSubmit};
    // Once reached, a mission stays so, even if a building that counted for it is lost later.
    const bool wasReached = player.staff.reached.contains(mission.id);
    const auto tell = [&](const Goal& goal, int32_t& progress) {
        // A mission can have fewer than three goals; the empty ones must not hold it up.
        if (goal.kind <= DeedKind::None) return;
        // Seven of five needed show as 5, so a surplus never reaches the client.
        progress = wasReached ? goal.Times() : std::clamp(Progress(player, goal), 0, goal.Times());
        if (progress < goal.Times()) data.state = Unfinished;
    };
    tell({DeedKind{mission.tOne}, mission.tOnePOne, mission.tOnePTwo}, data.progress1);
    tell({DeedKind{mission.tTwo}, mission.tTwoPOne, mission.tTwoPTwo}, data.progress2);
    tell({DeedKind{mission.tThree}, mission.tThreePOne, mission.tThreePTwo}, data.progress3);
    return data;
}

static LogicMissionData Tell(Player& player, const Mission& mission)
{
    const LogicMissionData data = Describe(player, mission);
    // The place where a mission is marked as reached. It happens only to missions that are listed
    // for the player, not to goals whose turn hasn't come.
    if (data.state == ToSubmit) player.staff.reached.insert(mission.id);
    return data;
}

static std::vector<Shared<LogicMissionData>> CurrentMissions(const TMission& missions, Player& player)
{
    std::vector<Shared<LogicMissionData>> list;
    bool hasGoal = false;
    for (const Mission& mission : missions._data) {
        if (mission.battleId != player.battle.row.id || player.staff.submitted.contains(mission.id)) continue;
        // The first open goal in the table's order passes and sets hasGoal; later ones are left
        // out until it is submitted. Missions that aren't goals skip this test.
        if (mission.isGoal == OnTheWay && std::exchange(hasGoal, true)) continue;
        list.push_back(Share(Tell(player, mission)));
    }
    return list;
}

// Says only that something was reached: the client then asks for the missions.
static void TellOfProgress(const TMission& missions, Player& player)
{
    std::vector<int32_t> progress;
    // Four numbers for each mission, the id among them, so that a mission which comes or goes is
    // noticed as well as a step forward.
    for (const auto& mission : CurrentMissions(missions, player))
        progress.insert(progress.end(), {mission->id, mission->progress1, mission->progress2, mission->progress3});
    // Keeps the new numbers and compares the former ones, so the client hears of each change once,
    // not every second.
    if (std::exchange(player.staff.progress, progress) == progress) return;
    player.Tell<LogicMissionCanSubmitRep>({});
}

static float FromFront(const Player& player, const Unit& unit)
{
    return Distance(unit.state.curpos, player.side.front);
}

// Null if no foe fits. Units with house set are passed over, and of two equally near ones the
// earlier stays.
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
    // Only the first of the three goals decides on the place.
    switch (DeedKind{mission.tOne}) {
    case DeedKind::ProtectDistrict:
        return player.field.Find(player.side.city);
    case DeedKind::OccupySpecified:
        return player.field.land.Citadel();
    case DeedKind::Occupy:
        return FoeNearestToFront(player, IsA(mission.tOnePOne));
    case DeedKind::KillArmy: {
        const auto* troop = FoeNearestToFront(
            player, [](const EnterAttr& object) { return IsTroop(object) && BranchOf(object) == Branch::Land; });
        // Far away one sees their cities alone.
        return troop && FromFront(player, *troop) < InSight ? troop : FoeNearestToFront(player, IsA(Weapon::City));
    }
    default:
        return nullptr;
    }
}

static void Submit(Player& player, const Mission& mission)
{
    // From here on CurrentMissions and SubmitAll leave the mission out, which keeps its reward
    // from being given twice. The state isn't checked here: callers must have done so.
    player.staff.submitted.insert(mission.id);
    Give(player, {{mission.rewardId1, mission.rewardNum1}, {mission.rewardId2, mission.rewardNum2}});
}

// Also goals that were reached before their turn.
static void SubmitAll(const TMission& missions, Player& player)
{
    for (const Mission& mission : missions._data)
        if (mission.battleId == player.battle.row.id && !player.staff.submitted.contains(mission.id) &&
            Describe(player, mission).state == ToSubmit)
            Submit(player, mission);
}

// Whoever plays alone has won then, though their rewards may still wait to be claimed.
static bool HasReachedAll(const TMission& missions, Player& player)
{
    // Missions of other battlefields, and those that aren't goals, don't hold up the victory. Of
    // the rest, each must be submitted or ready for it, also those whose turn hasn't come.
    return player.battle.row.id == Battles::FirstBattlefield &&
           std::ranges::all_of(missions._data, [&player](const Mission& mission) {
               return mission.battleId != player.battle.row.id || mission.isGoal != OnTheWay ||
                      player.staff.submitted.contains(mission.id) || Describe(player, mission).state == ToSubmit;
           });
}

static void EndSoon(Player& player, int32_t pace)
{
    // Also keeps the check each second from coming here again and repeating the message.
    player.battle.isWon = true;
    // Can only bring the end nearer: if less time is left than the wait, the end stays. At a pace
    // of 4 the wait is a quarter as long.
    player.battle.end = std::min(player.battle.end, Now() + WaitsForClaims / pace);
    if (const auto client = player.connection.lock()) TellRank(player, *client);         // for the clock of his screen
    player.Tell<LogicConditionMarqueeRes>({._marquee = TextAbout("1", "##RIVER_ENDS")}); // which doesn't say why
}

// Writes each deed down twice: in staff.done, from which Progress reads, and in the Deeds kept
// with the role.
void Count(Player& player, DeedKind kind, int32_t what, int32_t times)
{
    player.staff.done.Add(player.battle.row.id, kind, what, times);
    player.role.Kept<Deeds>().Count(kind, what, times, player.battle.row.id);
}

static const BattleFeature goals([](BattleServer& server) {
    // Shared by the handlers below, which each hold on to it, so the table is read once and
    // outlives this function.
    const auto missions = std::make_shared<const TMission>(server.content.ReadTable<TMission>("tmission"));
    server.EachSecond([&server, missions](Player& player) {
        // Comes first, as it marks listed missions as reached before HasReachedAll looks at them.
        TellOfProgress(*missions, player);
        if (!player.battle.isWon && HasReachedAll(*missions, player)) EndSoon(player, server.world.Kept<Pace>().times);
    });
    server.On<LogicSynMissionDataReq>([missions](const auto&, Player& player, Peer& client) {
        LogicSynMissionDataRep::Data reply{.curMissionList = CurrentMissions(*missions, player), .expRate = 1};
        // Missions without a place get no entry in paramMap.
        for (const auto& each : reply.curMissionList)
            if (const auto* place = PlaceOf(player, *missions->Get(each->id)))
                reply.paramMap[each->id] =
                    Share(ParamListBean{.paramBeans = {Share(ParamBean{.index = 0,
                                                                       ._name = place->state._name,
                                                                       .mapObjId = place->state.id,
                                                                       .point = place->state.curpos})}});
        client.Send<LogicSynMissionDataRep>(reply);
    });
    server.On<LogicSubmitMissionReq>([missions](const auto& request, Player& player, Peer& client) {
        LogicSubmitMissionRep::Data reply;
        // The list is made before anything is submitted, so a goal whose turn comes through this
        // request can't be claimed by it. It appears in the second list below.
        for (const auto& each : CurrentMissions(*missions, player)) {
            if (each->state == Unfinished || std::ranges::count(request.missionIds, each->id) == 0) continue;
            Submit(player, *missions->Get(each->id));
            reply.missionIds.push_back(each->id);
        }
        reply.curMainMissionList = CurrentMissions(*missions, player);
        client.Send<LogicSubmitMissionRep>(reply);
    });
    // Rewards that nobody claimed are still given when the battle closes.
    server.OnClose([missions](Player& player) { SubmitAll(*missions, player); });
});

}
