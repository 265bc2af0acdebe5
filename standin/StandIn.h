#pragma once

#include "standin/battle/BattleServer.h"
#include "standin/lobby/Lobby.h"
#include "standin/net/HttpServer.h"
#include "standin/people/Replays.h"
#include "standin/world/Published.h"

namespace standin {

// All servers that a client needs, on free ports of 127.0.0.1: gateway, lobby, files and battles.
class StandIn {
public:
    // `content` is the folder that the content compiler has made. The gateway takes that port, unless it is in use.
    explicit StandIn(const std::filesystem::path& content, Start start = {}, uint16_t wantedPort = 0);

    // The client's setting gateServerPath.
    std::string Gateway() const { return Files() + "/gateway"; }

    // For what may happen to a player.
    void EndSessions();
    void CutBattles() { battles.CutConnections(); }

private:
    std::string Host() const { return "127.0.0.1:" + std::to_string(port); }
    std::string Files() const { return "http://" + Host(); }
    std::string Switches();
    HttpServer::Handler MakeHandler();

    uint16_t port = 0; // the battles name it even while the servers end
    const Published content;
    ServerThread thread;
    World world;
    BattleServer battles;
    Lobby lobby;
    const Replays replays;
    std::unique_ptr<HttpServer> http;
};

}
