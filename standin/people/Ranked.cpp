/*
 * Makes roles from the rows of rankings. MakeRanked turns a name or an id into a test, Make tries
 * three rankings with it, and MakeFrom makes a role from the first row that passes. Rows tell
 * little of the past, so victories are reckoned from the place. The feature at the end answers the
 * ranking of all players with their present alliances.
 */
#include "standin/people/Ranked.h"

#include "protocol/messages/lobby/ranklist.h"
#include "standin/text/FindName.h"
#include "standin/world/Deeds.h"
#include "standin/world/Feature.h"
#include "standin/world/ReadAnswer.h"

#include <algorithm>
#include <functional>

namespace standin {

using namespace qv;

// Places start at 1; 0 would divide by zero. Place 1 has 1050, place 100 has 10, and from 1051 on
// it is 0.
int32_t VictoriesAt(int32_t place)
{
    return 1050 / place;
}

void CountVictories(Role& role, int32_t place)
{
    Tally& past = role.Kept<Deeds>().past;
    // Five battles for four victories, rounded down: place 1 has 1312 battles, so 262 defeats. All
    // is added, so a second call would double it.
    const int32_t battles = VictoriesAt(place) * 5 / 4;
    past.Add(0, DeedKind::WinBattleTimes, 0, VictoriesAt(place));
    past.Add(0, DeedKind::FinishBattleTimes, 0, battles);
    past.Add(0, DeedKind::WaitMinutes, 0, battles * 75);
    past.Add(0, DeedKind::KillArmy, 0, battles * 40);
    past.Add(0, DeedKind::LostArmy, 0, battles * 25);
}

// The two kinds of row name their score differently; the overloads let MakeFrom treat them alike.
static int32_t PointsOf(const RoleRankListBean& row)
{
    return row.battlescore;
}
static int32_t PointsOf(const RoleScoreIncreaseRankListBean& row)
{
    return row.score;
}

using IsMeant = std::function<bool(int64_t id, const std::string& name)>;

template <class Reply, class Request>
static Role* MakeFrom(World& world, Role& asker, const IsMeant& isMeant)
{
    const auto ranking = HearAnswer<Reply, Request>(world, asker, {});
    for (const auto& [place, row] : ranking.roleRankListMap) {
        // Passing over roles that the world has keeps their data from being overwritten. So null
        // can also mean that he is there already: callers look there first.
        if (!isMeant(row->roleId, row->_roleName) || world.Find(row->roleId)) continue;
        Role& role = world.MakeAbsent(row->_roleName, row->roleId);
        role.rank = {row->level, row->exp, std::max(row->exp, 1)};
        role.Kept<Deeds>().past.Add(0, DeedKind::BattleScore, 0, PointsOf(*row));
        // Two rankings share a reply type, so the request tells them apart. Only a place among all
        // players fits VictoriesAt.
        if constexpr (std::is_same_v<Request, LobbyRoleRanklistReq>) CountVictories(role, place);
        role.Kept<NamedAlliance>().assign(row->_gangName == "--" ? "" : row->_gangName);
        return &role;
    }
    return nullptr;
}

static Role* Make(World& world, Role& asker, const IsMeant& isMeant)
{
    // The ranking of all players comes first, as it alone brings victories.
    for (const auto make : {MakeFrom<LobbyRoleRanklistRep, LobbyRoleRanklistReq>,
                            MakeFrom<LobbyRoleRanklistRep, LobbyNoobRoleRanklistReq>,
                            MakeFrom<LobbyRoleScoreIncreaseRanklistRep, LobbyRoleScoreIncreaseRanklistReq>})
        if (Role* role = make(world, asker, isMeant)) return role;
    return nullptr;
}

Role* MakeRanked(World& world, Role& asker, const std::string& name)
{
    return Make(world, asker, [&name](int64_t, const std::string& each) { return IsNamed(each, name); });
}

Role* MakeRanked(World& world, Role& asker, int64_t id)
{
    return Make(world, asker, [id](int64_t each, const std::string&) { return each == id; });
}

// They are written, but some join an alliance meanwhile.
static const Feature ranked([](World& world) {
    world.On<LobbyRoleRanklistReq>([&world](const auto& request, Role& role, Peer& client) {
        const auto reply = ReadAnswer<LobbyRoleRanklistRep, LobbyRoleRanklistReq>(world, role, request);
        for (const auto& [place, row] : reply.roleRankListMap)
            if (const Alliance* alliance = world.alliances.Of(row->roleId)) row->_gangName = alliance->name;
        client.Send<LobbyRoleRanklistRep>(reply);
    });
});

}
