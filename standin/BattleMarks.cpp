/*
 * Keeps the marks that a player sets on the map, in his staff, and answers requests to list, add,
 * revise and delete them. Each change is first confirmed by its own reply. When the request calls
 * the mark an alliance's, TellMarks then sends the whole list anew.
 */
#include "protocol/messages/common/kinds.h"
#include "protocol/messages/ls/globallist_mark.h"
#include "standin/BattleServer.h"

#include <algorithm>

namespace standin {

using namespace qv;
using qvio::Share;

constexpr int MostMarks = 5;       // of a player for the alliance
constexpr int TooManyMarks = 1201; // result code

// The alliance's marks come to all its members.
static void TellMarks(const Staff& staff, Peer& client)
{
    // The list goes out whole, with the player's private marks among the alliance's.
    client.Send<PointMarkRes>({.marks = staff.marks, .job = GangDuty::Chief, .maxNum = MostMarks});
}

void BattleServer::AnswerMarks(Answers& answers)
{
    On<PointMarkReq>(answers, [](const auto&, Player& player, Peer& client) { TellMarks(player.staff, client); });
    On<PointMarkAddReq>(answers, [](const auto& request, Player& player, Peer& client) {
        Staff& staff = player.staff;
        // Private marks are neither counted nor limited. With five alliance marks in the list a
        // sixth is refused, and as this returns early, no id is used up.
        if (request.isGangMark &&
            std::ranges::count_if(staff.marks, [](const auto& mark) { return mark->isGangMark; }) >= MostMarks)
            return client.Send<PointMarkAddRes>({.retCode = TooManyMarks, .isGangMark = true});
        // The counter goes up with each new mark and not down on deletion, so a deleted mark's id
        // is not given out again.
        staff.marks.push_back(Share(PointMark{.id = ++staff.lastMark,
                                              ._name = request._name,
                                              .label = request.label,
                                              .pos = request.pos,
                                              ._description = request._description,
                                              .isGangMark = request.isGangMark,
                                              ._roleName = player.role.name,
                                              .roleId = player.roleId}));
        // Must follow the push, which has just set lastMark to the new mark's id.
        client.Send<PointMarkAddRes>({.id = staff.lastMark,
                                      .isGangMark = request.isGangMark,
                                      ._name = request._name,
                                      .label = request.label,
                                      .pos = request.pos,
                                      ._description = request._description});
        if (request.isGangMark) TellMarks(staff, client);
    });
    On<PointMarkReviseReq>(answers, [](const auto& request, Player& player, Peer& client) {
        for (const auto& mark : player.staff.marks)
            if (mark->id == request.id) {
                // The mark is changed in place through its shared pointer. Its position and its
                // alliance flag stay as they were.
                mark->_name = request._name;
                mark->label = request.label;
                mark->_description = request._description;
            }
        // Repeats the request rather than the stored mark, and goes out even when no mark has that
        // id.
        client.Send<PointMarkReviseRes>({.id = request.id,
                                         .isGangMark = request.isGangMark,
                                         ._name = request._name,
                                         .label = request.label,
                                         ._description = request._description});
        if (request.isGangMark) TellMarks(player.staff, client);
    });
    On<PointMarkDeleteReq>(answers, [](const auto& request, Player& player, Peer& client) {
        // An unknown id erases nothing and is confirmed all the same.
        std::erase_if(player.staff.marks, [&](const auto& mark) { return mark->id == request.id; });
        client.Send<PointMarkDeleteRes>({.id = request.id, .isGangMark = request.isGangMark});
        // The flag comes from the request, as the mark itself is gone by now.
        if (request.isGangMark) TellMarks(player.staff, client);
    });
}

}
