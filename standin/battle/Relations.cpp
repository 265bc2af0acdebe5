/*
 * Carries proposals of peace and friendship from one player to another and puts the outcome into
 * force. A request in battle either takes effect at once through Relate or becomes a message in
 * the other's Inbox, made by Propose. The lobby hands out that message, and the answer removes it,
 * tells the one who asked and, on a yes, calls Relate if the battle is there. The enemy's own
 * proposal takes a shorter way: it isn't stored but made again for each list, from what Proposal
 * remembers.
 */
#include "protocol/messages/common/kinds.h"
#include "protocol/messages/lobby/battle.h"
#include "protocol/messages/lobby/push.h"
#include "protocol/messages/ls/relation.h"
#include "standin/battle/BattleServer.h"
#include "standin/lobby/Lobby.h"
#include "standin/people/AllianceRecords.h"
#include "standin/people/Invitations.h"
#include "standin/world/Battles.h"
#include "standin/world/Deeds.h"
#include "standin/world/Inbox.h"
#include "standin/world/Refusals.h"
#include "standin/world/TextAbout.h"

#include <fmt/format.h>
#include <nlohmann/json.hpp>

#include <algorithm>
#include <optional>
#include <utility>

// Peace and friendship between two players need both: who proposes them is heard in the lobby, and the battle hears the
// answer. The enemy whom nobody plays would rather not fight: he proposes, too, and agrees to everything.

namespace standin {

using namespace qv;
using qvio::Share;
using qvio::Shared;

// The enemy's.
struct Proposal {
    std::optional<int64_t> since; // when the role first read it
    bool isAnswered = false;
};

static Shared<LobbyPushInfo> Propose(int64_t from, const std::string& name, int32_t battle,
                                     const std::string& battlefield, int32_t relation)
{
    // Any relation but friendship is worded as a wish for neutrality.
    const char* wish = relation == RelationType::Alliance ? "##TOLD_FRIENDSHIP" : "##TOLD_NEUTRALITY";
    const auto message = Inbox::Tell(from, Inbox::RelationRequest, TextAbout(name, wish, battlefield));
    // The doubled braces stand for single ones in the JSON. The name has no quotation marks around
    // its place because dump() adds them, and also escapes those inside the name, which would
    // otherwise end the string early.
    message->_paramObj =
        fmt::format(R"({{"fromRoleId":{},"fromRoleName":{},"personalRelationType":{},"battleInstanceId":{}}})", from,
                    nlohmann::json(name).dump(), relation, battle);
    return message;
}

// Sends a changed copy of the stored messages: the enemy's proposal may be added, and some
// invitations are held back. Those held back stay in the inbox for a later request.
void Lobby::AnswerMessages(Answers& answers)
{
    answers.On<LobbyPushInfoReq>([this](const LobbyPushInfoReq::Data& request, Peer& client) {
        Inbox& inbox = world.Make(request.roleId).Kept<Inbox>();
        // A copy of the list, so adding and erasing below leave the inbox as it is. The messages
        // themselves are shared with it.
        Inbox::List messages = inbox.messages;
        // The flag holds for one request and is cleared as it's read. With it set, the proposal
        // isn't noted as read, and of the stored messages only those of type GangEnemyLog stop
        // being new.
        const bool isForEnemies = std::exchange(inbox.isForEnemies, false);
        const RoleBattles& battles = BattlesOf(request.roleId);
        Proposal& proposal = world.Make(request.roleId).Kept<Proposal>();
        // Peace would bar the way of who still has to learn how to fight.
        const bool hasFought = world.Make(request.roleId).Kept<Deeds>().Ever(DeedKind::KillArmy) > 0;
        // A member who may not end it again would be stuck with it.
        const bool mayDecide = !world.alliances.Of(request.roleId) ||
                               AllianceRecord::May(world, request.roleId, AllianceRecord::Negotiate);
        // Once answered, with yes or no, the proposal isn't made again.
        if (hasFought && mayDecide && !proposal.isAnswered &&
            battles.Has(Battles::FirstBattlefield, LobbyBattlecopyBean::Open)) {
            const auto* row = battlefields.Get(Battles::FirstBattlefield);
            const auto message = Propose(Forces::Enemy, "Marshal Oduya",
                                         world.Kept<Battles>().On(Battles::FirstBattlefield, request.roleId),
                                         row ? row->_name : "", RelationType::Neutrality);
            // Has to look at the time before it's set below: new is what hasn't been read yet.
            message->isNew = !proposal.since;
            // The message is made anew for each request and would look fresh each time. So it
            // keeps the time of the first reading: read at 1000 and again at 5000, it still says
            // 1000.
            message->time = proposal.since.value_or(message->time);
            if (!isForEnemies) proposal.since = message->time;
            messages.push_back(message);
        }
        // Invitations wait while he has an alliance. He sees only those for which he was told to leave it.
        if (const Alliance* own = world.alliances.Of(request.roleId))
            std::erase_if(
                messages, [&, &wanted = world.Make(request.roleId).Kept<AcceptedTooEarly>()](const auto& each) {
                    // An invitation to the alliance he is in goes too, even if he had accepted it
                    // too early.
                    return each->type == Inbox::GangRequest && (each->id == own->id || !wanted.contains(each->id));
                });
        client.Send<LobbyPushInfoRep>({.lobbyPushInfoList = Inbox::NewestFirst(std::move(messages))});
        // Only after the list has been sent, as it shares these messages: cleared before, the flag
        // would make all of them go out as old.
        for (const auto& message : inbox.messages)
            if (!isForEnemies || message->type == Inbox::GangEnemyLog) message->isNew = false;
    });
}

// Changes the relation for both sides and tells those of the two who are players in this battle. A
// side that nobody plays is skipped.
static void Relate(Battle& battle, int64_t one, int64_t other, int32_t relation)
{
    battle.field.diplomacy.Relate(one, other, relation);
    // Each of the two in turn, with the other one as the foreigner he hears of.
    for (const auto& [id, foreign] : {std::pair(one, other), std::pair(other, one)}) {
        const auto player = battle.players.find(id);
        if (player == battle.players.end()) continue;
        // Takes the other out of all three lists and adds him to the one that holds now, so the
        // former relation needn't be known. What is neither hostile nor an alliance counts as
        // neutral.
        RelationChange::Data change{.remenemies = {foreign}, .remfriends = {foreign}, .remneutralas = {foreign}};
        (relation == RelationType::Hostile    ? change.addenemies
         : relation == RelationType::Alliance ? change.addfriends
                                              : change.addneutralas) = {foreign};
        player->second.Tell<RelationChange>(change);
    }
}

static const BattleFeature relations([](BattleServer& server) {
    server.On<ReqAddRelation>([&server](const auto& request, Player& player, Peer& client) {
        const auto& sides = player.field.Sides();
        // The request gives the other side by name only, so the sides are searched for it. The
        // player's own name is refused like an unknown one.
        const auto found =
            std::ranges::find(sides, request._addname, [](const auto& side) { return side.second.name; });
        if (found == sides.end() || found->first == player.roleId)
            return client.Send<AddRelationRes>({.retCode = NobodyOfThatName});
        const auto& [id, other] = *found;
        // Read before anything changes, as the reply and the messages below tell of the former
        // relation.
        const int32_t before = player.field.diplomacy.RelationOf(player.side, other);
        // What makes things worse needs no consent. From friendship to neutrality is worse and
        // holds at once; from hostility to neutrality isn't, and has to be proposed.
        const bool isWorse = request.typeId == RelationType::Hostile || before == RelationType::Alliance;
        client.Send<AddRelationRes>(
            {.typeId = request.typeId, ._addname = request._addname, .fromRelationType = before});
        // Null when nobody plays the other side in this battle, and then the inbox is null too.
        // The lines below take that as a side that agrees by itself.
        Role* asked = player.battle.players.contains(id) ? &server.world.Make(id) : nullptr;
        Inbox* inbox = asked ? &asked->Kept<Inbox>() : nullptr;
        if (inbox && isWorse) inbox->ForgetOffer(player.roleId, player.battle.id); // he doesn't want that any more
        // Only when they weren't at war already, so that declaring it twice doesn't send a second
        // message.
        if (inbox && request.typeId == RelationType::Hostile && before != RelationType::Hostile)
            inbox->Put(Inbox::Tell(player.roleId, Inbox::DeclaredWar,
                                   TextAbout(player.side.name, "##TOLD_WAR", player.battle.row._name)));
        if (inbox && request.typeId == RelationType::Neutrality && before == RelationType::Alliance)
            inbox->Put(Inbox::Tell(player.roleId, Inbox::FriendshipEnded,
                                   TextAbout(player.side.name, "##WarNews_ChangeDiplomacy_Msg_2_3_Req")));
        // No one is there to answer, so the player gets the yes in the other's name.
        if (!isWorse && !inbox) player.role.Kept<Inbox>().Put(Inbox::TellAnswer(id, other.name, request.typeId, true));
        // In the case left over, a better relation with a side that is played, nothing changes
        // yet: only the proposal goes out, and Relate waits for the answer.
        if (isWorse || !inbox) return Relate(player.battle, player.roleId, id, request.typeId);
        inbox->Put(Propose(player.roleId, player.side.name, player.battle.id, player.battle.row._name, request.typeId));
    });
    // It may come over a connection of its own, from a player who is in the lobby.
    server.answers.On<ResponseRelation>([&server](const ResponseRelation::Data& answer, Peer&) {
        Role& role = server.world.Make(answer.roleId);
        const bool isOfEnemy = answer.srcRole == Forces::Enemy;
        // Answering uses up the request. A second answer, or one to a request that was never made,
        // finds nothing here and so changes nothing between two players.
        const bool wasAsked = std::erase_if(role.Kept<Inbox>().messages, [&](const auto& each) {
            return each->type == Inbox::RelationRequest && each->id == answer.srcRole;
        });
        if (isOfEnemy) role.Kept<Proposal>().isAnswered = true;
        const bool agrees = answer.select == ResponseRelation::Agree;
        if (wasAsked) {
            Inbox& inbox = server.world.Make(answer.srcRole).Kept<Inbox>();
            if (agrees) inbox.ForgetOffer(answer.roleId, answer.sceneId); // both may have asked
            inbox.Put(Inbox::TellAnswer(answer.roleId, role.name, answer.typeId, agrees));
        }
        // The enemy's proposal was never in the inbox, so his consent counts without having been
        // found there.
        if (!agrees || !(isOfEnemy || wasAsked)) return;
        const auto battle = server.battles->find(answer.sceneId);
        // The answer may come while the battle isn't running or the player isn't in it. The
        // enemy's peace is then noted under the battle's id; between two players a yes has no
        // further effect.
        const bool isThere = battle != server.battles->end() && battle->second.players.contains(answer.roleId);
        if (isThere && battle->second.field.Sides().contains(answer.srcRole))
            Relate(battle->second, answer.roleId, answer.srcRole, answer.typeId);
        else if (isOfEnemy)
            server.peaceful.insert(answer.sceneId);
    });
});

}
