/*
 * Tells a role's client what changes and moves goods in and out of its purse. Tell sends at once
 * while the battle's connection lives and otherwise stores the message for HandOverNews. Pay and
 * Give change the purse, whose onChange is bound to TellPurse.
 */
#include "standin/world/Role.h"

#include "protocol/messages/ls/login.h"
#include "standin/world/Refusals.h"

namespace standin {

using qv::SynRoleInfoDynamic;

Role::Role(int64_t id) : id(id), name(id == 1 ? "Commander" : "Commander " + std::to_string(id))
{
    // The callback holds this, so a Role must stay where it is built: it can be neither copied nor
    // moved.
    purse.onChange = [this] { TellPurse(); };
}

void Role::Tell(int32_t pid, qvio::Octets body)
{
    if (const auto client = battle.lock())
        client->Send(pid, body.View());
    else
        news.emplace_back(pid, std::move(body));
}

void Role::HandOverNews(Peer& client)
{
    // The exchange empties news before the first send, so each message is handed over once.
    for (const auto& [pid, body] : std::exchange(news, {}))
        client.Send(pid, body.View());
}

// The lobby's replies tell by themselves.
void Role::TellPurse()
{
    const auto client = battle.lock();
    if (!client) return;
    client->Send<SynRoleInfoDynamic>({.infos = {{SynRoleInfoDynamic::Gold, purse.Count(qv::GT_GOLD)},
                                                {SynRoleInfoDynamic::Diamond, purse.Count(qv::GT_DIAMOND)},
                                                {SynRoleInfoDynamic::Crystal, purse.Count(qv::GT_CRYSTAL)}}});
}

static int32_t WhyLacking(int32_t goods)
{
    switch (goods) {
    case qv::GT_GOLD:
        return LackGold;
    case qv::GT_DIAMOND:
        return LackGem;
    case qv::GT_CRYSTAL:
        return LackCrystals;
    default:
        return LackItems;
    }
}

int32_t Pay(Role& role, const Purse::Goods& cost)
{
    // The whole cost is checked before Take, so a refusal leaves the purse as it was.
    if (const int32_t lacking = role.purse.FindLacking(cost)) return WhyLacking(lacking);
    role.purse.Take(cost);
    return 0;
}

static void Promote(Role& role)
{
    // At level 2 with 300 of 250, the role becomes level 3 with 50 left, then the new level is
    // tried in turn.
    Role::Rank& rank = role.rank;
    const qv::LobbyRoleLevel* next = role.ranks ? role.ranks->Get(rank.level + 1) : nullptr;
    if (!next || rank.experience < rank.next) return;
    rank = {next->level, rank.experience - rank.next, next->exp};
    Promote(role);
}

void Give(Role& role, const Purse::Goods& goods)
{
    // Experience is drawn out of a copy, so that it counts for the rank and never lands in the
    // purse.
    Purse::Goods owned = goods;
    for (const int32_t experience : {qv::GT_EXP, qv::GT_CHARACTEREXP}) {
        const auto earned = owned.extract(experience);
        if (!earned.empty()) role.rank.experience += earned.mapped();
    }
    Promote(role);
    role.purse.Add(owned);
}

}
