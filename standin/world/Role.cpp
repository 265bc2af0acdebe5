#include "standin/world/Role.h"

#include "protocol/messages/ls/login.h"

namespace standin {

using qv::SynRoleInfoDynamic;

Role::Role(int64_t id) : id(id), name(id == 1 ? "Commander" : "Commander " + std::to_string(id))
{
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
    for (const auto& [pid, body] : std::exchange(news, {}))
        client.Send(pid, body.View());
}

// The lobby's replies tell by themselves.
void Role::TellPurse()
{
    const auto client = battle.lock();
    if (!client) return;
    const int32_t money = purse.Count(qv::GT_MONEY);
    client->Send<SynRoleInfoDynamic>({.infos = {{SynRoleInfoDynamic::Money, money},
                                                {SynRoleInfoDynamic::Gold, money},
                                                {SynRoleInfoDynamic::Diamond, purse.Count(qv::GT_DIAMOND)},
                                                {SynRoleInfoDynamic::Crystal, purse.Count(qv::GT_CRYSTAL)}}});
}

}
