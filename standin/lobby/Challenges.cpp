/*
 * Puts a challenge into the inbox of a player who has an alliance, at most once per role, and
 * handles the answer. Accepting removes the question from the inboxes of all members and puts a
 * call to the shared battle in its place; refusing removes only the player's own. Inbox,
 * RoleBattles and the mark that the question was put are all kept with each role.
 */
#include "protocol/messages/lobby/common.h"
#include "protocol/messages/lobby/gang_battle.h"
#include "standin/world/Battles.h"
#include "standin/world/Enemies.h"
#include "standin/world/Feature.h"
#include "standin/world/Inbox.h"
#include "standin/world/Refusals.h"
#include "standin/world/RoleBattles.h"
#include "standin/world/TextAbout.h"

#include <utility>

// The alliance that is met on every battlefield challenges the player's. Whoever accepts is called to the battle.

namespace standin {

using namespace qv;

// The same in every inbox, so the id in one member's request also finds the question of the
// others.
constexpr int64_t QuestionId = 11, CallId = 12;
constexpr int32_t AlliancesBattlefield = 4;

struct Challenged {
    bool isDone = false;
};

// Tells whether there was such a question. The type is compared too, so a request with the id of
// another message removes nothing.
static bool TakeQuestion(Inbox& inbox, int64_t id)
{
    return std::erase_if(inbox.messages,
                         [&](const auto& each) { return each->id == id && each->type == Inbox::BeChallenged; }) > 0;
}

// A battle that has ended does not count.
static bool FightsWar(Role& role)
{
    const auto& battles = role.Kept<RoleBattles>();
    return battles.Has(AlliancesBattlefield, LobbyBattlecopyBean::Open) ||
           battles.Has(AlliancesBattlefield, LobbyBattlecopyBean::Playing);
}

static const Feature challenges([](World& world) {
    // Against the same enemy nobody fights two wars at once.
    world.OnLogin([&world](Role& role, LobbyLoginRep::Data&) {
        // Has to come before the mark is set: a role without an alliance, or already at war, can
        // still be asked at a later login.
        if (!world.alliances.Of(role.id) || FightsWar(role)) return;
        if (std::exchange(role.Kept<Challenged>().isDone, true)) return;
        role.Kept<Inbox>().Put(
            Inbox::Tell(QuestionId, Inbox::BeChallenged, TextAbout(Enemies::Everywhere, "##TOLD_CHALLENGE")));
    });
    world.On<LobbyMeetbattleAcceptChallengeReq>([&world](const auto& request, Role& role, Peer& client) {
        const Alliance* alliance = world.alliances.Of(role.id);
        // Taking the question is also the guard: a repeated request finds none, and nobody is
        // called again.
        if (alliance && TakeQuestion(role.Kept<Inbox>(), request.id))
            for (const auto& [id, duty] : alliance->members) {
                Role& member = world.Make(id);
                TakeQuestion(member.Kept<Inbox>(), request.id);
                // Who accepts waits for the call: if he has begun that war meanwhile, it leads him back.
                if (FightsWar(member) && id != role.id) continue;
                auto call =
                    Inbox::Tell(CallId, Inbox::JoinChallengedBattle, TextAbout(Enemies::Everywhere, "##TOLD_CALL"));
                // Battlefield 4 is a shared one, so On gives 1000004 for each member and they all
                // meet in the same battle.
                call->_paramObj = Inbox::ParamsOf(world.Kept<Battles>().On(AlliancesBattlefield, id));
                member.Kept<Inbox>().Put(call);
            }
        Answer<LobbyMeetbattleAcceptChallengeReq>(client);
    });
    world.On<LobbyMeetbattleRefuseChallengeReq>([](const auto& request, Role& role, Peer& client) {
        TakeQuestion(role.Kept<Inbox>(), request.id);
        Answer<LobbyMeetbattleRefuseChallengeReq>(client);
    });
});

}
