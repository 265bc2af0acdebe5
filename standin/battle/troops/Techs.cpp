#include "standin/battle/Techs.h"
#include "config/tables/Lists.h"
#include "config/tables/skill.h"
#include "config/tables/tech.h"
#include "protocol/messages/common/protocol.h"
#include "protocol/messages/ls/battletechtrees.h"
#include "standin/goods/TechChoice.h"
#include "standin/world/Feature.h"

#include <algorithm>

// What roles research on battlefields, and the skills that it gives to their units.

namespace standin {

using namespace qv;
using qvio::Share;

namespace {

constexpr int32_t SecondLab = 20, QuickResearch = 2; // crystals

struct Lab {
    int32_t tech = 0;
    int64_t end = 0;
};

struct BattleResearch {
    std::map<int32_t, int32_t> techs; // researched
    Lab labs[2];
    bool hasSecondLab = false;
    std::map<int32_t, std::map<int32_t, int64_t>> readyAt; // skills, by unit
};

struct Tables {
    TBattleTechTreesInfo techs;
    TBattleTechTreesCost costs;
    TSkillWeapon skills;
};

BattleResearch& Settle(Role& role)
{
    BattleResearch& research = role.Kept<BattleResearch>();
    for (Lab& lab : research.labs)
        if (lab.tech > 0 && lab.end <= Now()) research.techs[std::exchange(lab, {}).tech] = 1;
    return research;
}

void Tell(Role& role, const Tables& tables, Peer& client)
{
    const BattleResearch& research = Settle(role);
    BattleTechTreesRep::Data reply{.lable1 = research.labs[0].tech,
                                   .time1 = std::max<int64_t>(0, research.labs[0].end - Now()),
                                   .lable2 = research.labs[1].tech,
                                   .time2 = std::max<int64_t>(0, research.labs[1].end - Now()),
                                   .hasSecondTree = research.hasSecondLab,
                                   .openSlot = SecondLab,
                                   .lableCrystal1 = QuickResearch,
                                   .lableCrystal2 = QuickResearch,
                                   .lobbyTechTreeType = role.Kept<TechChoice>().tree};
    for (const auto& [tech, one] : research.techs) {
        reply.battleTechTreesMap[tech] = one;
        reply.battleTechBranchMap[tables.techs.Get(tech)->branch]++;
    }
    client.Send<BattleTechTreesRep>(reply);
}

bool Pay(World& world, Role& role, Peer& client, const BattleTechTreesCost& cost, int32_t costType)
{
    if (costType == 0) return role.purse.Pay({{GT_CRYSTAL, cost.costCrystal}});
    Purse::Goods goods;
    for (const auto& [id, count] : config::ReadGoods(cost.costGoods(), '|', ','))
        goods[id] += count;
    const auto& stock = world.Kept<CityStock>();
    return stock.pay && stock.pay(client, goods);
}

}

int32_t CountResearched(Role& role)
{
    return static_cast<int32_t>(Settle(role).techs.size());
}

static const Feature battleTechs([](World& world) {
    const auto tables =
        std::make_shared<const Tables>(Tables{world.content.ReadTable<TBattleTechTreesInfo>("tbattle_tech_trees_info"),
                                              world.content.ReadTable<TBattleTechTreesCost>("tbattle_tech_trees_cost"),
                                              world.content.ReadTable<TSkillWeapon>("tskill_weapon")});
    world.On<SelectBattleTechTreesReq>(
        [tables](const auto&, Role& role, Peer& client) { Tell(role, *tables, client); });
    world.On<UnlockBattleTechTreesReq>([tables, &world](const auto& request, Role& role, Peer& client) {
        BattleResearch& research = role.Kept<BattleResearch>();
        const BattleTechTreesCost* cost = tables->costs.Get(request.id);
        Lab* lab = research.labs[0].tech < 1 ? &research.labs[0] : research.hasSecondLab ? &research.labs[1] : nullptr;
        const bool isPossible = cost && lab && lab->tech < 1 && !research.techs.contains(request.id);
        if (isPossible && Pay(world, role, client, *cost, request.costType))
            *lab = {request.id, Now() + cost->costTime * 1000};
        Tell(role, *tables, client);
    });
    world.On<QuickBattleTechTreesReq>([tables](const auto& request, Role& role, Peer& client) {
        const auto lab = std::ranges::find(role.Kept<BattleResearch>().labs, request.id, &Lab::tech);
        if (request.id > 0 && lab != std::end(role.Kept<BattleResearch>().labs) &&
            role.purse.Pay({{GT_CRYSTAL, QuickResearch}}))
            lab->end = Now();
        Tell(role, *tables, client);
    });
    world.On<OpenSecondLableReq>([tables](const auto&, Role& role, Peer& client) {
        BattleResearch& research = role.Kept<BattleResearch>();
        if (!research.hasSecondLab) research.hasSecondLab = role.purse.Pay({{GT_CRYSTAL, SecondLab}});
        Tell(role, *tables, client);
    });

    world.On<ArmySkillReq>([](const auto&, Role& role, Peer& client) {
        ArmySkillRep::Data reply;
        for (const auto& [unit, skills] : role.Kept<BattleResearch>().readyAt) {
            SkillMapBean left;
            for (const auto& [skill, ready] : skills)
                if (ready > Now()) left.skilMap[skill] = ready - Now();
            reply.armys[unit] = Share(left);
        }
        client.Send<ArmySkillRep>(reply);
    });
    world.On<UserSkillReq>([tables](const auto& request, Role& role, Peer& client) {
        const SkillWeapon* skill = tables->skills.Get(request.skillId);
        int64_t& ready = role.Kept<BattleResearch>().readyAt[request.instanceId][request.skillId];
        if (!skill) return;
        if (ready <= Now()) ready = Now() + skill->intervalTime * 1000;
        client.Send<UserSkillRep>({.instanceId = request.instanceId, .skillMap = {{skill->id, ready - Now()}}});
    });
});

}
