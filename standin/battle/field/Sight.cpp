/*
 * Works out what has to be sent to a player as units cross the edge of his view. Each unit keeps
 * in seenBy the sides that have been told of it, and AddChanges compares these marks with the
 * present view, so that only differences are sent. Show and a first Look wipe the side's marks
 * beforehand, which makes everything in view count as new.
 */
#include "standin/battle/field/Sight.h"

#include "protocol/messages/client/view.h"
#include "standin/battle/field/Places.h"

namespace standin {

using namespace qv;
using qvio::Share;

static bool IsInView(const Side& side, const Unit& unit)
{
    // Inside a base or ship a unit is out of everybody's view, so going in is reported as leaving.
    if (unit.house) return false;
    // Measured from the lower left corner, edges included: a view at (100, 100) of size 50 by 50
    // reaches from 100 to 150 both ways.
    const Vector2D from = unit.state.curpos - side.view.bottomLeft;
    return from.x >= 0 && from.y >= 0 && from.x <= side.view.viewSize.x && from.y <= side.view.viewSize.y;
}

// At whom it fires, or where to. Whoever comes later hasn't heard of it.
static void AddFight(const Forces& forces, const Unit& unit, auto& fights)
{
    if (!Has(unit.state, MapObjState::ATTACK)) return;
    FightObjAttr fight{.attackerId = unit.state.id, .attackerPos = unit.state.curpos};
    // The target is kept as an id, so it has to be looked up each time. If nothing is found and no
    // place is being shelled, no fight is added.
    const Unit* foe = unit.target ? forces.Find(*unit.target) : nullptr;
    if (unit.shelled) {
        fight.defenderPos = *unit.shelled;
    } else if (foe) {
        fight.defenderId = foe->state.id;
        fight.defenderPos = foe->state.curpos;
    } else {
        return;
    }
    fights.push_back(Share(fight));
}

// Adds who has come into view and who has left it.
template <class News>
static void AddChanges(Forces& forces, const Side& side, News& entering, auto& leaving)
{
    for (Unit& unit : forces.units)
        if (IsInView(side, unit)) {
            // The insertion fails for a side that is already marked: it has been told of this
            // unit.
            if (!unit.seenBy.insert(side.id).second) continue;
            entering.enterList.push_back(Share(unit.state));
            AddFight(forces, unit, entering.fightObjList);
        } else if (unit.seenBy.erase(side.id) > 0) {
            leaving.leaveList.push_back(unit.state.id);
        }
}

void Sight::Show(Side& side, std::weak_ptr<Peer> peer, const ViewParam& view)
{
    side.player = std::move(peer);
    side.view = view;
    for (Unit& unit : forces.units)
        unit.seenBy.erase(side.id);
    // With the marks gone nothing can leave, so the second list stays empty and isn't sent.
    MoveToEnter::Data entering{.facilityShadows = engineers.Plans(side)};
    MoveToLeave::Data leaving;
    AddChanges(forces, side, entering, leaving);
    Forces::Tell<MoveToEnter>(side, entering);
    // The message above has no list of what can be attacked; this one brings it. The marks are set
    // by now, so no unit is announced twice.
    if (borders.onlyNeighbours) Look(side, {}, view, false);
}

void Sight::Look(Side& side, const MapId& map, const ViewParam& view, bool isFirst)
{
    side.view = view;
    ChangeViewRes::Data news{.mapId = map, .view = view, .facilityShadows = engineers.Plans(side)};
    if (borders.onlyNeighbours) news.canBeAttackedList = borders.Reachable(side);
    if (isFirst)
        for (Unit& unit : forces.units)
            unit.seenBy.erase(side.id);
    // This message has both lists, so it is passed for those who enter and for those who leave.
    AddChanges(forces, side, news, news);
    Forces::Tell<ChangeViewRes>(side, news);
}

void Sight::Pass()
{
    for (const auto& [id, side] : forces.sides) {
        MoveToEnter::Data entering;
        MoveToLeave::Data leaving;
        AddChanges(forces, side, entering, leaving);
        if (!entering.enterList.empty()) Forces::Tell<MoveToEnter>(side, entering);
        if (!leaving.leaveList.empty()) Forces::Tell<MoveToLeave>(side, leaving);
    }
}

}
