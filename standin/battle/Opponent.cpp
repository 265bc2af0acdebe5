#include "standin/battle/BattleServer.h"

#include <utility>

// Where land votes, the opponent whom nobody plays wants more of it: from his capital come companies for what no player
// has, and for the citadel, whoever holds it.

namespace standin {

using namespace qv;

constexpr int64_t CompanyEvery = 10 * Minute;

namespace {

struct Campaign {
    int64_t next = Now() + CompanyEvery; // milliseconds since 1970
};

}

// The nearest land that is free, and only then the citadel of somebody who fights him.
static const Unit* ChooseAim(const Battlefield& field, const Side& side)
{
    const Unit *citadel = field.land.Citadel(), *aim = nullptr;
    const auto isFree = [](const Unit& unit) { return MapObjId::isNpc(unit.state.id.owner); };
    const auto rank = [&](const Unit& unit) {
        return std::pair(!isFree(unit), Distance(unit.state.curpos, side.home));
    };
    for (const Unit& unit : field.Units()) {
        const bool isWanted = &unit == citadel ? field.diplomacy.AreFoes(side.id, unit.state.id.owner)
                                               : unit.state.objAttr.weaType == Weapon::Works && isFree(unit);
        if (isWanted && (!aim || rank(unit) < rank(*aim)) && field.borders.IsInReach(side, unit)) aim = &unit;
    }
    return aim;
}

static void SendCompany(Battlefield& field)
{
    Side& side = field.Join(Forces::Enemy, "");
    const Unit *capital = field.Find(side.city), *aim = ChooseAim(field, side);
    if (!capital || Has(capital->state, MapObjState::RUIN) || !aim) return;
    const MapObjId goal = aim->state.id;
    for (const int32_t weapon : {Weapon::Tank, Weapon::Tank, Weapon::Artillery, Weapon::Artillery}) {
        const MapObjId troop = field.bases.PutInto(side, weapon, 1, side.city).state.id;
        field.marches.GoTo(side, troop, Marches::Attack, goal);
        if (weapon == Weapon::Tank) field.marches.GoTo(side, troop, Marches::Capture, goal, true);
    }
}

static const BattleFeature opponent([](BattleServer& server) {
    server.OnOpen([](Battle& battle) { battle.Kept<Campaign>(); }); // its time begins
    server.EachStep([](Battle& battle) {
        Campaign& campaign = battle.Kept<Campaign>();
        if (battle.row.voteNeedPercent == 0 || Now() < campaign.next) return;
        campaign.next = Now() + CompanyEvery;
        SendCompany(battle.field);
    });
});

}
