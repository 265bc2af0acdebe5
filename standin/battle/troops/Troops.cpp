/*
 * Answers the client's army lists from the troops that a player has on the field, and keeps the
 * groups into which he sorts them. The groups are stored by army id with his staff, and the lists
 * look them up anew for each request.
 */
#include "protocol/messages/ls/globallist_army.h"
#include "standin/battle/BattleServer.h"
#include "standin/battle/Reports.h"

namespace standin {

using namespace qv;
using qvio::Share;

static const BattleFeature troops([](BattleServer& server) {
    // An army that was never put into a group counts as NoGroup.
    static const auto groupOf = [](const Player& player, const GroupArmy& army) {
        const int32_t* group = player.staff.groups.Get(army.id);
        return group ? *group : ArmyGroup::NoGroup;
    };
    server.On<ArmyListGroupListReq>([](const auto&, Player& player, Peer& client) {
        ArmyListGroupListRes::Data reply;
        // The records go in by rising id, because the count below uses the group as an index.
        for (int32_t id = ArmyGroup::NoGroup; id <= ArmyGroup::Group5; ++id)
            reply.groups.push_back(Share(ArmyGroup{.id = id}));
        for (const auto& army : Troops(player.field, player.roleId))
            ++reply.groups[groupOf(player, *army)]->armynum;
        client.Send<ArmyListGroupListRes>(reply);
    });
    server.On<ArmyListGroupArmyListReq>([](const auto& request, Player& player, Peer& client) {
        ArmyListGroupArmyListRes::Data reply{.id = request.id, .armies = Troops(player.field, player.roleId)};
        // An id below NoGroup asks for no single group and gets all his troops.
        if (request.id >= ArmyGroup::NoGroup)
            std::erase_if(reply.armies, [&](const auto& army) { return groupOf(player, *army) != request.id; });
        client.Send<ArmyListGroupArmyListRes>(reply);
    });
    server.On<ArmyListArmyToGroupReq>([](const auto& request, Player& player, Peer& client) {
        // The clamp keeps each stored group among the records that the first list creates; a
        // larger one would index past them.
        player.staff.groups[request.id] = std::clamp<int32_t>(request.group, ArmyGroup::NoGroup, ArmyGroup::Group5);
        client.Send<ArmyListArmyToGroupRes>({.id = request.id, .group = request.group});
    });
});

}
