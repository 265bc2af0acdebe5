/*
 * Answers requests about accounts of other services and reminds a role of the pages it hasn't
 * opened. Types below FACE_LIKE are bindings; the others are visits, noted in the role's Visits.
 * The poll reads the same set, so a reminder goes out with the first visit.
 */
#include "protocol/messages/lobby/accountBind.h"
#include "standin/people/Letters.h"
#include "standin/world/Feature.h"
#include "standin/world/Reminders.h"

// Accounts of other services. Nobody has them yet, and a first look at the game's pages there brings a letter.

namespace standin {

using namespace qv;
using qvio::Share;

struct Visits {
    std::set<int32_t> pages;
};

static const Feature accounts([](World& world) {
    world.OnPoll([](Role& role, LobbySynPoolRep::Data& reply) {
        const auto& seen = role.Kept<Visits>().pages;
        Remind(reply, Reminder::Facebook, !seen.contains(LobbyAccountBindReq::FACE_LIKE));
        Remind(reply, Reminder::Discord, !seen.contains(LobbyAccountBindReq::DISCORD));
    });
    world.On<LobbyAccountBindReq>([](const auto& request, Role& role, Peer& client) {
        // The binding is only echoed from the request, with the role's own name, and nothing is
        // kept of it.
        if (request.type < LobbyAccountBindReq::FACE_LIKE)
            return client.Send<LobbyAccountBindRep>(
                {.bindMap = {{request.type, Share(BindAccount{._accountName = role.name,
                                                              ._nickName = request._nickName,
                                                              .accountIsChange = false,
                                                              ._accountId = request._account})}}});
        // insert tells whether the page is new, so each page brings its letter once, however often
        // it is opened.
        if (role.Kept<Visits>().pages.insert(request.type).second)
            WriteFromHeadquarters(role, "##MAIL_VISIT", "##MAIL_VISIT_TEXT", {{GT_DIAMOND, 20}});
        client.Send<LobbyAccountBindRep>({});
    });
});

}
