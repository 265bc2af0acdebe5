/*
 * Sends the lobby's notices, hands out the goods of one, and tells a role at its poll what is new.
 * What a role has claimed or been told is kept with the role; the notices themselves are built
 * anew for each request.
 */
#include "protocol/messages/lobby/battle_notice.h"
#include "protocol/messages/lobby/policy_notice.h"
#include "standin/world/Feature.h"
#include "standin/world/Refusals.h"
#include "standin/world/Reminders.h"

#include <set>

// The lobby's news. One of them brings goods, once for each role. What runs over the screen is told once.

namespace standin {

using namespace qv;
using qvio::Share;

// A type of its own, since Kept finds a role's things by type.
struct ClaimedNotices : std::set<int64_t> {};
struct Announced {
    bool isDone = false;
};

static LobbyVersionNoticeRes::Data Tell(const ClaimedNotices& claimed)
{
    LobbyVersionNoticeRes::Data reply;
    const auto add = [&](int64_t id, const char* title, const char* content, qvio::Map<int32_t, int32_t> goods = {}) {
        // A claimed notice is still listed, only without its goods.
        if (claimed.contains(id)) goods.clear();
        // Counted from now: notice 2 is two days old whenever it is asked for.
        const int64_t time = Now() - id * Day;
        reply.versionNotices[id] = Share(VersionNotice{.id = id,
                                                       ._title = title,
                                                       ._content = content,
                                                       .effectiveTime = time,
                                                       .sendTime = time,
                                                       .appendix = std::move(goods)});
    };
    add(1, "##NOTICE_1", "##NOTICE_1_TEXT", {{GT_DIAMOND, 50}, {2001, 1}});
    add(2, "##NOTICE_2", "##NOTICE_2_TEXT");
    return reply;
}

static const Feature notices([](World& world) {
    world.On<LobbyVersionNoticeReq>([](const auto&, Role& role, Peer& client) {
        client.Send<LobbyVersionNoticeRes>(Tell(role.Kept<ClaimedNotices>()));
    });
    world.On<LobbyCollectVersionNoticeReq>([](const auto& request, Role& role, Peer& client) {
        ClaimedNotices& claimed = role.Kept<ClaimedNotices>();
        // Claiming reads the same list that the client sees, so a claimed notice, one without
        // goods and an unknown id all end in NothingToClaim.
        const auto told = Tell(claimed);
        const auto* notice = told.versionNotices.Get(request.id);
        const bool isThere = notice && !(*notice)->appendix.empty();
        if (isThere)
            for (const auto& [id, count] : (*notice)->appendix)
                Give(role, {{id, count}});
        claimed.insert(request.id);
        client.Send<LobbyCollectVersionNoticeRes>({.ret = isThere ? 0 : NothingToClaim, .id = request.id});
    });
    world.OnPoll([](Role& role, LobbySynPoolRep::Data& reply) {
        // True at the first poll only.
        Remind(reply, Reminder::Marquee, !std::exchange(role.Kept<Announced>().isDone, true));
        // Handing over the prompts empties them, so each goes out once.
        reply.promptIds = std::exchange(role.Kept<Prompts>(), {});
    });
    // Answered whenever asked; only the reminder above is limited to once.
    world.On<LobbyMarqueeReq>([](const auto&, Role&, Peer& client) {
        client.Send<LobbyMarqueeRes>(
            {.marquee = {{1, Share(MarqueeInfo{.id = 1, ._content = "##ANNOUNCEMENT_1", .effectiveTime = Now()})}}});
    });
});

}
