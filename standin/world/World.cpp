/*
 * Holds the roles and leads requests to whoever answers them. Answer tries the handler registered
 * for the request's id and falls back to AnswerByFile, which gathers facts about the role for the
 * written answers. CompleteLogin and CompletePoll let the registered callbacks add to a reply in
 * the order of their registration.
 */
#include "standin/world/World.h"

#include "standin/world/Feature.h"
#include "standin/world/Looks.h"
#include "standin/world/ScoreLevels.h"

namespace standin {

using qv::LobbyLoginRep;
using qv::LobbySynPoolRep;

World::World(const Published& content, ServerThread& thread, Start start)
    : content(content), ranks(content.ReadTable<qv::TLobbyRoleLevel>("tlobby_role_level")), thread(thread),
      start(std::move(start))
{
    // Comes last, when all members are built, since the features are handed the world itself.
    Feature::StartAll(*this);
}

Role* World::Find(int64_t id)
{
    const auto found = roles.find(id);
    return found == roles.end() ? nullptr : &found->second;
}

Role& World::Make(int64_t id)
{
    // The role is built inside the map, for it can't be moved. Map nodes stay in place, so the
    // reference holds even when Apply adds an absent chief.
    const auto [found, isNew] = roles.try_emplace(id, id);
    if (!isNew) return found->second;
    found->second.ranks = &ranks;
    start.Apply(*this, found->second);
    return found->second;
}

Role& World::MakeAbsent(const std::string& name, int64_t id)
{
    if (id == 0) id = ++lastAbsent;
    // A role that already has this id is only renamed. A new one gets neither ranks nor the start.
    Role& role = roles.try_emplace(id, id).first->second;
    role.name = name;
    return role;
}

void World::CompleteLogin(Role& role, LobbyLoginRep::Data& reply)
{
    for (const auto& tell : logins)
        tell(role, reply);
}

void World::CompletePoll(Role& role, qv::LobbySynPoolRep::Data& reply)
{
    for (const auto& tell : polls)
        tell(role, reply);
}

void World::Answer(const qvio::ProtocolItem& request, const qvio::Body& body, Role* role, Peer& client)
{
    const auto answer = answers.find(request._id);
    // Before there is a role, even a request with a handler goes to the files.
    if (role && answer != answers.end()) return answer->second(body, *role, client);
    AnswerByFile(request, body, role, client);
}

// All that he has ever earned, not just since his last promotion.
static int32_t AllExperience(const Role::Rank& rank, const qv::TLobbyRoleLevel& ranks)
{
    // The rank holds only what is left since the last promotion, so what each lower level took is
    // added again.
    int32_t all = rank.experience;
    for (const qv::LobbyRoleLevel& each : ranks._data)
        if (each.level < rank.level) all += each.exp;
    return all;
}

void World::AnswerByFile(const qvio::ProtocolItem& request, const qvio::Body& body, Role* role, Peer& client)
{
    Facts facts{.now = begun};
    if (role) {
        const Purse& purse = role->purse;
        const Alliance* alliance = alliances.Of(role->id);
        // The whole struct is replaced, so the date is carried over.
        facts = {.now = facts.now,
                 .roleId = role->id,
                 .roleName = role->name,
                 .gold = purse.Count(qv::GT_GOLD),
                 .gem = purse.Count(qv::GT_DIAMOND),
                 .crystal = purse.Count(qv::GT_CRYSTAL),
                 .level = role->rank.level,
                 .experience = AllExperience(role->rank, ranks),
                 .score = ScoreOf(*role),
                 .scoreLevel = ScoreLevelOf(*this, *role).level,
                 .head = Looks::Of(*role).head,
                 .headFrame = Looks::Of(*role).frame,
                 .headOf = Looks::FirstHead};
        if (alliance) facts.gangName = alliance->name;
    }
    written.Give(request, body, facts, client);
}

}
