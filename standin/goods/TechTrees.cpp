/*
 * Runs the research of the lobby's technology trees. A role pays gold to put a technology into a
 * free laboratory, may shorten the wait with free time or diamonds, and can hand out the points of
 * one tree anew. No timer raises levels: ResearchOf looks at the laboratories at each access and
 * credits those that are due, so all code here must get Research through it. A finished laboratory
 * stays occupied until the client asks with LobbySyncTechTreesReq. Most handlers end in Tell,
 * which sends the whole state.
 */
#include "standin/goods/TechTrees.h"

#include "config/QuickFinish.h"
#include "config/tables/shop.h"
#include "config/tables/tech.h"
#include "protocol/messages/lobby/common.h"
#include "protocol/messages/lobby/gang_techtree.h"
#include "protocol/messages/lobby/login.h"
#include "standin/goods/StudyTime.h"
#include "standin/world/Deeds.h"
#include "standin/world/Feature.h"
#include "standin/world/Refusals.h"

#include <algorithm>

// The trees of the lobby with their laboratories.

namespace standin {

using namespace qv;
using qvio::Share;

namespace {

constexpr int32_t SecondLab = 100;   // diamonds
constexpr int32_t StudyNotes = 2401; // what handing out the points anew takes
constexpr int32_t NotesNeeded = 1;

// Empty while tech is 0, at work while isDone is false, then done until the player is told. The
// level has already gone up when isDone is set.
struct Lab {
    int32_t tech = 0;
    int64_t end = 0;
    bool isDone = false; // and the player hasn't been told
};

// There are places for two laboratories, but just the first labNum can take new work.
struct Research {
    std::map<int32_t, int32_t> levels; // by technology
    Lab labs[2];
    int32_t labNum = 1;
    bool isKnown = false;
};

struct TreeTables {
    TTechTreesInfo techs;
    TTechTreesCost costs;
    TLobbyShop shop;
};

// The points of a tree are the sum of its levels, so no separate count can get out of step. Each
// technology in levels must be in the table; entries with level 0 do no harm.
int32_t PointsOf(const Research& research, const TTechTreesInfo& techs, int32_t tree)
{
    int32_t points = 0;
    for (const auto& [tech, level] : research.levels)
        if (techs.Get(tech)->type == tree) points += level;
    return points;
}

// A veteran has studied for long.
Research& ResearchOf(Role& role)
{
    Research& research = role.Kept<Research>();
    // std::exchange lets this happen at the first look and not again; otherwise a veteran who
    // hands out points anew would get the old ones back.
    if (!std::exchange(research.isKnown, true) && role.Kept<Deeds>().IsVeteran())
        research.levels = {{101, 10}, {102, 7}, {104, 3}, {201, 10}, {202, 10}, {203, 8}, {204, 3}, {301, 2}};
    for (Lab& lab : research.labs) {
        // isDone keeps a finished laboratory from raising the level a second time while it waits
        // to be cleared.
        if (lab.tech == 0 || lab.isDone || lab.end > Now()) continue;
        lab.isDone = true;
        research.levels[lab.tech]++;
    }
    return research;
}

void Tell(Role& role, const TreeTables& tables, Peer& client)
{
    const Research& research = ResearchOf(role);
    // A finished laboratory still shows its technology, with 0 time left, and an empty one has 0
    // for both.
    const auto left = [](const Lab& lab) { return lab.tech ? std::max<int64_t>(0, lab.end - Now()) : 0; };
    LobbyTechTreesRep::Data reply{.researchNum = research.labNum,
                                  .id1 = research.labs[0].tech,
                                  .time1 = left(research.labs[0]),
                                  .id2 = research.labs[1].tech,
                                  .time2 = left(research.labs[1]),
                                  .itemId = StudyNotes,
                                  .itemNum = NotesNeeded,
                                  .hasNum = static_cast<float>(role.purse.Count(StudyNotes)),
                                  .openSlot = SecondLab,
                                  .lastTime = -1,
                                  .lastFreeTime = role.Kept<StudyTime>().left};
    for (const auto& [tech, level] : research.levels)
        reply.techMap[tech] = Share(TechAndSkinInfo{.id = tech, .level = level});
    for (int32_t tree = 1; tree <= 3; tree++)
        reply.techNum[tree] = PointsOf(research, tables.techs, tree);
    client.Send<LobbyTechTreesRep>(reply);
}

// Its tree has enough points, and what it builds upon is complete.
template <class Levels>
bool IsOpen(const TechTreesInfo& tech, int32_t points, const Levels& levels, const TreeTables& tables)
{
    // A preTech without a row means that nothing is needed. One with a row must be at its maximum,
    // not merely begun. It is a template because the levels come from the role's map or from a
    // request.
    const TechTreesInfo* needed = tables.techs.Get(tech.preTech);
    const auto reached = levels.find(tech.preTech);
    return points >= tech.techPoint && (!needed || (reached != levels.end() && reached->second == needed->maxLevel));
}

// That in which the role wants to hand out its points anew; 0 when they aren't its own, or don't fit there.
int32_t TreeOf(const Research& research, const TreeTables& tables, const qvio::Map<int32_t, int32_t>& levels)
{
    int32_t tree = 0, points = 0;
    for (const auto& [id, level] : levels) {
        const TechTreesInfo* tech = tables.techs.Get(id);
        // Technologies of two trees in one request are refused. Negative levels are too, since a
        // -5 would make room for 5 points that the role doesn't have.
        if (!tech || level < 0 || level > tech->maxLevel || (tree != 0 && tech->type != tree)) return 0;
        tree = tech->type;
        points += level;
    }
    // Fewer points than before are accepted: with 31 in the tree, 28 pass and 32 don't. An empty
    // request has no tree and gives 0.
    return points <= PointsOf(research, tables.techs, tree) ? tree : 0;
}

// He has put all points back where they were.
bool IsAsBefore(const Research& research, const TreeTables& tables, int32_t tree,
                const qvio::Map<int32_t, int32_t>& levels)
{
    // It is enough to look at what the role has. If all of that is unchanged its points are used
    // up, and TreeOf, which must run first, has refused anything on top.
    return std::ranges::all_of(research.levels, [&](const auto& each) {
        const int32_t* anew = levels.Get(each.first);
        return tables.techs.Get(each.first)->type != tree || each.second == (anew ? *anew : 0);
    });
}

Lab* FindLab(Research& research, int32_t tech)
{
    // Searching for 0 would find an empty laboratory, so handlers that take the id from a request
    // also refuse ids below 1. The pointer leads into the role's own research, and changes through
    // it are kept.
    const auto lab = std::ranges::find(research.labs, tech, &Lab::tech);
    return lab == std::end(research.labs) ? nullptr : lab;
}

}

const std::map<int32_t, int32_t>& TechLevelsOf(Role& role)
{
    // The role can't be const here, since the look may credit research that has ended.
    return ResearchOf(role).levels;
}

int32_t BestTreeOf(Role& role, const TTechTreesInfo& techs)
{
    const Research& research = ResearchOf(role);
    // Another tree must have more points, not as many, so a role without any gets Tankers.
    int32_t best = Tankers;
    for (const int32_t tree : {Airmen, Tankers, Gunners})
        if (PointsOf(research, techs, tree) > PointsOf(research, techs, best)) best = tree;
    return best;
}

static const Feature techTrees([](World& world) {
    const auto tables =
        std::make_shared<const TreeTables>(TreeTables{world.content.ReadTable<TTechTreesInfo>("ttech_trees_info"),
                                                      world.content.ReadTable<TTechTreesCost>("ttech_trees_cost"),
                                                      world.content.ReadTable<TLobbyShop>("tlobby_shop")});
    world.OnLogin([](Role& role, LobbyLoginRep::Data& reply) { reply.techTreeFreeTime = role.Kept<StudyTime>().left; });
    world.On<LobbyTechTreesReq>([tables](const auto&, Role& role, Peer& client) { Tell(role, *tables, client); });
    world.On<LobbyTechTreesUpLevelReq>([tables](const auto& request, Role& role, Peer& client) {
        Research& research = ResearchOf(role);
        const TechTreesInfo* tech = tables->techs.Get(request.techId);
        // Searches the opened laboratories for an empty one. One that is done but not yet cleared
        // still has its technology and isn't free.
        const auto free = std::ranges::find(research.labs, research.labs + research.labNum, 0, &Lab::tech);
        const int32_t points = tech ? PointsOf(research, tables->techs, tech->type) : 0;
        // The cost follows from the points already in the tree, whichever technology is chosen.
        const TechTreesCost* cost = tech ? tables->costs.Next(points) : nullptr;
        // The same technology can't be in two laboratories, or both could raise it past its
        // maximum.
        if (!cost || free == research.labs + research.labNum || FindLab(research, tech->id) ||
            research.levels[tech->id] >= tech->maxLevel || !IsOpen(*tech, points, research.levels, *tables))
            return Refuse<LobbyTechTreesUpLevelReq>(client, NotUsable);
        // Paid after all other checks, because the laboratory starts right after it. costTime is
        // in seconds and the end in milliseconds.
        if (const int32_t refusal = Pay(role, {{GT_GOLD, cost->costGold}}))
            return Refuse<LobbyTechTreesUpLevelReq>(client, refusal);
        *free = {.tech = tech->id, .end = Now() + cost->costTime * 1000};
        Tell(role, *tables, client);
    });
    world.On<LobbyTechTreesQuickReq>([tables](const auto& request, Role& role, Peer& client) {
        Research& research = ResearchOf(role);
        Lab* lab = FindLab(research, request.techId);
        if (!lab || request.techId < 1) return Refuse<LobbyTechTreesQuickReq>(client, NotUsable);
        const int64_t left = std::max<int64_t>(0, lab->end - Now());
        int64_t& freeTime = role.Kept<StudyTime>().left;
        // Clients count whole seconds, and ask for gems when there are none.
        const int64_t skipped = freeTime < 1000 ? 0 : std::min(left, freeTime);
        // With 90 s left and 60 s of free time, 60 s are skipped for nothing and 30 s remain. The
        // next request finds no free time, pays the price for 30 s and finishes at once. Rounding
        // up makes a begun second count whole.
        const int32_t price = skipped == 0 ? config::QuickFinishCost((left + 999) / 1000) : 0;
        if (const int32_t refusal = Pay(role, {{GT_DIAMOND, price}}))
            return Refuse<LobbyTechTreesQuickReq>(client, refusal);
        freeTime -= skipped;
        // Once the end is reached, Tell goes through ResearchOf again, and the new level is
        // already in this answer.
        lab->end = skipped > 0 ? lab->end - skipped : Now();
        Tell(role, *tables, client);
    });
    world.On<LobbySyncTechTreesReq>([](const auto& request, Role& role, Peer& client) {
        Research& research = ResearchOf(role);
        Lab* lab = FindLab(research, request.techId);
        if (!lab || request.techId < 1) return Refuse<LobbySyncTechTreesReq>(client, NotUsable);
        // While work goes on at least 1 is sent, because 0 tells the client that it is done.
        const int64_t left = lab->isDone ? 0 : std::max<int64_t>(1, lab->end - Now());
        // This is what frees the laboratory for the next research, and it happens after the client
        // has asked.
        if (lab->isDone) *lab = {};
        client.Send<LobbySyncTechTreesRep>(
            {.roleId = role.id, .techId = request.techId, .techLevel = research.levels[request.techId], .time = left});
    });
    world.On<LobbyTechTreesSlotReq>([tables](const auto&, Role& role, Peer& client) {
        Research& research = ResearchOf(role);
        // Two is the most, so a role that has the second is refused before it pays.
        const int32_t refusal = research.labNum > 1 ? int32_t{SoldOut} : Pay(role, {{GT_DIAMOND, SecondLab}});
        if (refusal != 0) return Refuse<LobbyTechTreesSlotReq>(client, refusal);
        research.labNum = 2;
        Tell(role, *tables, client);
    });
    world.On<LobbyTechTreesResetReq>([tables](const auto& request, Role& role, Peer& client) {
        Research& research = ResearchOf(role);
        const int32_t tree = TreeOf(research, *tables, request.techId);
        if (tree == 0) return Refuse<LobbyTechTreesResetReq>(client, NotUsable);
        // Nothing would change, so nothing is paid and the client just gets the state.
        if (IsAsBefore(research, *tables, tree, request.techId)) return Tell(role, *tables, client);
        // Thresholds are measured by all points the tree has, while the needed technologies must
        // be complete in the new distribution. Those set to 0 needn't be open.
        const int32_t points = PointsOf(research, tables->techs, tree);
        for (const auto& [tech, level] : request.techId)
            if (level > 0 && !IsOpen(*tables->techs.Get(tech), points, request.techId, *tables))
                return Refuse<LobbyTechTreesResetReq>(client, TechIsLocked);
        // What the shop asks for the notes.
        const LobbyShop* ware = tables->shop.Get(StudyNotes);
        const Purse::Goods notes{{StudyNotes, NotesNeeded}}, gems{{GT_DIAMOND, ware ? ware->originalPrice : 0}};
        // Notes are used up first; diamonds are asked for when the purse lacks them.
        if (const int32_t refusal = Pay(role, role.purse.FindLacking(notes) == 0 ? notes : gems))
            return Refuse<LobbyTechTreesResetReq>(client, refusal);
        // The whole tree is cleared first, so technologies that the request leaves out lose their
        // levels. Other trees stay as they are.
        std::erase_if(research.levels, [&](const auto& each) { return tables->techs.Get(each.first)->type == tree; });
        for (const auto& [tech, level] : request.techId)
            research.levels[tech] = level;
        Tell(role, *tables, client);
    });
});

}
