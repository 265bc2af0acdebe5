#include "standin/battle/Alarms.h"

#include "standin/battle/Battle.h"
#include "standin/world/Inbox.h"
#include "standin/world/TextAbout.h"

// What a player has to know of his country when he isn't looking at it, or isn't there.

namespace standin {

using namespace qv;

constexpr int64_t Pause = 5 * Minute; // between two messages of one kind

struct Alarms {
    std::map<int32_t, int64_t> last; // by kind
};

static void Warn(Player& player, Inbox::Kind kind, const char* text, int64_t by, const Vector2D& place)
{
    const auto [last, isFirst] = player.Kept<Alarms>().last.try_emplace(kind);
    if (!isFirst && last->second + Pause > Now()) return;
    last->second = Now();
    const auto foe = player.field.Sides().find(by);
    const std::string name = foe == player.field.Sides().end() ? "" : foe->second.name;
    const auto message = Inbox::Tell(player.battle.id, kind, TextAbout(name, text));
    message->pos = place;
    message->battleId = player.battle.row.id;
    message->_paramObj = Inbox::ParamsOf(player.battle.id);
    player.role.Kept<Inbox>().Put(message);
}

void WarnOfAttack(Player& player, int64_t by, const Unit& target)
{
    if (!player.connection.expired() && target.seenBy.contains(player.roleId)) return; // he sees it
    struct Alarm {
        Inbox::Kind kind;
        const char* text;
    };
    // By a player, or by raiders: they are many.
    static constexpr Alarm Troop[] = {{Inbox::ArmyUnderAttack, "##TOLD_ATTACK_TROOP"},
                                      {Inbox::ArmyUnderAttackByNpc, "##TOLD_RAID_TROOP"}};
    static constexpr Alarm Building[] = {{Inbox::BuildUnderAttack, "##TOLD_ATTACK_BUILDING"},
                                         {Inbox::BuildUnderAttackByNpc, "##TOLD_RAID_BUILDING"}};
    const auto& [kind, text] = (IsTroop(target.state) ? Troop : Building)[MapObjId::isNpc(by)];
    Warn(player, kind, text, by, target.state.curpos);
}

void TellOfLastCity(Player& player, int64_t by)
{
    Warn(player, Inbox::PlayerOwnNoneCity, "##TOLD_NO_CITY", by, player.side.home);
}

}
