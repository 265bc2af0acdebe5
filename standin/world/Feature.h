#pragma once

#include "standin/world/World.h"

namespace standin {

// A part of the game that remembers, in one file that nobody else has to know:
//
//     static const Feature friends([](World& world) {
//         world.On<LobbyFriendListReq>([](const auto& request, Role& role, Peer& client) { ... });
//     });
class Feature {
public:
    using Start = void (*)(World& world);

    explicit Feature(Start start) { All().push_back(start); }
    static void StartAll(World& world)
    {
        for (const Start start : All())
            start(world);
    }

private:
    static std::vector<Start>& All()
    {
        static std::vector<Start> all;
        return all;
    }
};

}
