#include "protocol/messages/ls/bubble.h"
#include "standin/battle/BattleServer.h"
#include "standin/battle/Techs.h"
#include "standin/goods/TechTrees.h"

#include <cstdlib>
#include <map>
#include <optional>
#include <string>

// The tree of the lobby with which a player fights, and what it gives his troops.

namespace standin {

using namespace qv;

namespace {

// In this battle, whatever he learns meanwhile.
struct Talents {
    std::optional<int32_t> tree;
    bool isOwnChoice = false;
};

// In gems. Whoever was given his tree, or has paid for another one, chooses for nothing.
int32_t PriceOfAnother(Player& player)
{
    return player.Kept<Talents>().isOwnChoice ? 50 : 0;
}

// That the role has chosen; 0: none.
struct LastTree {
    int32_t tree = 0;
};

struct TalentTables {
    TTechTreesInfo trees;
    TTechTreesLevel levels;
};

bool IsFor(int32_t tree, const CombatWeaponInfo& weapon)
{
    enum { Tank = 3, Gun = 4, FirstAircraft = 101, LastAircraft = 199 }; // army types
    const int32_t type = weapon.armyType;
    return tree == Airmen ? type >= FirstAircraft && type <= LastAircraft : type == (tree == Tankers ? Tank : Gun);
}

// One level of a technology promises "+2%".
float FactorOf(const TechTreesLevel& level)
{
    return 1 + std::strtof(level.note().c_str(), nullptr) / 100;
}
}

Levels::Strength StrengthBy(const std::string& icon, float factor)
{
    static const std::map<std::string, float Levels::Strength::*> improved{
        {"tree_attack", &Levels::Strength::attack}, {"tree_defence", &Levels::Strength::defence},
        {"tree_speed", &Levels::Strength::speed},   {"tree_supply", &Levels::Strength::endurance},
        {"tree_sight", &Levels::Strength::sight},   {"tree_repair", &Levels::Strength::repair}};
    Levels::Strength strength;
    if (const auto what = improved.find(icon); what != improved.end()) strength.*what->second = factor;
    return strength;
}

// He begins with the one that he has chosen last, or else knows best. So nobody has to be asked, and the screen stays
// free.
int32_t& TreeOf(Player& player, const TTechTreesInfo& trees)
{
    std::optional<int32_t>& tree = player.Kept<Talents>().tree;
    const int32_t last = player.role.Kept<LastTree>().tree;
    if (!tree) tree = last > 0 ? last : BestTreeOf(player.role, trees);
    return *tree;
}

static const BattleFeature talents([](BattleServer& server) {
    const auto tables = std::make_shared<const TalentTables>(
        TalentTables{server.content.ReadTable<TTechTreesInfo>("ttech_trees_info"),
                     server.content.ReadTable<TTechTreesLevel>("ttech_trees_level")});
    server.OnEquip([tables](Player& player, const CombatWeaponInfo& weapon) {
        Levels::Strength strength;
        const int32_t tree = TreeOf(player, tables->trees);
        if (!IsFor(tree, weapon)) return strength;
        for (const auto& [tech, level] : TechLevelsOf(player.role)) {
            const TechTreesInfo& row = *tables->trees.Get(tech);
            const TechTreesLevel* reached = tables->levels.Get(tech, level);
            if (row.type == tree && reached) strength *= StrengthBy(row.icon(), FactorOf(*reached));
        }
        return strength;
    });
    // The client asks as soon as it is in a battle.
    server.On<ChooseTechTreesDiamondReq>([tables](const auto&, Player& player, Peer& client) {
        client.Send<ChooseTechTreesDiamondRep>(
            {.diamond = PriceOfAnother(player), .type = TreeOf(player, tables->trees)});
    });
    server.On<SyncTechTreesReq>([tables](const auto& request, Player& player, Peer& client) {
        player.role.Kept<LastTree>().tree = TreeOf(player, tables->trees) = request.type;
        player.Kept<Talents>().isOwnChoice = true;
        client.Send<SyncTechTreesRep>({.type = request.type});
    });
    server.On<ChooseTechTreesReq>([](const auto&, Player& player, Peer& client) {
        const int32_t refusal = Pay(player, {{GT_DIAMOND, PriceOfAnother(player)}});
        // He may leave without another one: then he keeps this one, and has paid for the next.
        if (refusal == 0) player.Kept<Talents>().isOwnChoice = false;
        client.Send<ChooseTechTreesRep>({.code = refusal});
    });
});
}
