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

// Somebody in a battle. He stays when his connection is lost.
struct Player {
    int64_t roleId;
    Role& role;
    Battle& battle;
    Battlefield& field;
    Side& side;
    std::weak_ptr<Peer> connection{};
    Staff staff{};
    qvio::Octets told{}; // of the role, the last time
};

struct Battle : Keeper {
    Battle(int32_t id, const qv::Battlefield& row, const Ground& ground, const qv::TCombatWeaponInfo& weapons)
        : id(id), row(row), field(ground, weapons)
    {
    }

    const int32_t id;
    const qv::Battlefield& row;
    const int64_t start = Now(); // milliseconds since 1970 (UTC)
    Battlefield field;
    std::map<int64_t, Player> players{};
    int64_t nextLook = 0, nextMinute = start + Minute;
};

// Also with what the cities have in store. Gives the reason when there is too little, and 0 else.
int32_t Pay(Player& player, const Purse::Goods& cost);
void GiveBack(Player& player, const Purse::Goods& paid);

// It waits in its camp.
void TellFormed(const Player& player, const qv::EnterAttr& troop);

constexpr int32_t Bounty = 60; // money, for each raider who is beaten

// The first leads.
std::vector<qvio::Shared<qv::LogicMemnberRankInfo>> RankPlayers(const Battle& battle);
std::vector<qvio::Shared<qv::LogicGangRankInfo>> RankAlliances(const Battle& battle);
void TellRank(const Player& player, Peer& client);

// Where enemies come back, and when.
std::vector<qvio::Shared<qv::NpcRefreshBean>> ReturnPoints(Battle& battle);

}
