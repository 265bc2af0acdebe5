#pragma once

#include "config/tables/role.h"
#include "standin/net/Answers.h"
#include "standin/world/Keeper.h"
#include "standin/world/Purse.h"

#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

namespace standin {

// What lobby and battle know of a player's role.
class Role : public Keeper {
public:
    explicit Role(int64_t id);
    Role(const Role&) = delete;
    Role& operator=(const Role&) = delete;

    // In the lobby. What has been earned since the last promotion, and what the next one takes.
    struct Rank {
        int32_t level = 2, experience = 100, next = 250;
    };

    const int64_t id;
    Rank rank;
    const qv::TLobbyRoleLevel* ranks = nullptr; // all there are; without them nobody is promoted
    std::string name;
    Purse purse;
    bool isHomeless = false;        // begins without a city where players choose an area
    bool hasCitadel = false;        // holds the city where nobody starts
    bool isNewcomer = false;        // and has never been there: the server chooses
    int32_t cities = 1;             // that it begins with, where there is room for them
    std::optional<int32_t> money{}; // in place of what the battlefield gives
    bool isTaught = false;          // is led into a first battle right after the first login

    // Reaches the role's client unasked: in a battle at once, else with the lobby's reply to its next poll.
    template <class Message>
    void Tell(const typename Message::Data& news)
    {
        Tell(Message::PROTOCOL_TYPE, qvio::ToBytes(news));
    }
    // Of a battlefield with that memberType.
    void SetBattle(std::weak_ptr<Peer> connection, int32_t memberType)
    {
        battle = std::move(connection);
        battleType = memberType;
    }
    int32_t BattleType() const { return battle.expired() ? 0 : battleType; } // 0 in the lobby
    void HandOverNews(Peer& client);

private:
    void Tell(int32_t pid, qvio::Octets body);
    void TellPurse();

    std::weak_ptr<Peer> battle;
    int32_t battleType = 0;
    std::vector<std::pair<int32_t, qvio::Octets>> news; // for the lobby's next reply
};

// The one way to pay: gives 0, or the reason why it can't be, and then nothing is taken. In a battle it is the player
// who pays and gets (Battle.h), for some of it lies in his cities.
//
//     if (const int32_t refusal = Pay(role, {{GT_DIAMOND, 20}})) return Refuse<Request>(client, refusal);
[[nodiscard]] int32_t Pay(Role& role, const Purse::Goods& cost);
// The one way to get. Experience promotes the role.
void Give(Role& role, const Purse::Goods& goods);

}
