#pragma once

#include "protocol/messages/lobby/common.h"
#include "protocol/messages/lobby/login.h"
#include "standin/net/ServerThread.h"
#include "standin/world/Alliances.h"
#include "standin/world/Now.h"
#include "standin/world/Published.h"
#include "standin/world/Role.h"
#include "standin/world/Start.h"
#include "standin/world/WrittenAnswers.h"

namespace standin {

// What lobby and battles share: the roles, their alliances, and features that answer in both.
class World : public Keeper {
public:
    World(const Published& content, ServerThread& thread, Start start);

    const Published& content;
    const qv::TLobbyRoleLevel ranks;
    ServerThread& thread; // for a feature with a server of its own
    Alliances alliances;
    // What is invented counts its dates from then on: a window that is opened again shows the same ones.
    const int64_t begun = Now();

    // None before it is made.
    Role* Find(int64_t id);
    // A new one begins as `start` says.
    Role& Make(int64_t id);
    // Somebody whom nobody plays. Without an id he gets the next one.
    Role& MakeAbsent(const std::string& name, int64_t id = 0);
    std::map<int64_t, Role>& Roles() { return roles; }

    // Answers a role, wherever it is.
    template <class Request>
    void On(std::function<void(const typename Request::Data&, Role&, Peer&)> answer)
    {
        answers[Request::PROTOCOL_TYPE] = [answer = std::move(answer)](const qvio::Body& body, Role& role,
                                                                       Peer& client) {
            answer(*static_cast<const typename Request::Data*>(body.Get()), role, client);
        };
    }
    // Adds to what the lobby tells a role that logs in.
    void OnLogin(std::function<void(Role&, qv::LobbyLoginRep::Data&)> tell) { logins.push_back(std::move(tell)); }
    void CompleteLogin(Role& role, qv::LobbyLoginRep::Data& reply);
    // The same for the lobby's regular answer: what is new, see Reminders.h.
    void OnPoll(std::function<void(Role&, qv::LobbySynPoolRep::Data&)> tell) { polls.push_back(std::move(tell)); }
    void CompletePoll(Role& role, qv::LobbySynPoolRep::Data& reply);
    // What lobby and battle don't answer themselves: a feature does, or a file. There may be no role yet.
    void Answer(const qvio::ProtocolItem& request, const qvio::Body& body, Role* role, Peer& client);
    // What the file says, also where code answers (ReadAnswer.h).
    void AnswerByFile(const qvio::ProtocolItem& request, const qvio::Body& body, Role* role, Peer& client);

private:
    const Start start;
    std::map<int64_t, Role> roles;
    int64_t lastAbsent = 1000000; // Forces::Enemy
    std::vector<std::function<void(Role&, qv::LobbyLoginRep::Data&)>> logins;
    std::vector<std::function<void(Role&, qv::LobbySynPoolRep::Data&)>> polls;
    std::map<int32_t, std::function<void(const qvio::Body&, Role&, Peer&)>> answers;
    WrittenAnswers written;
};

}
