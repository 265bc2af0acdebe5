#pragma once

#include "standin/World.h"
#include "standin/net/Answers.h"

#include <map>

namespace qv {
struct LobbyBattlecopyBean;
}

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

    // New roles are led into a battle right after their first login.
    bool teachesNewRoles = false;
    // Other devices took over: the client hears it with its next poll.
    void EndSessions();

private:
    struct Login {
        std::string session;
        int64_t registerTime = 0;
        // Since it has queued for the battle; and it has not been told yet.
        bool plays = false, isNews = false;
    };

    void AnswerLoading(Answers& answers);
    void AnswerLogin(Answers& answers);
    void AnswerSession(Answers& answers);
    void AnswerBattles(Answers& answers);
    void AnswerRooms(Answers& answers);
    void AnswerMessages(Answers& answers);

    qv::LobbyBattlecopyBean BattleOf(int64_t roleId) const;
    std::string RoleIdText(int64_t roleId, int64_t userId) const;

    World& world;
    const Published& content;
    std::function<Addresses()> addresses;
    std::map<std::string, int32_t> accounts;
    std::map<int64_t, Login> roles; // by the account's number, which is the role's too
    int logins = 0;
};

}
