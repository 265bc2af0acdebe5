#include "protocol/messages/ls/bubble.h"
#include "standin/battle/BattleServer.h"
#include "standin/battle/Techs.h"
#include "standin/goods/TechTrees.h"

#include <optional>

// The tree of the lobby with which a player fights.

namespace standin {

using namespace qv;

namespace {

constexpr int32_t AnotherTree = 50; // gems

// In this battle, whatever he learns meanwhile.
struct Talents {
    std::optional<int32_t> tree;
};

// That the role has chosen; 0: none.
struct LastTree {
    int32_t tree = 0;
};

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
    const auto trees =
        std::make_shared<const TTechTreesInfo>(server.content.ReadTable<TTechTreesInfo>("ttech_trees_info"));
    // The client asks as soon as it is in a battle.
    server.On<ChooseTechTreesDiamondReq>([trees](const auto&, Player& player, Peer& client) {
        client.Send<ChooseTechTreesDiamondRep>({.diamond = AnotherTree, .type = TreeOf(player, *trees)});
    });
    server.On<SyncTechTreesReq>([trees](const auto& request, Player& player, Peer& client) {
        player.role.Kept<LastTree>().tree = TreeOf(player, *trees) = request.type;
        client.Send<SyncTechTreesRep>({.type = request.type});
    });
    server.On<ChooseTechTreesReq>([trees](const auto&, Player& player, Peer& client) {
        const int32_t refusal = Pay(player, {{GT_DIAMOND, AnotherTree}});
        if (refusal == 0) TreeOf(player, *trees) = 0;
        client.Send<ChooseTechTreesRep>({.code = refusal});
    });
});

}
