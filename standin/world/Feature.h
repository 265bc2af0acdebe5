#pragma once

#include "standin/world/World.h"

namespace standin {

// A part of the game that remembers, in one file that nobody else has to know:
//
//     static const Feature friends([](World& world) {
//         world.On<LobbyFriendListReq>([](const auto& request, Role& role, Peer& client) { ... });
//     });
template <class Server>
class FeatureOf {
public:
    using Start = void (*)(Server& server);

    explicit FeatureOf(Start start) { All().push_back(start); }
    static void StartAll(Server& server)
    {
        for (const Start start : All())
            start(server);
    }

private:
    static std::vector<Start>& All()
    {
        static std::vector<Start> all;
        return all;
    }
};

using Feature = FeatureOf<World>;

}
