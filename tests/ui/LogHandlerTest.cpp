/*
 * Sends the error log to a local HTTP server and checks its URL and contents. Errors are written
 * after Init, then UploadLastLog returns the URL, and the test waits up to ten seconds for the
 * body, which arrives through a promise.
 */
#include "client/core/LogHandler.h"

#include "client/core/CommonConfig.h"
#include "engine/Log.h"
#include "standin/net/HttpServer.h"
#include "tests/fixtures/ClientTest.h"

#include <chrono>
#include <future>
#include <thread>

TEST_F(ClientTest, ErrorsReachTheMakers)
{
    if (LogHandler::LogCount() > 0) GTEST_SKIP() << "there is one log for the whole run";
    standin::ServerThread thread;
    std::promise<std::string> received;
    standin::HttpServer makers(thread, [&](const standin::HttpRequest& request) {
        // A promise takes one value and throws on a second, so the log may arrive only once.
        received.set_value(request.body);
        return standin::HttpReply{};
    });
    const std::string address = "http://127.0.0.1:" + std::to_string(makers.Port()) + "/";
    CommonConfig::Use("bundleVersion:1.2.3\nlogUpload:" + address);

    // The second Init has to change nothing: one error must still count as one.
    LogHandler::Init();
    LogHandler::Init();
    Log::Info("all is well");
    Expect("the bridge is gone");
    // The thread is joined first, so its error is logged before the count is read.
    std::thread([] { Log::Error("the bridge is gone"); }).join();
    EXPECT_EQ(LogHandler::LogCount(), 1);
    // However much goes wrong, the log stays small enough to be sent.
    Expect("the sea is in");
    for (int i = 0; i < 30; i++)
        Log::Error("the sea is in {}", std::string(100000, '~'));

    const std::string url = LogHandler::UploadLastLog(LogHandleType::dwn);
    EXPECT_EQ(url, address + "logs/dwn_0_0101_080000.log");
    // A second upload, even of another type, gives the URL of the first.
    EXPECT_EQ(LogHandler::UploadLastLog(LogHandleType::pay), url);
    std::future<std::string> upload = received.get_future();
    ASSERT_EQ(upload.wait_for(std::chrono::seconds(10)), std::future_status::ready);
    const std::string uploaded = upload.get();
    EXPECT_NE(uploaded.find("Game Version: 1.2.3"), std::string::npos);
    EXPECT_NE(uploaded.find("OS : Linux"), std::string::npos);
    EXPECT_EQ(uploaded.find("CPU Name: \n"), std::string::npos);
    EXPECT_NE(uploaded.find("08:00:00\nthe bridge is gone\n"), std::string::npos);
    EXPECT_EQ(uploaded.find("all is well"), std::string::npos);
}
