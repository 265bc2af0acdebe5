#include "client/core/LogHandler.h"

#include "client/core/CommonConfig.h"
#include "engine/Log.h"
#include "standin/net/HttpServer.h"
#include "tests/fixtures/ClientTest.h"

#include <future>
#include <thread>

TEST_F(ClientTest, ErrorsReachTheMakers)
{
    standin::ServerThread thread;
    std::promise<std::string> received;
    standin::HttpServer makers(thread, [&](const standin::HttpRequest& request) {
        received.set_value(request.body);
        return standin::HttpReply{};
    });
    const std::string address = "http://127.0.0.1:" + std::to_string(makers.Port()) + "/";
    CommonConfig::Use("bundleVersion:1.2.3\nlogUpload:" + address);

    LogHandler::Init();
    LogHandler::Init();
    Log::Info("all is well");
    Expect("the bridge is gone");
    std::thread([] { Log::Error("the bridge is gone"); }).join();
    EXPECT_EQ(LogHandler::LogCount(), 1);
    // However much goes wrong, the log stays small enough to be sent.
    Expect("the sea is in");
    for (int i = 0; i < 30; i++)
        Log::Error("the sea is in {}", std::string(100000, '~'));

    const std::string url = LogHandler::UploadLastLog(LogHandleType::dwn);
    EXPECT_EQ(url, address + "logs/dwn_0_0101_080000.log");
    EXPECT_EQ(LogHandler::UploadLastLog(LogHandleType::pay), url);
    const std::string uploaded = received.get_future().get();
    EXPECT_NE(uploaded.find("Game Version: 1.2.3"), std::string::npos);
    EXPECT_EQ(uploaded.find("CPU Name: \n"), std::string::npos);
    EXPECT_NE(uploaded.find("08:00:00\nthe bridge is gone\n"), std::string::npos);
    EXPECT_EQ(uploaded.find("all is well"), std::string::npos);
}
