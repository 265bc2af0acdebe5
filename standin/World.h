#pragma once

#include "standin/Now.h"
#include "standin/Published.h"
#include "standin/Role.h"
#include "standin/WrittenAnswers.h"

namespace standin {

// What lobby and battles share: the roles, and features that answer in both.
class World {
public:
    explicit World(const Published& content);

    const Published& content;

    // None before it is made.
    Role* Find(int64_t id);
    Role& Make(int64_t id) { return roles.try_emplace(id, id).first->second; }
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
    // What lobby and battle don't answer themselves: a feature does, or a file. There may be no role yet.
    void Answer(const qvio::ProtocolItem& request, const qvio::Body& body, Role* role, Peer& client);

private:
    std::map<int64_t, Role> roles;
    std::map<int32_t, std::function<void(const qvio::Body&, Role&, Peer&)>> answers;
    WrittenAnswers written;
};

}
