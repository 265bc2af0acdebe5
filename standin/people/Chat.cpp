/*
 * Answers the lobby's share of chat requests: finding roles, listing the members of an alliance,
 * choosing a frame and paying for horns. The feature at the end starts the ChatServer, hands out
 * its key at each login and registers the handlers. These share no state of their own but what
 * each role keeps: its chosen frame, its friends and its purse.
 */
#include "protocol/messages/lobby/chat.h"
#include "protocol/messages/lobby/common.h"
#include "protocol/messages/lobby/role.h"
#include "protocol/messages/lobby/social.h"
#include "standin/people/Acquaintances.h"
#include "standin/people/AllianceRecords.h"
#include "standin/people/ChatServer.h"
#include "standin/people/Presence.h"
#include "standin/people/Ranked.h"
#include "standin/text/FindName.h"
#include "standin/world/Deeds.h"
#include "standin/world/Feature.h"
#include "standin/world/Looks.h"
#include "standin/world/Refusals.h"

#include <algorithm>

// What the lobby does for the chat. The talking itself goes through a server of its own.

namespace standin {

using namespace qv;
using qvio::Share;

constexpr int32_t NoSuchPlayer = 201;

constexpr int32_t Horn = 8017; // goods

struct Talker {
    // Stays 0 until the role saves a choice. Login and the list of frames both send it.
    int32_t frame = 0;
};

static qvio::Shared<SendBirdSearchRoleBean> DescribeTalker(World& world, Role& role)
{
    SendBirdSearchRoleBean described{.roleId = role.id, ._roleName = role.name, ._roleHead = Looks::Of(role).head};
    // Without an alliance the gang fields keep their defaults.
    if (const Alliance* alliance = world.alliances.Of(role.id)) {
        described.gangId = alliance->id;
        described._gangName = alliance->name;
        described.gangFlagBean = AllianceRecord::FlagOf(world, *alliance);
    }
    return Share(described);
}

static void AnswerRoles(World& world)
{
    world.On<LobbyGetRoleBaseInfoByNameReq>([&world](const auto& request, Role&, Peer& client) {
        // The name has to match exactly, and the first role that bears it ends the search. The
        // refusal goes out only when none does.
        for (const auto& [id, role] : world.Roles())
            if (role.name == request._roleName) return client.Send<LobbyGetRoleBaseInfoByNameRep>({.targetRoleId = id});
        client.Send<LobbyGetRoleBaseInfoByNameRep>({.retCode = NoSuchPlayer});
    });
    world.On<LobbySendBirdSearchRoleReq>([&world](const auto& request, Role& asker, Peer& client) {
        LobbySendBirdSearchRoleRep::Data reply;
        const Alliance* own = world.alliances.Of(asker.id);
        // There are three ways to ask: for friends, for a list of ids, or by name when neither is
        // given. Friends take precedence over ids that came along.
        const std::vector<int64_t>& known = request.isFriend ? asker.Kept<Acquaintances>().friends : request.roleIds;
        // A role without friends that asks for them gets an empty answer, not a search by name.
        const bool isAmongKnown = request.isFriend || !known.empty();
        // Has to come before the loop, which then also sees a role that this call adds.
        if (!isAmongKnown) MakeRanked(world, asker, request._keyName);
        for (auto& [id, role] : world.Roles()) {
            // The asker is left out of a search by name, but not out of a list of ids.
            const bool isMeant = isAmongKnown ? std::ranges::find(known, id) != known.end()
                                              : id != asker.id && FindName(role.name, request._keyName) == 0;
            if (!isMeant) continue;
            // Members of the asker's own alliance are listed apart. If he has none, everybody goes
            // to singleRole.
            auto& found = own && own->members.contains(id) ? reply.gangRoles : reply.singleRole;
            found[id] = DescribeTalker(world, role);
        }
        client.Send<LobbySendBirdSearchRoleRep>(reply);
    });
    world.On<LobbyGangMemberListReq>([&world](const auto&, Role& asker, Peer& client) {
        LobbyGangMemberListRes::Data reply;
        if (const Alliance* own = world.alliances.Of(asker.id)) {
            reply._gangName = own->name;
            // The asker himself is skipped, and so is a member for whom the world finds no role.
            for (const auto& [id, duty] : own->members)
                if (Role* role = id == asker.id ? nullptr : world.Find(id))
                    reply.members.push_back(Share(Contact{.roleId = id,
                                                          ._name = role->name,
                                                          ._head = Looks::Of(*role).head,
                                                          .headFrame = Looks::Of(*role).frame,
                                                          .online = role->Kept<Presence>().IsThere(),
                                                          .duty = duty}));
        }
        client.Send<LobbyGangMemberListRes>(reply);
    });
}

static void AnswerFrames(World& world)
{
    world.On<LobbyChatFrameListReq>([&world](const auto&, Role& role, Peer& client) {
        LobbyChatFrameListRes::Data reply{.curChatFrameId = role.Kept<Talker>().frame};
        // The time of 2102 is counted from world.begun, not from the request, so it stays the same
        // however often the list is opened.
        reply.chatFrameList = {Share(ChatFrameBean{.chatFrameId = 2101, .time = -1}),
                               Share(ChatFrameBean{.chatFrameId = 2102, .time = world.begun + 7 * Day})};
        constexpr int32_t Victories = 5; // as the frame's text says
        // Four victories leave the frame out of the list, the fifth adds it.
        if (role.Kept<Deeds>().Ever(DeedKind::WinBattleTimes) >= Victories)
            reply.chatFrameList.push_back(Share(ChatFrameBean{.chatFrameId = 2103, .time = -1}));
        client.Send<LobbyChatFrameListRes>(reply);
    });
    world.On<LobbySaveChatFrameReq>([](const auto& request, Role& role, Peer& client) {
        role.Kept<Talker>().frame = request.chatFrameId;
        Answer<LobbySaveChatFrameReq>(client);
    });
}

static const Feature chat([](World& world) {
    // The login handler's copy of this pointer keeps the server running after this function has
    // returned.
    const auto server = std::make_shared<ChatServer>(world.thread, world.content.Client().Get("chatPassword"));
    world.OnLogin([server](Role& role, LobbyLoginRep::Data& reply) {
        reply._addressChatServer = server->Key();
        reply.hornCnt = role.purse.Count(Horn);
        reply.chatMsgBgId = role.Kept<Talker>().frame;
    });
    world.On<LobbyReduceMyHornReq>([](const auto&, Role& role, Peer& client) {
        // The horn is paid first, so the reply tells what is left. Whoever can't pay gets the
        // refusal and no count.
        if (const int32_t refusal = Pay(role, {{Horn, 1}})) return Refuse<LobbyReduceMyHornReq>(client, refusal);
        client.Send<LobbyReduceMyHornRep>({.hornCnt = role.purse.Count(Horn)});
    });
    world.On<LobbySelectDisableChatReq>(
        [](const auto&, Role&, Peer& client) { client.Send<LobbySelectDisableChatRep>({}); });
    AnswerRoles(world);
    AnswerFrames(world);
});

}
