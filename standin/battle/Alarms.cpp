/*
 * Decides which events of a battle reach a player's inbox, and writes those messages.
 * WarnOfAttack, TellOfLostCity and TellOfLastCity choose kind and text; Warn and Remember then ask
 * IsNews and store the message. The times of the last messages are kept with the player in Alarms,
 * and a yes from IsNews starts the next pause, so it has to be the last condition asked.
 */
#include "standin/battle/Alarms.h"

#include "standin/battle/Battle.h"
#include "standin/world/Inbox.h"
#include "standin/world/RoleBattles.h"
#include "standin/world/TextAbout.h"

#include <utility>

// What a player has to know of his country when he isn't looking at it, or isn't there.

namespace standin {

using namespace qv;

constexpr int64_t Pause = 5 * Minute; // between two messages that say the same

struct Alarms {
    // The key only points to its text, so a text must outlive the player. The callers here pass
    // string literals.
    std::map<std::pair<Inbox::Kind, std::string_view>, int64_t> last; // by text
};

static bool IsNews(Player& player, Inbox::Kind kind, const char* text)
{
    if (player.side.hasGivenUp || player.role.Kept<RoleBattles>().Find(player.battle.id)) return false; // it is over
    // A new key passes at once. Later, a message told at minute 0 is refused at minute 4, which
    // doesn't lengthen the pause, and passes again at minute 5.
    const auto [last, isFirst] = player.Kept<Alarms>().last.try_emplace({kind, text});
    if (!isFirst && last->second + Pause > Now()) return false;
    last->second = Now();
    return true;
}

static qvio::Shared<LobbyPushInfo> Tell(const Player& player, int64_t id, Inbox::Kind kind, const char* text,
                                        const std::string& by)
{
    const auto message = Inbox::Tell(id, kind, TextAbout(by, text, player.battle.row._name));
    message->battleId = player.battle.row.id;
    message->_paramObj = Inbox::ParamsOf(player.battle.id);
    return message;
}

static void Warn(Player& player, Inbox::Kind kind, const char* text, int64_t by, const Vector2D& place)
{
    if (!IsNews(player, kind, text)) return;
    const auto foe = player.field.Sides().find(by);
    // What raiders do, who are many, takes no place of what players did.
    const int64_t id = MapObjId::isNpc(by) ? -player.battle.id : player.battle.id;
    // An attacker who has no side in the field is left without a name.
    const auto message = Tell(player, id, kind, text, foe == player.field.Sides().end() ? "" : foe->second.name);
    message->pos = place;
    player.role.Kept<Inbox>().Put(message);
}

// Between alliances all can be read later, also what he has seen.
static void Remember(Player& player, int64_t by, const char* text)
{
    const auto foe = player.field.Sides().find(by);
    const bool isWar = foe != player.field.Sides().end() && foe->second.alliance > 0 && player.side.alliance > 0;
    if (!isWar || !IsNews(player, Inbox::GangEnemyLog, text)) return;
    // Its id is the time, where Warn uses the battle's number.
    const auto deed = Tell(player, Now(), Inbox::GangEnemyLog, text, foe->second.allianceName);
    deed->isNew = false;
    player.role.Kept<Inbox>().messages.push_back(deed);
}

void WarnOfAttack(Player& player, int64_t by, const Unit& target)
{
    // Has a pause of its own, even where Warn uses the same text, because the kind is part of the
    // key.
    Remember(player, by, IsTroop(target.state) ? "##TOLD_ATTACK_TROOP" : "##TOLD_ATTACK_BUILDING");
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
    Remember(player, by, "##TOLD_LOST_CITY");
    // With fewer than two cities the inbox gets no warning from here: TellOfLastCity has its own.
    const bool isLast = player.field.land.CitiesOf(player.side).cities.size() < 2;
    if (player.connection.expired() && !isLast)
        Warn(player, Inbox::CenterBuildingDestroyed, "##TOLD_LOST_CITY", by, city.curpos);
}

void TellOfLastCity(Player& player, int64_t by)
{
    // Goes also to a player who is connected, unlike the warning of a lost city. The place shown
    // is his home, as there is no city left to point to.
    Warn(player, Inbox::PlayerOwnNoneCity, "##TOLD_NO_CITY", by, player.side.home);
}

}
