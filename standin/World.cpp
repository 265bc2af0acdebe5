/*
 * Keeps the roles and hands requests to the features that registered for them with On, or else to
 * the written answers.
 */
#include "standin/World.h"

#include "standin/Feature.h"

namespace standin {

World::World(const Published& content) : content(content)
{
    // In the body, so that the map of answers exists when features add to it.
    Feature::StartAll(*this);
}

Role* World::Find(int64_t id)
{
    const auto found = roles.find(id);
    return found == roles.end() ? nullptr : &found->second;
}

void World::Answer(const qvio::ProtocolItem& request, const qvio::Body& body, Role* role, Peer& client)
{
    const auto answer = answers.find(request._id);
    // Features need a role: a request without one goes to the written answers, even if a feature
    // has registered for it.
    if (role && answer != answers.end()) return answer->second(body, *role, client);
    Facts facts{.now = Now()};
    if (role) {
        const Purse& purse = role->purse;
        facts = {facts.now,
                 role->id,
                 role->name,
                 purse.Count(qv::GT_MONEY),
                 purse.Count(qv::GT_DIAMOND),
                 purse.Count(qv::GT_CRYSTAL)};
    }
    written.Give(request, body, facts, client);
}

}
