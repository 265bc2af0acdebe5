#include "protocol/messages/lobby/battle.h"
#include "protocol/messages/lobby/push.h"
#include "protocol/messages/ls/relation.h"
#include "standin/battle/BattleServer.h"
#include "standin/lobby/Battles.h"
#include "standin/lobby/Lobby.h"
#include "standin/world/Inbox.h"

#include <fmt/format.h>

// The enemy would rather not fight: he asks by way of the lobby, and the battle hears what the player says.

namespace standin {

using namespace qv;
using qvio::Share;

constexpr int32_t RelationRequest = 60; // kind of a push message

struct Proposal {
    bool isAnswered = false;
};

void Lobby::AnswerMessages(Answers& answers)
{
    answers.On<LobbyPushInfoReq>([this](const LobbyPushInfoReq::Data& request, Peer& client) {
        LobbyPushInfoRep::Data reply{.lobbyPushInfoList = world.Make(request.roleId).Kept<Inbox>().messages};
        const RoleBattles& battles = BattlesOf(request.roleId);
        if (!world.Make(request.roleId).Kept<Proposal>().isAnswered &&
            battles.Has(Battles::FirstBattlefield, LobbyBattlecopyBean::Open))
            reply.lobbyPushInfoList.push_back(Share(LobbyPushInfo{
                .id = 9,
                .type = RelationRequest,
                .time = Now(),
                ._paramObj = fmt::format(
                    R"({{"fromRoleId":{},"fromRoleName":"Marshal Oduya","battleInstanceId":{},"personalRelationType":{}}})",
                    Battlefield::Enemy, Battles::On(Battles::FirstBattlefield, request.roleId),
                    int{ResponseRelation::ToNeutral}),
                ._content = "Marshal Oduya proposes that your armies leave each other alone."}));
        client.Send<LobbyPushInfoRep>(reply);
        for (const auto& message : world.Make(request.roleId).Kept<Inbox>().messages)
            message->isNew = false;
    });
}

static const BattleFeature relations([](BattleServer& server) {
    // It may come over a connection of its own, from a player who is in the lobby.
    server.answers.On<ResponseRelation>([&server](const ResponseRelation::Data& answer, Peer&) {
        server.world.Make(answer.roleId).Kept<Proposal>().isAnswered = true;
        if (answer.select != ResponseRelation::Agree) return;
        server.peaceful.insert(answer.roleId);
        for (auto& [id, battle] : *server.battles) {
            const auto player = battle.players.find(answer.roleId);
            if (player == battle.players.end()) continue;
            battle.field.MakePeace(player->second.side);
            if (const std::shared_ptr<Peer> peer = player->second.connection.lock())
                peer->Send<RelationChange>({.remenemies = {answer.srcRole}, .addneutralas = {answer.srcRole}});
        }
    });
});

}
