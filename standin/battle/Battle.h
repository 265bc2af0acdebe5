#pragma once

#include "config/tables/battlefield.h"
#include "config/tables/weapon.h"
#include "protocol/messages/ls/view.h"
#include "standin/battle/Staff.h"
#include "standin/battle/field/Battlefield.h"
#include "standin/net/Answers.h"
#include "standin/world/Now.h"
#include "standin/world/Role.h"

#include <map>
#include <memory>
#include <string>
#include <vector>

namespace qv {
struct LogicGangRankInfo;
struct LogicMemnberRankInfo;
struct NpcRefreshBean;
}

namespace standin {

struct Battle;

// Somebody in a battle. He stays when his connection is lost. What features remember of him here, he keeps.
struct Player : Keeper {
    Player(Role& role, Battle& battle, Side& side);

    const int64_t roleId;
    Role& role;
    Battle& battle;
    Battlefield& field;
    Side& side;
    std::weak_ptr<Peer> connection{};
    Staff staff{};
    qvio::Octets told{}; // of the role, the last time

    // Only as long as he is here: elsewhere it would be news of a battle that he isn't in.
    template <class Message>
    void Tell(const typename Message::Data& news) const
    {
        if (const auto client = connection.lock()) client->Send<Message>(news);
    }
};

struct Battle : Keeper {
    Battle(int32_t id, const qv::Battlefield& row, const Ground& ground, const qv::TCombatWeaponInfo& weapons,
           const qv::TCombatArmyType& kinds, const Levels& levels, int64_t start)
        : id(id), row(row), start(start), field(ground, weapons, kinds, levels)
    {
    }

    const int32_t id;
    const qv::Battlefield& row;
    const int64_t start;                          // milliseconds since 1970 (UTC)
    int64_t end = start + row.timeLimit * Minute; // as well; at the latest
    bool isWon = false;                           // by its goals, and over soon
    Battlefield field;
    std::map<int64_t, Player> players{};
    int64_t nextLook = 0, nextMinute = Now() + Minute;
    int32_t product = 0; // the goods that special cities bring; 0: none
};

inline Player::Player(Role& role, Battle& battle, Side& side)
    : roleId(role.id), role(role), battle(battle), field(battle.field), side(side)
{
    staff.money = role.money.value_or(battle.row.initRoleMoney);
    staff.officers = role.Kept<LastOfficers>().ids;
}

// What lies in all of his cities together.
Purse::Goods StockOf(const Player& player);
// As for a role (Role.h), but money is that of the battle, and what lies in cities comes from there and goes there. The
// city of that building comes first, or else the capital.
[[nodiscard]] int32_t Pay(Player& player, const Purse::Goods& cost, const qv::MapObjId& place = {});
void Give(Player& player, const Purse::Goods& goods, const qv::MapObjId& place = {});

// What the player has done, for his missions here and for whatever else asks for deeds.
void Count(Player& player, DeedKind kind, int32_t what = 0, int32_t times = 1);

// What has happened to him in this battle so far.
void TellEvents(const Player& player);
// Somebody has taken it: he hears of it, and whoever had it, alone or with his alliance.
void TellCapture(const Battle& battle, int64_t by, const qv::EnterAttr& lost);
// All hear what the nuclear weapon has hit.
void TellStrike(const Battle& battle, const std::vector<qv::EnterAttr>& hit);
// Also when it doesn't stay in its camp.
void TellFormed(const Player& player, const qv::EnterAttr& troop);
// Their alliance reads what its members build and upgrade.
void TellBuilding(Battle& battle, const qv::EnterAttr& building, bool isNew);
// Also whoever it was for, when it has arrived.
void TellTransport(const Player& player, const qv::EnterAttr& from, const qv::EnterAttr& to, const Purse::Goods& load,
                   bool hasArrived);
// Supplies from one city have come down over another, for so many troops.
void TellDrop(const Player& player, const qv::EnterAttr& from, const qv::EnterAttr& to, const Purse::Goods& load,
              int32_t troops);

constexpr int32_t Bounty = 60; // money, for each raider who is beaten

// The first leads.
std::vector<qvio::Shared<qv::LogicMemnberRankInfo>> RankPlayers(const Battle& battle);
qv::LogicMemnberRankInfo RankOf(const Player& player);
int32_t AllianceRankOf(const Player& player); // 0: none
std::vector<qvio::Shared<qv::LogicGangRankInfo>> RankAlliances(const Battle& battle);
void TellRank(const Player& player, Peer& client);

// Where enemies come back, and when.
std::vector<qvio::Shared<qv::NpcRefreshBean>> ReturnPoints(Battle& battle);

}
