/*
 * Runs the web store against a local server with one fixed answer and writes each event that the
 * store raises into a single string. A test sets answer, passes Tell the calls to make and
 * compares the whole string, so an event too many fails as much as a missing one.
 */
#include "client/shop/pay/WebStore.h"
#include "client/core/GameSwitches.h"
#include "engine/Loop.h"
#include "engine/device/Device.h"
#include "standin/net/HttpServer.h"

#include <fmt/format.h>
#include <gmock/gmock.h>

#include <chrono>
#include <thread>

// A server that answers everything in one way. Each call is to end, and what ends it is written down.
class WebStoreTest : public testing::Test, protected engine::Tracked {
protected:
    // The switches are global; left alone they would lead later tests to this server's address.
    ~WebStoreTest() override { GameSwitches::Set("{}"); }

    std::string Tell(const std::function<void(WebStore&)>& ask)
    {
        WebStore store;
        // Cleared for each call, because the loop below ends as soon as anything is written. It
        // gives up after 1000 rounds of 5 ms, about five seconds, and returns an empty string.
        told.clear();
        store.onPurchasePending.Add(this, [&](const IStore::Purchase& each) { told += "has " + each.id; });
        store.onPurchaseFailed.Add(this, [&](const std::string&, int32_t reason, const std::string&) {
            told += fmt::format("failed {}", reason);
        });
        store.onPurchaseAnswered.Add(this, [&](const std::string&) { told += "; that was all"; });
        store.onPurchaseConfirmed.Add(this, [&](const std::string& id) { told += "confirmed " + id; });
        GameSwitches::Set(fmt::format(R"({{"storeServer":"http://127.0.0.1:{}"}})", server.Port()));
        ask(store);
        for (int i = 0; i < 1000 && told.empty(); i++) {
            std::this_thread::sleep_for(std::chrono::milliseconds(5));
            engine::Loop::Frame();
        }
        return told;
    }

    std::string answer, asked, told;
    standin::ServerThread thread;
    standin::HttpServer server{thread, [this](const standin::HttpRequest& request) {
                                   asked = request.body;
                                   return standin::HttpReply{.body = answer};
                               }};
};

TEST_F(WebStoreTest, AWrongAnswerCountsAsNone)
{
    const auto buy = [](WebStore& store) { store.PurchaseProduct("gold"); };
    const auto connect = [this](WebStore& store) {
        store.Connect([this](const std::string& error) { told += error.empty() ? "connected" : "away"; });
    };
    // Some aren't JSON, some have the wrong shape, and the last has a good purchase before a bad
    // one: P1 must not be handed out before the whole answer has been checked.
    for (const char* wrong : {"", "{}", "[1]", "7", R"({"purchases":{"id":1}})", R"([{"id":"P1"},{"id":2}])"}) {
        answer = wrong;
        EXPECT_EQ(Tell(buy), "failed 0") << wrong;
        EXPECT_EQ(Tell(connect), "away") << wrong;
    }
    const auto confirm = [&connect](WebStore& store) {
        store.ConfirmPurchase("P1");
        // Connecting gives the test an end to wait for, as a confirmation that fails raises
        // nothing. A false one would stand before "away".
        connect(store);
    };
    answer = "";
    EXPECT_EQ(Tell(confirm), "away") << "only the store can confirm a purchase";
    answer = R"({"purchases":[{"id":"P1"}]})";
    EXPECT_EQ(Tell(buy), "has P1; that was all");
    EXPECT_THAT(asked, testing::Not(testing::HasSubstr(engine::Device::Id()))) << "who knows it can log in with it";
    answer = R"({"purchases":[],"reason":4})";
    EXPECT_EQ(Tell(buy), "failed 4");
    answer = "[]";
    EXPECT_EQ(Tell(connect), "connected");
}
