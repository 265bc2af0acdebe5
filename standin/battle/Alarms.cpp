#include "standin/battle/Alarms.h"

#include "standin/battle/Battle.h"
#include "standin/world/Inbox.h"
#include "standin/world/RoleBattles.h"
#include "standin/world/TextAbout.h"

// What a player has to know of his country when he isn't looking at it, or isn't there.

namespace standin {

using namespace qv;

constexpr int64_t Pause = 5 * Minute; // between two messages that say the same

struct Alarms {
    std::map<std::string_view, int64_t> last; // by text
};

static void Warn(Player& player, Inbox::Kind kind, const char* text, int64_t by, const Vector2D& place)
{
    if (player.side.hasGivenUp || player.role.Kept<RoleBattles>().Find(player.battle.id)) return; // it is over for him
    const auto [last, isFirst] = player.Kept<Alarms>().last.try_emplace(text);
    if (!isFirst && last->second + Pause > Now()) return;
    last->second = Now();
    const auto foe = player.field.Sides().find(by);
    const std::string name = foe == player.field.Sides().end() ? "" : foe->second.name;
    // What raiders do, who are many, takes no place of what players did.
    const int64_t id = MapObjId::isNpc(by) ? -player.battle.id : player.battle.id;
    const auto message = Inbox::Tell(id, kind, TextAbout(name, text, player.battle.row._name));
    message->pos = place;
    message->battleId = player.battle.row.id;
    message->_paramObj = Inbox::ParamsOf(player.battle.id);
    player.role.Kept<Inbox>().Put(message);
}

void WarnOfAttack(Player& player, int64_t by, const Unit& target)
{
    if (!player.connection.expired() && target.seenBy.contains(player.roleId)) return; // he sees it
    const bool isRaid = MapObjId::isNpc(by);
    if (IsTroop(target.state))
        Warn(player, Inbox::ArmyUnderAttack, isRaid ? "##TOLD_RAID_TROOP" : "##TOLD_ATTACK_TROOP", by,
             target.state.curpos);
    else
        Warn(player, Inbox::BuildUnderAttack, isRaid ? "##TOLD_RAID_BUILDING" : "##TOLD_ATTACK_BUILDING", by,
             target.state.curpos);
}

void TellOfLostCity(Player& player, int64_t by, const EnterAttr& city)
{
    const bool isLast = player.field.land.CitiesOf(player.side).cities.size() < 2;
    if (player.connection.expired() && !isLast)
        Warn(player, Inbox::CenterBuildingDestroyed, "##TOLD_LOST_CITY", by, city.curpos);
}

void TellOfLastCity(Player& player, int64_t by)
{
    Warn(player, Inbox::PlayerOwnNoneCity, "##TOLD_NO_CITY", by, player.side.home);
}

}
