/*
 * Handles invitations into alliances, from the asking to the answer. InviteIntoAlliance puts a
 * question into the inbox of a role that has logged in before and has any other join directly. The
 * answer's handler takes the question out again and calls the same Join. That one goes through the
 * applicants and Decide, so log and news are the same as after an application.
 */
#include "standin/people/Invitations.h"

#include "protocol/messages/lobby/gang_join.h"
#include "standin/people/AllianceRecords.h"
#include "standin/people/Ranked.h"
#include "standin/world/Feature.h"
#include "standin/world/Inbox.h"
#include "standin/world/Refusals.h"
#include "standin/world/TextAbout.h"

#include <fmt/format.h>
#include <nlohmann/json.hpp>

#include <utility>

// Alliances ask players to join them. Those whom nobody plays come at once.

namespace standin {

using namespace qv;

struct Player {
    // Set at the first login and never taken back, so it doesn't tell whether the role is online
    // now.
    bool isThere = false;
};

static qvio::Shared<LobbyPushInfo> Invite(const Alliance& alliance, int hoursAgo)
{
    const std::string text = TextAbout(alliance.name, "##TOLD_ALLIANCE");
    auto question = Inbox::Tell(alliance.id, Inbox::GangRequest, text, hoursAgo);
    // The doubled braces stand for single ones. dump() adds the quotes and escapes the name, so a
    // quotation mark in it doesn't break the JSON.
    question->_paramObj =
        fmt::format(R"({{"toGangId":{},"toGangName":{}}})", alliance.id, nlohmann::json(alliance.name).dump());
    return question;
}

static void Join(World& world, Role& role, int64_t alliance)
{
    Alliance* joined = world.alliances.Find(alliance);
    if (!joined || world.alliances.Of(role.id)) return;
    // Decide takes in only those who are on the list, so the role is put there first. If it had
    // applied already, Decide erases both entries. Callers check for room beforehand, as otherwise
    // the role would be left waiting.
    AllianceRecord::Of(world, *joined).applicants.push_back(role.id);
    AllianceRecord::Decide(world, *joined, role.id, true);
}

int32_t InviteIntoAlliance(World& world, Role& from, int64_t invited)
{
    const Alliance* own = world.alliances.Of(from.id);
    Role* role = world.Find(invited);
    // Somebody who isn't in the world yet may still come from the ranking; only then is he given
    // up as unknown.
    if (!role) role = MakeRanked(world, from, invited);
    if (!own) return NoAlliance;
    if (!role) return NobodyOfThatName;
    if (world.alliances.Of(invited) || !role->Kept<NamedAlliance>().empty()) return HasAlliance;
    if (AllianceRecord::IsFull(*own)) return AllianceIsFull;
    if (role->Kept<Player>().isThere)
        role->Kept<Inbox>().Put(Invite(*own, 0));
    else
        Join(world, *role, own->id);
    return 0;
}

static const Feature invitations([](World& world) {
    // Whoever is alone here has an answer to give.
    world.OnLogin([&world](Role& role, LobbyLoginRep::Data&) {
        // The exchange marks the role even if it has an alliance, so this question comes at the
        // first login or not at all.
        if (std::exchange(role.Kept<Player>().isThere, true) || world.alliances.Of(role.id)) return;
        role.Kept<Inbox>().messages.push_back(Invite(world.alliances.All().begin()->second, 1));
    });
    world.On<LobbyGangInviteReq>([&world](const auto& request, Role& role, Peer& client) {
        Answer<LobbyGangInviteReq>(client, InviteIntoAlliance(world, role, request.targetRoleId));
    });
    world.On<LobbyHandleGangInviteReq>([&world](const auto& request, Role& role, Peer& client) {
        // Returns before the question is erased, so it can be accepted later, once the role has
        // left its alliance. The same goes for a full alliance below.
        if (request.agree && world.alliances.Of(role.id)) {
            role.Kept<AcceptedTooEarly>().insert(request.id);
            return Refuse<LobbyHandleGangInviteReq>(client, LeaveAllianceFirst);
        }
        const Alliance* inviting = world.alliances.Find(request.id);
        if (request.agree && inviting && AllianceRecord::IsFull(*inviting))
            return Refuse<LobbyHandleGangInviteReq>(client, AllianceIsFull);
        // Erases each question of this alliance, whether the answer is yes or no. An answer to a
        // question that was never asked changes nothing, but is confirmed all the same.
        const bool wasAsked = std::erase_if(role.Kept<Inbox>().messages, [&](const auto& each) {
            return each->id == request.id && each->type == Inbox::GangRequest;
        });
        if (wasAsked && request.agree && !inviting) return Refuse<LobbyHandleGangInviteReq>(client, NoSuchAlliance);
        if (wasAsked && request.agree) Join(world, role, request.id);
        Answer<LobbyHandleGangInviteReq>(client);
    });
});

}
