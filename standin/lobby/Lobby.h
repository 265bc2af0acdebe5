#pragma once

#include "config/tables/battlefield.h"
#include "standin/net/Answers.h"
#include "standin/world/RoleBattles.h"
#include "standin/world/World.h"

#include <map>
#include <optional>

namespace standin {

// Knows each account that logged in since the start, and has a battlefield for each role.
class Lobby {
public:
    // Where the client finds the servers: "127.0.0.1:80".
    struct Addresses {
        std::string lobby, battle;
    };

    Lobby(World& world, std::function<Addresses()> addresses);

    Answers MakeAnswers();

    // Other devices took over: the client hears it with its next poll.
    void EndSessions();

private:
    struct Login {
        std::string session;
        int64_t registerTime = 0;
        std::optional<int64_t> closing; // since when the account is to be closed
    };

    void AnswerLoading(Answers& answers);
    void AnswerLogin(Answers& answers);
    void AnswerSession(Answers& answers);
    void AnswerBattles(Answers& answers);
    void AnswerRooms(Answers& answers);
    void AnswerResults(Answers& answers);
    void AnswerMessages(Answers& answers);

    qv::LobbyBattlecopyBean Show(int64_t roleId, int32_t battlefield, const RoleBattles::One& battle) const;
    RoleBattles& BattlesOf(int64_t roleId) { return world.Make(roleId).Kept<RoleBattles>(); }
    // It has to be taken before the role enters another battle there.
    bool HasReward(int64_t roleId, int32_t battlefield)
    {
        return BattlesOf(roleId).Has(battlefield, qv::LobbyBattlecopyBean::Ended);
    }
    void DropBattle(int64_t roleId, int32_t battlefield);
    std::string RoleIdText(int64_t roleId, int64_t userId) const;

    World& world;
    const Published& content;
    std::function<Addresses()> addresses;
    const qv::TBattlefield battlefields;
    std::map<std::string, int32_t> accounts;
    std::map<int64_t, Login> roles; // by the account's number, which is the role's too
    int logins = 0;
};

}
