/*
 * Keeps the marks that players set on the map of a battle, for themselves or for their alliance,
 * and sends them out. Requests to add, revise or delete work on the list that marksOf picks, and
 * answer the sender. After a change to an alliance's mark, its members in the battle get their
 * marks again through TellMarks. A check each second does the same for a player whose alliance has
 * changed.
 */
#include "protocol/messages/common/kinds.h"
#include "protocol/messages/ls/globallist_mark.h"
#include "standin/battle/BattleServer.h"
#include "standin/world/Refusals.h"

#include <algorithm>
#include <utility>

// Places that players remember, and those that an alliance shows to its members.

namespace standin {

using namespace qv;
using qvio::Share;
using qvio::Shared;

constexpr int MostMarks = 5;       // for an alliance, by each of its members
constexpr int TooManyMarks = 1201; // result code

namespace {

struct Marks {
    // Roles and alliances are keys side by side, so an id of one must never equal an id of the
    // other.
    std::map<int64_t, std::vector<Shared<PointMark>>> all; // by role, or by alliance; the newest first
    // One counter for the whole battle: it only grows, so the first mark is 1 and the number of a
    // deleted mark isn't used again.
    int32_t last = 0;
};

// Whose marks the player has on his map.
struct ShownMarks {
    // Differs from 0 and from the id of an alliance, so the first check each second already sends
    // the marks.
    int64_t alliance = -1;
};

}

// Sends the player's own marks and then those of his alliance. Without a connection nothing
// happens.
static void TellMarks(const BattleServer& server, const Player& player)
{
    const auto client = player.connection.lock();
    if (!client) return;
    Marks& marks = player.battle.Kept<Marks>();
    PointMarkRes::Data reply{.marks = marks.all[player.roleId], .maxNum = MostMarks};
    if (player.side.alliance > 0)
        for (const auto& mark : marks.all[player.side.alliance])
            reply.marks.push_back(mark);
    // The duty comes from the world's alliances, but the marks above from his side in this battle.
    // The two are looked up apart, and without an alliance in the world job keeps its default.
    if (const Alliance* alliance = server.world.alliances.Of(player.roleId))
        reply.job = alliance->members.at(player.roleId);
    client->Send<PointMarkRes>(reply);
}

static const BattleFeature marks([](BattleServer& server) {
    // Returns the kept list itself, so that inserting and erasing through it lasts. A list that
    // doesn't exist yet is created empty.
    static const auto marksOf = [](const Player& player, bool isGangMark) -> std::vector<Shared<PointMark>>& {
        return player.battle.Kept<Marks>().all[isGangMark ? player.side.alliance : player.roleId];
    };
    // Nobody marks places for an alliance that he isn't in.
    static const auto isOwn = [](const Player& player, bool isGangMark) {
        return !isGangMark || player.side.alliance > 0;
    };
    // Whoever sets an alliance's mark may change it, and so may those who lead.
    const auto mayChange = [&server](const Player& player, const PointMark& mark) {
        const Alliance* alliance = server.world.alliances.Of(player.roleId);
        // Duties up to DeputyChief are those who lead. The setter needs no duty, so he is tested
        // first.
        return mark.roleId == player.roleId ||
               (alliance && alliance->members.at(player.roleId) <= GangDuty::DeputyChief);
    };
    // The alliance's marks come to all its members.
    const auto tellAlliance = [&server](const Player& changer) {
        for (const auto& [id, player] : changer.battle.players)
            if (player.side.alliance == changer.side.alliance) TellMarks(server, player);
    };
    server.On<PointMarkReq>([&server](const auto&, Player& player, Peer&) { TellMarks(server, player); });
    // Whoever joins an alliance sees its marks, and whoever leaves it sees them no more.
    server.EachSecond([&server](Player& player) {
        const int64_t own = player.side.alliance;
        // Stores the present alliance and compares the former one in one step, so a change is told
        // once. From 7 to 0, the new message lacks the marks of 7.
        if (std::exchange(player.Kept<ShownMarks>().alliance, own) != own) TellMarks(server, player);
    });
    server.On<PointMarkAddReq>([tellAlliance](const auto& request, Player& player, Peer& client) {
        if (!isOwn(player, request.isGangMark))
            return client.Send<PointMarkAddRes>({.retCode = WithoutAlliance, .isGangMark = true});
        auto& marks = marksOf(player, request.isGangMark);
        // In an alliance's list only the sender's marks count: whoever has 5 there is refused,
        // while others may still add theirs. A player's own list isn't limited here.
        const auto own = std::ranges::count(marks, player.roleId, [](const auto& each) { return each->roleId; });
        if (request.isGangMark && own >= MostMarks)
            return client.Send<PointMarkAddRes>({.retCode = TooManyMarks, .isGangMark = true});
        const int32_t id = ++player.battle.Kept<Marks>().last;
        marks.insert(marks.begin(), Share(PointMark{.id = id,
                                                    ._name = request._name,
                                                    .label = request.label,
                                                    .pos = request.pos,
                                                    ._description = request._description,
                                                    .isGangMark = request.isGangMark,
                                                    ._roleName = player.role.name,
                                                    .roleId = player.roleId}));
        client.Send<PointMarkAddRes>({.id = id,
                                      .isGangMark = request.isGangMark,
                                      ._name = request._name,
                                      .label = request.label,
                                      .pos = request.pos,
                                      ._description = request._description});
        if (request.isGangMark) tellAlliance(player);
    });
    server.On<PointMarkReviseReq>([tellAlliance, mayChange](const auto& request, Player& player, Peer& client) {
        auto& marks = marksOf(player, request.isGangMark);
        const auto mark = std::ranges::find(marks, request.id, [](const auto& each) { return each->id; });
        // Also the answer if another member has deleted the mark in the meantime.
        if (mark == marks.end())
            return client.Send<PointMarkReviseRes>({.retCode = NotUsable, .isGangMark = request.isGangMark});
        if (!mayChange(player, **mark))
            return client.Send<PointMarkReviseRes>({.retCode = NotAllowed, .isGangMark = request.isGangMark});
        (*mark)->_name = request._name;
        (*mark)->label = request.label;
        (*mark)->_description = request._description;
        // The place isn't among what can be revised, so the reply has no position either.
        client.Send<PointMarkReviseRes>({.id = request.id,
                                         .isGangMark = request.isGangMark,
                                         ._name = request._name,
                                         .label = request.label,
                                         ._description = request._description});
        if (request.isGangMark) tellAlliance(player);
    });
    server.On<PointMarkDeleteReq>([tellAlliance, mayChange](const auto& request, Player& player, Peer& client) {
        auto& marks = marksOf(player, request.isGangMark);
        const auto mark = std::ranges::find(marks, request.id, [](const auto& each) { return each->id; });
        // A mark that is already gone counts as deleted: if two members delete the same one, the
        // second gets the same answer as the first.
        if (mark != marks.end()) {
            if (!mayChange(player, **mark))
                return client.Send<PointMarkDeleteRes>({.retCode = NotAllowed, .isGangMark = request.isGangMark});
            marks.erase(mark);
        }
        client.Send<PointMarkDeleteRes>({.id = request.id, .isGangMark = request.isGangMark});
        // Must come after the erasing, as TellMarks sends the list as it stands.
        if (request.isGangMark) tellAlliance(player);
    });
});

}
