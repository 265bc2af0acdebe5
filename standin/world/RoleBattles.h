#pragma once

#include "protocol/messages/lobby/battle.h"
#include "standin/world/Now.h"
#include "standin/world/Outcome.h"

#include <algorithm>
#include <map>
#include <utility>
#include <vector>

namespace standin {

// The battles of a role.
struct RoleBattles {
    struct One {
        int32_t state; // by the constants of LobbyBattlecopyBean
        int64_t room = 0;
        int64_t since = 0; // milliseconds since 1970 (UTC)
        int32_t ended = 0; // its number, once it has
    };
    struct Result {
        int32_t id, battlefield;
        int64_t since;
        Outcome outcome;
        bool isTaken = false;   // the reward
        bool isGivenUp = false; // and brings none
    };
    std::map<int32_t, One> all; // that it waits for, is in, or has a reward from, one on each battlefield
    std::vector<Result> results;
    bool isNews = false;     // the client has not been told
    bool isRoomNews = false; // nor who has come to his room, or left it
    int64_t rewardedOn = 0;  // the last day whose reward it has had, in whatever battle, counted since 1970

    bool Has(int32_t battlefield, int32_t state) const
    {
        const auto found = all.find(battlefield);
        return found != all.end() && found->second.state == state;
    }
    void Set(int32_t battlefield, int32_t state, int64_t room = 0)
    {
        all[battlefield] = {.state = state, .room = room, .since = Now()};
        isNews = true;
    }
    // Its reward waits.
    void End(const Result& result)
    {
        all[result.battlefield] = {.state = qv::LobbyBattlecopyBean::Ended, .since = result.since, .ended = result.id};
        results.push_back(result);
        isNews = true;
    }
    void GiveUp(Result result)
    {
        all.erase(result.battlefield);
        result.isGivenUp = true;
        results.push_back(std::move(result));
        isNews = true;
    }
    // None when no such battle of the role has ended.
    Result* Find(int32_t id)
    {
        const auto found = std::ranges::find(results, id, &Result::id);
        return found == results.end() ? nullptr : &*found;
    }
};

}
