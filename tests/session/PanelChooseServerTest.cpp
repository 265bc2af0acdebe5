/*
 * Reads lobbies from the config, picks one from the list, and follows the choice to the address of
 * the socket and the first request.
 */
#include "client/session/login/PanelChooseServer.h"

#include "client/core/CommonConfig.h"
#include "client/session/login/LobbySession.h"
#include "client/session/scenes/GameLobbyManager.h"
#include "tests/fixtures/ClientTest.h"

TEST_F(ClientTest, DevelopersChooseALobbyFromAList)
{
    // A # parts the entries and an @ the name from the address. The first has no port and can't be
    // chosen; the spaces in the second are dropped.
    CommonConfig::Use("bundleVersion:1.0\nstoreChannel:test\nbRelease:False\n"
                      "lobbyServers:Ann's@10.0.0.2#Night build @ 10.0.0.3 : 8001 ");
    LobbySession::ShowDebugServers = true;
    Object::Make("Lobby")->Add<GameLobbyManager>();
    Settle();
    // The flag is static and would reach later tests.
    LobbySession::ShowDebugServers = false;
    const auto servers = Opened<PanelChooseServer>();
    ASSERT_TRUE(servers);
    Picture("choose_server.png");
    ClickItem(servers->list, 0);
    EXPECT_TRUE(IsOpen<PanelChooseServer>()) << "that is no address";
    ClickItem(servers->list, 1);
    EXPECT_FALSE(IsOpen<PanelChooseServer>());
    EXPECT_EQ(SocketWorker::_ServerIP, "10.0.0.3");
    EXPECT_EQ(SocketWorker::_ServerPort, 8001);
    EXPECT_TRUE(server.Last<DataURLReq>());
}
