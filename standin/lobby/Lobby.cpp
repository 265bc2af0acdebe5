/*
 * Answers what a client asks from its start up to regular polling: where data and maps are, which
 * account and role it has, login, and the poll that brings news. An account gets a user number, a
 * role is created under that same number, and a login gives it a session that each poll must
 * repeat. Sessions and registration are held in roles, while the player's own state is the Role
 * that world makes. Requests without an answer here go on to the features of world.
 */
#include "standin/lobby/Lobby.h"

#include "protocol/messages/auth/auth.h"
#include "protocol/messages/lobby/common.h"
#include "protocol/messages/lobby/login.h"
#include "protocol/messages/lobby/role.h"
#include "protocol/messages/lobby/shop.h"
#include "standin/world/Battles.h"
#include "standin/world/Now.h"
#include "standin/world/Payments.h"

#include <openssl/evp.h>

namespace standin {

using namespace qv;
using qvio::Share;

// Sent in the place of the session id when a poll does not carry the current one.
constexpr const char* SessionLost = "sessionError";
constexpr int32_t DaysToClose = 7; // an account

// battlefields is read through the member content, so the class must declare content before
// battlefields: members are initialized in the order of their declaration.
Lobby::Lobby(World& world, std::function<Addresses()> addresses)
    : world(world), content(world.content), addresses(std::move(addresses)),
      battlefields(content.ReadTable<TBattlefield>("tbattlefield"))
{
}

// The roles remain; only a poll with an old session is turned away until the next login.
void Lobby::EndSessions()
{
    for (auto& [id, role] : roles)
        role.session.clear();
}

Answers Lobby::MakeAnswers()
{
    Answers answers;
    AnswerLoading(answers);
    AnswerLogin(answers);
    AnswerSession(answers);
    AnswerBattles(answers);
    AnswerRooms(answers);
    AnswerResults(answers);
    AnswerMessages(answers);
    answers.OnOthers([this](const qvio::ProtocolItem& request, const qvio::Body& body, Peer& client) {
        // The type of the request is unknown here, so its role is looked up by field name. The
        // kind is checked first because the cast below is valid only for a 64-bit number. Without
        // such a field the handler gets a null role.
        const qvio::Field* id = body.GetType().Find("roleId");
        const bool hasRole = id && id->kind == qvio::Kind::Long;
        Role* role = hasRole ? world.Find(*static_cast<const int64_t*>(id->In(body.Get()))) : nullptr;
        world.Answer(request, body, role, client);
    });
    return answers;
}

void Lobby::AnswerLoading(Answers& answers)
{
    answers.On<DataURLReq>([this](const auto&, Peer& client) {
        client.Send<DataURLRep>({._urlPrefix = "http://" + addresses().lobby + "/archives",
                                 ._dataFolder = content.Config(),
                                 ._translateFolder = content.Texts()});
    });
    answers.On<AllMapVersionReq>([this](const auto&, Peer& client) {
        // One address and version serve all battlefields. The version must begin with a number, or
        // stoll throws.
        const MapUrl texts{"http://" + addresses().lobby + "/maps/" + content.MapVersion(),
                           std::stoll(content.MapVersion())};
        AllMapVersionRep::Data reply;
        for (const Battlefield& battlefield : battlefields._data)
            reply.versions[battlefield.id] = Share(texts);
        client.Send<AllMapVersionRep>(reply);
    });
}

void Lobby::AnswerLogin(Answers& answers)
{
    answers.On<AuthReq>([this](const auto& request, Peer& client) {
        // The name counts only when there is no _xid.
        const std::string& account = request._xid.empty() ? request._username : request._xid;
        // The size is taken before the insertion, so the first account gets 1 and the third gets
        // 3. A known account keeps its number. The numbers stay unique only as long as no account
        // is erased.
        const auto [found, isNew] = accounts.try_emplace(account, static_cast<int32_t>(accounts.size()) + 1);
        client.Send<AuthRep>({._username = request._username, .userId = found->second, .isNew = isNew});
    });
    answers.On<LobbyGetRoleIdReq>([this](const auto& request, Peer& client) {
        const auto found = roles.find(request.userId);
        // A role number of 0 in the text stands for a user who has no role yet.
        if (found == roles.end()) return client.Send<LobbyGetRoleIdRep>({._roleId = RoleIdText(0, request.userId)});
        const auto& closing = found->second.closing;
        // Both numbers are the same because a role is created under the number of its user.
        client.Send<LobbyGetRoleIdRep>({._roleId = RoleIdText(request.userId, request.userId),
                                        .time = closing.value_or(0),
                                        .type = closing.has_value(),
                                        .days = DaysToClose});
    });
    answers.On<LobbyCancellationReq>([this](const auto& request, Peer& client) {
        const auto found = roles.find(request.roleId);
        // Only notes the moment; the role stays usable, and its next login withdraws the closing.
        if (found != roles.end() && request.type != 0) found->second.closing = Now();
        client.Send<LobbyCancellationRep>({});
    });
    answers.On<LobbyCreateRoleReq>([this](const auto& request, Peer& client) {
        // For an existing role try_emplace changes nothing, so its registration time and name
        // survive, and the reply carries them with ROLE_EXIST.
        const bool isNew = roles.try_emplace(request.userId, Login{.registerTime = Now()}).second;
        Role& role = world.Make(request.userId);
        if (isNew && !request._roleName.empty()) role.name = request._roleName;
        client.Send<LobbyCreateRoleRep>(
            {.roleId = role.id,
             ._roleName = role.name,
             .retCode = isNew ? LobbyCreateRoleRep::SUCCESS : LobbyCreateRoleRep::ROLE_EXIST});
    });
    answers.On<LobbyLoginReq>([this](const auto& request, Peer& client) {
        const auto found = roles.find(request.roleId);
        if (found == roles.end()) return client.Send<LobbyLoginRep>({.retCode = LobbyLoginRep::EROR});
        Login& login = found->second;
        Role& role = world.Make(request.roleId);
        login.closing.reset();
        // The counter runs over all roles, so no two logins share a session: if role 7 makes the
        // third login, it gets 7-3. An earlier client of that role then fails at its next poll.
        login.session = std::to_string(request.roleId) + "-" + std::to_string(++logins);
        const std::string& lobby = addresses().lobby;
        LobbyLoginRep::Data reply{._roleName = role.name,
                                  .level = role.rank.level,
                                  .curXp = role.rank.experience,
                                  .maxXp = role.rank.next,
                                  .money = role.purse.Count(GT_GOLD),
                                  .gem = role.purse.Count(GT_DIAMOND),
                                  .crystal = role.purse.Count(GT_CRYSTAL),
                                  ._sessionId = login.session,
                                  ._lobbyServer = lobby,
                                  ._lobbyIntranetServer = lobby,
                                  ._lobbyLoopServer = lobby,
                                  .serverTimeWithTimeZone = Now(),
                                  .isGM = false,
                                  .registerTime = login.registerTime,
                                  .rankLevel = role.rank.level};
        // The exchange clears the flag, so the first battle is offered at one login only.
        if (std::exchange(role.isTaught, false))
            reply.teachBattle = Show(role.id, Battles::FirstBattlefield, {LobbyBattlecopyBean::Open});
        // Comes after the reply is filled, so that features can still add to it before it is sent.
        world.CompleteLogin(role, reply);
        client.Send<LobbyLoginRep>(reply);
    });
}

void Lobby::AnswerSession(Answers& answers)
{
    answers.On<LobbySynPoolReq>([this](const auto& request, Peer& client) {
        const auto role = roles.find(request.roleId);
        const bool isCurrent = role != roles.end() && role->second.session == request._sessionId;
        // Leaves before anything is taken from the role: a paid item and the news flags wait for
        // the client with the current session.
        if (!isCurrent) return client.Send<LobbySynPoolRep>({._sessionId = SessionLost, .payItemId = NothingPaid});
        Role& known = world.Make(request.roleId);
        LobbySynPoolRep::Data reply{._sessionId = request._sessionId, .payItemId = TakePaidItem(known)};
        world.CompletePoll(known, reply);
        // Sets the field only when there is news, because a feature may already have set it in
        // CompletePoll and must not be overruled.
        if (std::exchange(BattlesOf(known.id).isNews, false)) reply.isRefreshRoleActiveBattles = true;
        reply.isRefreshRoom = std::exchange(BattlesOf(known.id).isRoomNews, false);
        client.Send<LobbySynPoolRep>(reply);
        // Goes out after the reply to the poll itself.
        known.HandOverNews(client);
    });
}

std::string Lobby::RoleIdText(int64_t roleId, int64_t userId) const
{
    const std::string text = std::to_string(roleId) + content.Client().Get("roleIdMarker") + std::to_string(userId);
    // Base64 turns each 3 bytes begun into 4 characters, and EVP_EncodeBlock adds a zero byte. A
    // text of 10 bytes needs 12 / 3 * 4 + 1 = 17; the call returns 16, and the resize drops the
    // zero.
    std::string base64((text.size() + 2) / 3 * 4 + 1, '\0');
    base64.resize(EVP_EncodeBlock(reinterpret_cast<uint8_t*>(base64.data()),
                                  reinterpret_cast<const uint8_t*>(text.data()), static_cast<int>(text.size())));
    return base64;
}

}
