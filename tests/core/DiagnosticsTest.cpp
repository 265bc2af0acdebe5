/*
 * Checks that measuring goes on when no echo returns: the broadcast address leaves each ping
 * unanswered, the first is shown as 999, and after some frames a second 999 follows.
 */
#include "tests/core/NetworkTest.h"

using namespace standin;

using Diagnostics = NetworkTest;

TEST_F(Diagnostics, MeasureOnAfterALostEcho)
{
    // No device sends an echo to everybody.
    SocketWorker::_ServerIP = "255.255.255.255";
    const auto network = SocketWorker::Instance();
    std::vector<int32_t> shown;
    network->onShowPingTitle.Add(network.Get(), [&](int32_t ping) { shown.push_back(ping); });
    network->Init();
    ASSERT_TRUE(Wait([&] { return shown.size() == 1; }));
    Frames(16);
    ASSERT_TRUE(Wait([&] { return shown.size() == 2; }));
    EXPECT_THAT(shown, ElementsAre(999, 999));
}
