/*
 * Rests troops to raise their morale for money, and lets a player study leadership by giving money
 * and the goods of a city. What lasts between requests is in the player's Staff: restsAgainAt and
 * restsWithAllies for the rests, study for the leadership. Checks that cost nothing run before
 * Pay, and the Staff changes once Pay has returned 0. The lists for the client are put together
 * anew from the units in the field at each request, so a reply sent after a change shows that
 * change.
 */
#include "config/tables/officer.h"
#include "protocol/messages/ls/common.h"
#include "protocol/messages/ls/login_limit.h"
#include "protocol/messages/ls/supply.h"
#include "standin/battle/BattleServer.h"
#include "standin/world/Now.h"
#include "standin/world/Refusals.h"

#include <algorithm>

// The spirit of troops, and the study of leadership.

namespace standin {

using namespace qv;
using qvio::Share;

// Paid once for a rest, however many troops take part.
constexpr int32_t Rest = 300;            // money
// Gain is the most that one rest adds to a troop, Most is where its morale ends.
constexpr int32_t Gain = 20, Most = 100; // of morale
// Ten minutes, counted from the last rest that was paid for.
constexpr int64_t RestsEvery = 600'000;  // milliseconds
// Multiplied by the whole minutes of the wait that are still left.
constexpr int32_t PricePerMinute = 5;    // crystals

// The handlers outlive this function, so they hold copies of tell, while gain and isOfUse are
// static and need no capture. By gain, a troop with a morale of 70 gets 20, one with 90 gets 10,
// and one with 100 or more gets 0.
static const BattleFeature morale([](BattleServer& server) {
    // Never more than there can be.
    static const auto gain = [](const Unit& troop) { return std::clamp(Most - troop.state.objAttr.morale, 0, Gain); };
    // Friends rest only when the player wants so.
    static const auto isOfUse = [](const Player& player) {
        // One troop that can still gain is enough. When there is none, neither a rest nor a
        // shorter wait is sold. Whoever isn't a foe counts as a friend here.
        return std::ranges::any_of(player.field.Units(), [&](const Unit& unit) {
            const int64_t owner = unit.state.id.owner;
            const bool isFriends =
                player.staff.restsWithAllies && !player.field.diplomacy.AreFoes(owner, player.roleId);
            return (owner == player.roleId || isFriends) && IsTroop(unit.state) && gain(unit) > 0;
        });
    };
    const auto tell = [&server](Player& player, Peer& client, const MapObjId& city) {
        MoraleListRep::Data reply{.id = city,
                                  .lastTime = std::max<int64_t>(player.staff.restsAgainAt - Now(), 0),
                                  .moraleAutoSwitch = player.staff.restsWithAllies,
                                  ._nums = "1," + std::to_string(Rest)};
        for (const auto& unit : player.field.Units()) {
            // A unit whose weapon type has no row is passed over, because the row gives the id
            // below. Friends are listed even while restsWithAllies is off: the switch decides
            // about resting them, not about showing them.
            const CombatWeaponInfo* weapon = server.weapons.Get(unit.state.objAttr.weaType);
            const bool isOwn = unit.state.id.owner == player.roleId;
            if (!weapon || !IsTroop(unit.state) || player.field.diplomacy.AreFoes(unit.state.id.owner, player.roleId))
                continue;
            (isOwn ? reply.myList : reply.alliesList)
                .push_back(Share(ArmyMoraleBean{.id = unit.state.id,
                                                .weaponType = weapon->id,
                                                ._name = unit.state._name,
                                                ._roleName = unit.state._pName,
                                                .curMorale = unit.state.objAttr.morale,
                                                .morale = gain(unit),
                                                .maxMorale = Most,
                                                .armyLevel = unit.state.level}));
        }
        client.Send<MoraleListRep>(reply);
    };
    server.On<MoraleListReq>(
        [tell](const auto& request, Player& player, Peer& client) { tell(player, client, request.id); });
    server.On<MoraleSwitchReq>([](const auto& request, Player& player, Peer& client) {
        player.staff.restsWithAllies = request.autotoggle;
        client.Send<MoraleSwitchRes>({.id = request.id, .autotoggle = request.autotoggle});
    });
    server.On<AddMoraleReq>([tell](const auto& request, Player& player, Peer& client) {
        Staff& staff = player.staff;
        // Pay stands last because it takes the money: while the wait lasts, or when nobody can
        // gain, the chain ends before it and the player keeps what he has.
        const int32_t refusal = Now() < staff.restsAgainAt ? int32_t{NotNow}
                                : !isOfUse(player)         ? int32_t{MoraleIsFull}
                                                           : Pay(player, {{GT_MONEY, Rest}});
        if (refusal != 0) return Refuse<AddMoraleReq>(client, refusal);
        // A copy, since the request is const and the allies' troops are appended to the list.
        auto troops = request.armyList;
        if (staff.restsWithAllies) troops.insert(troops.end(), request.alliesList.begin(), request.alliesList.end());
        for (const auto& each : troops)
            if (const Unit* troop = player.field.Find(each->id)) player.field.bases.Encourage(each->id, gain(*troop));
        // Has to come before tell, which reads it for the time that is left.
        staff.restsAgainAt = Now() + RestsEvery;
        tell(player, client, request.id);
    });
    server.On<RemoveMoraleTimeReq>([](const auto&, Player& player, Peer& client) {
        const int64_t left = std::max<int64_t>(player.staff.restsAgainAt - Now(), 0);
        // The division drops a minute that has begun: with 9 minutes and 59 seconds left the price
        // is 9 * 5 = 45 crystals.
        const Purse::Goods price{{GT_CRYSTAL, static_cast<int32_t>(left / Minute) * PricePerMinute}};
        const int32_t refusal = isOfUse(player) ? Pay(player, price) : int32_t{MoraleIsFull};
        // Zero lies in the past, so the check in AddMoraleReq lets the next rest through at once.
        if (refusal == 0) player.staff.restsAgainAt = 0;
        client.Send<RemoveMoraleTimeRep>({.retCode = refusal});
    });
});

// Each city pays for a study with its own goods.
static StudyCityInfo Describe(const Player& player, const Unit& city)
{
    // Reads the depot without a check, so whoever calls Describe must have made sure that the city
    // has one. Goods that the depot has no entry for count as 0.
    const auto count = [&](int32_t goods) {
        const auto found = city.depot->goods.find(goods);
        return found == city.depot->goods.end() ? 0.0f : static_cast<float>(found->second);
    };
    return {.id = city.state.id,
            ._name = city.state._name,
            .isCapital = city.state.id == player.side.city,
            .level = city.state.level,
            .steel = count(GT_STEEL),
            .rubber = count(GT_RUBBER),
            .oil = count(GT_OIL)};
}

// The capital comes first.
static std::vector<qvio::Shared<StudyCityInfo>> StudyCitiesOf(const Player& player)
{
    std::vector<qvio::Shared<StudyCityInfo>> cities;
    // The test for a depot keeps out troops and whatever else has no store, and is what Describe
    // relies on.
    for (const Unit& unit : player.field.Units())
        if (unit.depot && unit.state.id.owner == player.roleId) cities.push_back(Share(Describe(player, unit)));
    // Stable, so that the other cities stay in the order of the field. The member pointer is the
    // predicate and is read through each shared pointer.
    std::ranges::stable_partition(cities, &StudyCityInfo::isCapital);
    return cities;
}

// What one learns counts beside what the battle level brings.
static StudyLeaderRep::Data Learnt(const Player& player, const TRoleLevel& roleLevels)
{
    const Staff::Study& study = player.staff.study;
    // The row depends on both the battle and the player's level in it. Without a row the battle
    // level brings 0, and what was studied still counts.
    const RoleLevel* level = roleLevels.Get({player.battle.row.id, player.staff.level});
    StudyLeaderRep::Data told{.battleLeader = level ? level->leaderShip : 0,
                              .studyLeader = study.level,
                              .exp = study.exp,
                              .battleLevel = player.staff.level,
                              .fortune = static_cast<double>(player.staff.money)};
    told.totalLeader = told.battleLeader + study.points;
    return told;
}

// Experience until everything is learnt.
static int32_t LeftToLearn(const Staff::Study& study, const TLeaderShipPointLevel& levels)
{
    // The handler below moves on when exp is greater than what the level asks, not when it is
    // equal, hence the 1. If levels 1 and 2 ask 100 and 200, and 3 is the last, a player in level
    // 1 with 30 has 1 - 30 + 100 + 200 = 271 left. With these he reaches level 3 with 1 over, and
    // then has 0 left.
    int32_t left = 1 - study.exp; // whoever has just filled a level is still in it
    // Ends at the level that has no next one, so what the last row asks isn't added.
    for (int32_t level = study.level; levels.Get(level + 1); level++)
        left += levels.Get(level)->exp;
    return std::max(left, 0);
}

// Both tables are read once and shared with the handlers, which keep them alive after this
// function has returned.
static const BattleFeature study([](BattleServer& server) {
    static constexpr int32_t Worth = 1; // points of experience, for each unit of anything: none is given for nothing
    const auto roleLevels = std::make_shared<const TRoleLevel>(server.content.ReadTable<TRoleLevel>("trole_level"));
    const auto levels = std::make_shared<const TLeaderShipPointLevel>(
        server.content.ReadTable<TLeaderShipPointLevel>("tleader_ship_point_level"));
    server.On<LeaderMaxLimitReq>([roleLevels](const auto&, Player& player, Peer& client) {
        const StudyLeaderRep::Data told = Learnt(player, *roleLevels);
        client.Send<LeaderMaxLimitRep>({.fortuneScale = Worth,
                                        .steelScale = Worth,
                                        .rubberScale = Worth,
                                        .oilScale = Worth,
                                        .totalLeader = told.totalLeader,
                                        .battleLeader = told.battleLeader,
                                        .studyLeader = told.studyLeader,
                                        .exp = told.exp,
                                        .battleLevel = told.battleLevel,
                                        .fortune = told.fortune,
                                        .studyCityList = StudyCitiesOf(player)});
    });
    server.On<StudyLeaderReq>([levels, roleLevels](const auto& request, Player& player, Peer& client) {
        const Unit* city = player.field.Find(request.id);
        // The depot is checked here because Describe reads it a line later.
        if (!city || !city->depot || request.id.owner != player.roleId) return Refuse<StudyLeaderReq>(client, NotNow);
        const StudyCityInfo stock = Describe(player, *city);
        // Looks at the goods of this one city. Money isn't compared here; a lack of it shows in
        // what Pay returns.
        if (request.steel > stock.steel || request.rubber > stock.rubber || request.oil > stock.oil)
            return Refuse<StudyLeaderReq>(client, LackGoods);
        Staff::Study& study = player.staff.study;
        // Nothing is taken that teaches nothing.
        const int32_t left = LeftToLearn(study, *levels) / Worth;
        Purse::Goods given;
        int32_t sum = 0;
        // Each kind gets what the ones before it have left over, money first. With 100 left to
        // learn, 60 of money, 70 of steel and 10 of oil become 60, 40 and 0, so sum can't pass
        // left.
        for (const auto& [id, count] : {std::pair(GT_MONEY, request.fortune),
                                        {GT_STEEL, request.steel},
                                        {GT_RUBBER, request.rubber},
                                        {GT_OIL, request.oil}})
            sum += given[id] = std::min(static_cast<int32_t>(count), left - sum);
        // Before the study changes, so that a refusal leaves it as it was.
        if (const int32_t refusal = Pay(player, given, request.id)) return Refuse<StudyLeaderReq>(client, refusal);
        study.exp += sum * Worth;
        // What is over goes on into the next level: 150 in a level that asks 100 becomes 50 in the
        // one after it. The comparison must stay the same as in LeftToLearn, or the two would
        // disagree on when everything is learnt.
        for (; levels->Get(study.level + 1) && study.exp > levels->Get(study.level)->exp; study.level++)
            study.exp -= levels->Get(study.level)->exp;
        // Replaced, not added to: the row has the points for the whole level.
        study.points = levels->Get(study.level)->lSP;
        StudyLeaderRep::Data reply = Learnt(player, *roleLevels);
        // Described again, because stock was taken before the payment.
        reply.studyCity = Describe(player, *city);
        client.Send<StudyLeaderRep>(reply);
    });
});

}
