/*
 * Lets players research technologies during a battle, in one lab or two, and turns what is
 * finished into stronger units. No timer ends a research: a lab holds only a technology and its
 * end, and Settle moves what is due into the researched ones whenever the state is read for a
 * reply, a count or a strength. Requests pay first, then change the record of the player, then
 * send the whole state through Tell. The hooks for equipping and for each second work out
 * strengths from the same record, which also holds the cooldowns of skills.
 */
#include "standin/battle/Techs.h"
#include "config/tables/Lists.h"
#include "config/tables/skill.h"
#include "config/tables/tech.h"
#include "protocol/messages/common/protocol.h"
#include "protocol/messages/ls/battletechtrees.h"
#include "standin/battle/BattleServer.h"
#include "standin/world/Refusals.h"

#include <algorithm>

// What roles research on battlefields, and the skills that it gives to their units.

namespace standin {

using namespace qv;
using qvio::Share;

namespace {

constexpr int32_t SecondLab = 20, QuickResearch = 2; // crystals
constexpr float SkillHelps = 10;                     // seconds

// The lab is free while tech is 0. The end is a moment on the clock of Now(), not a duration.
struct Lab {
    int32_t tech = 0;
    int64_t end = 0;
};

// One for each player. The value in techs is always 1: the map serves as a set, in the form that
// the reply wants. Technologies are only ever added, so a size other than told means that there is
// news.
struct BattleResearch {
    std::map<int32_t, int32_t> techs; // researched
    size_t told = 0;                  // of these
    Lab labs[2];
    bool hasSecondLab = false;
    std::map<int32_t, std::map<int32_t, int64_t>> readyAt; // skills, by unit
};

struct Tables {
    TBattleTechTreesInfo techs;
    TBattleTechTreesCost costs;
    TBattleTechTreesLevel levels;
    TSkillWeapon skills;
    TTechTreesInfo trees; // of the lobby
};

// Whoever reads techs or shows the labs has to come through here, or he misses what has ended
// since. The exchange takes the technology and frees the lab in one step: with {7, 5000} at 5000,
// technology 7 is researched and the lab is {0, 0} again.
BattleResearch& Settle(Player& player)
{
    BattleResearch& research = player.Kept<BattleResearch>();
    for (Lab& lab : research.labs)
        if (lab.tech > 0 && lab.end <= Now()) research.techs[std::exchange(lab, {}).tech] = 1;
    return research;
}

void Tell(Player& player, const Tables& tables, Peer& client)
{
    BattleResearch& research = Settle(player);
    // A free lab has the end 0, which less Now() would be far below zero; the floor makes it 0.
    BattleTechTreesRep::Data reply{.lable1 = research.labs[0].tech,
                                   .time1 = std::max<int64_t>(0, research.labs[0].end - Now()),
                                   .lable2 = research.labs[1].tech,
                                   .time2 = std::max<int64_t>(0, research.labs[1].end - Now()),
                                   .hasSecondTree = research.hasSecondLab,
                                   .openSlot = SecondLab,
                                   .lableCrystal1 = QuickResearch,
                                   .lableCrystal2 = QuickResearch,
                                   .lobbyTechTreeType = TreeOf(player, tables.trees)};
    // The second map counts by branch: three researched technologies of branch 2 give 2 the value
    // 3.
    for (const auto& [tech, one] : research.techs) {
        reply.battleTechTreesMap[tech] = one;
        reply.battleTechBranchMap[tables.techs.Get(tech)->branch]++;
    }
    // Without this, TellFinished would send the same state again every second.
    research.told = research.techs.size();
    client.Send<BattleTechTreesRep>(reply);
}

// Units can use a new skill at once, also when nobody looks at the research.
void TellFinished(Player& player, const Tables& tables)
{
    const BattleResearch& research = Settle(player);
    // While he has no client, told stays behind, so the news goes out once he has one again.
    const auto client = player.connection.lock();
    if (client && research.techs.size() != research.told) Tell(player, tables, *client);
}

// All that gives no skill makes its units better by as much as it promises.
Levels::Strength StrengthOf(Player& player, int32_t weapon, const Tables& tables)
{
    constexpr float Promised = 1.05f;
    Levels::Strength strength;
    for (const auto& [tech, one] : Settle(player).techs) {
        const BattleTechTreesLevel& brings = *tables.levels.Get(tech);
        const auto weapons = config::ReadInts(brings.weaponType(), ',');
        // Technologies with a skill are left out here, as are those whose list, such as "1,5,9",
        // does not name this weapon.
        if (brings.skillId == 0 && std::ranges::find(weapons, weapon) != weapons.end())
            strength *= StrengthBy(tables.techs.Get(tech)->icon(), Promised);
    }
    return strength;
}

// Sends the time left, not the moment, so the client needs no common clock. A unit whose skills
// are all ready again is still listed, with an empty map.
void TellCooldowns(Player& player, Peer& client)
{
    ArmySkillRep::Data reply;
    for (const auto& [unit, skills] : player.Kept<BattleResearch>().readyAt) {
        SkillMapBean left;
        for (const auto& [skill, ready] : skills)
            if (ready > Now()) left.skilMap[skill] = ready - Now();
        reply.armys[unit] = Share(left);
    }
    client.Send<ArmySkillRep>(reply);
}

// The client has two ways to pay.
Purse::Goods PriceOf(const BattleTechTreesCost& cost, int32_t costType)
{
    // Any type but 0 pays in goods. An id that is named twice is added up: 5,10 and 5,20 ask for
    // 30 of 5.
    if (costType == 0) return {{GT_CRYSTAL, cost.costCrystal}};
    Purse::Goods goods;
    for (const auto& [id, count] : config::ReadGoods(cost.costGoods(), '|', ','))
        goods[id] += count;
    return goods;
}

}

int32_t CountResearched(Player& player)
{
    return static_cast<int32_t>(Settle(player).techs.size());
}

static const BattleFeature battleTechs([](BattleServer& server) {
    const auto tables = std::make_shared<const Tables>(
        Tables{server.content.ReadTable<TBattleTechTreesInfo>("tbattle_tech_trees_info"),
               server.content.ReadTable<TBattleTechTreesCost>("tbattle_tech_trees_cost"),
               server.content.ReadTable<TBattleTechTreesLevel>("tbattle_tech_trees_level"),
               server.content.ReadTable<TSkillWeapon>("tskill_weapon"),
               server.content.ReadTable<TTechTreesInfo>("ttech_trees_info")});
    server.OnEquip(
        [tables](Player& player, const CombatWeaponInfo& weapon) { return StrengthOf(player, weapon.id, *tables); });
    // The city gets its strength from here, under an id of its own, with the same rules as a
    // weapon. What is passed is the full product of all technologies, not the change since the
    // last second.
    server.EachSecond([tables](Player& player) {
        TellFinished(player, *tables);
        player.field.Improve(player.side, Weapon::City, StrengthOf(player, Weapon::City, *tables));
    });
    // Whoever comes into the battle asks for what is researched, and for nothing else about skills.
    server.On<SelectBattleTechTreesReq>([tables](const auto&, Player& player, Peer& client) {
        Tell(player, *tables, client);
        TellCooldowns(player, client);
    });
    server.On<UnlockBattleTechTreesReq>([tables](const auto& request, Player& player, Peer& client) {
        BattleResearch& research = player.Kept<BattleResearch>();
        const BattleTechTreesCost* cost = tables->costs.Get(request.id);
        // The first lab goes before the second, which may be busy as well; hence the test of
        // lab->tech below.
        Lab* lab = research.labs[0].tech < 1 ? &research.labs[0] : research.hasSecondLab ? &research.labs[1] : nullptr;
        const bool isPossible = cost && lab && lab->tech < 1 && !research.techs.contains(request.id);
        // Pay is reached only if the research can start, so a refused request costs nothing. With
        // a costTime of 30, the lab ends 30000 after Now().
        const int32_t refusal = isPossible ? Pay(player, PriceOf(*cost, request.costType)) : int32_t{NotUsable};
        if (refusal != 0) return Refuse<UnlockBattleTechTreesReq>(client, refusal);
        *lab = {request.id, Now() + cost->costTime * 1000};
        Tell(player, *tables, client);
    });
    server.On<QuickBattleTechTreesReq>([tables](const auto& request, Player& player, Peer& client) {
        const auto lab = std::ranges::find(player.Kept<BattleResearch>().labs, request.id, &Lab::tech);
        // Free labs hold 0, so a request for 0 would find one of them and pay for nothing.
        const bool isPossible = request.id > 0 && lab != std::end(player.Kept<BattleResearch>().labs);
        const int32_t refusal = isPossible ? Pay(player, {{GT_CRYSTAL, QuickResearch}}) : int32_t{NotUsable};
        if (refusal != 0) return Refuse<QuickBattleTechTreesReq>(client, refusal);
        // The lab is not emptied here: Tell settles first, finds the end reached and reports the
        // technology as researched in the same reply.
        lab->end = Now();
        Tell(player, *tables, client);
    });
    server.On<OpenSecondLableReq>([tables](const auto&, Player& player, Peer& client) {
        BattleResearch& research = player.Kept<BattleResearch>();
        const int32_t refusal = research.hasSecondLab ? int32_t{NotUsable} : Pay(player, {{GT_CRYSTAL, SecondLab}});
        if (refusal != 0) return Refuse<OpenSecondLableReq>(client, refusal);
        research.hasSecondLab = true;
        Tell(player, *tables, client);
    });

    server.On<ArmySkillReq>([](const auto&, Player& player, Peer& client) { TellCooldowns(player, client); });
    server.On<UserSkillReq>([tables](const auto& request, Player& player, Peer& client) {
        const SkillWeapon* skill = tables->skills.Get(request.skillId);
        // A new entry starts at 0, so the first use is never held up.
        int64_t& ready = player.Kept<BattleResearch>().readyAt[request.instanceId][request.skillId];
        if (!skill) return;
        // During the cooldown nothing happens, but the client still hears how long it lasts. With
        // an intervalTime of 60, the first use answers 60000, and another one 20000 later answers
        // 40000 and helps nobody.
        if (ready <= Now()) {
            ready = Now() + skill->intervalTime * 1000;
            player.field.Help({player.roleId, request.instanceId}, SkillHelps);
        }
        client.Send<UserSkillRep>({.instanceId = request.instanceId, .skillMap = {{skill->id, ready - Now()}}});
    });
});
}
