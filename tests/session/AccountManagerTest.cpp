#include "client/session/AccountManager.h"

#include "client/core/ResourceLoader.h"
#include "tests/ui/fixtures/ClientTest.h"

// A store's account may have logged in before the client has its data, or while the client loads it.
TEST_F(ClientTest, AnAccountLogsInOnceWhoeverIsFirst)
{
    const auto accounts = AccountManager::Instance();
    const auto logIn = [&] { accounts->LoginCallback(true, {}, "OPPO@1"); };
    const auto ask = [&] { accounts->ShowLoginPanel(); };
    int count = 0;
    for (const auto& [first, second] :
         std::vector<std::pair<std::function<void()>, std::function<void()>>>{{logIn, ask}, {ask, logIn}}) {
        ResourceLoader::SetIsReady(false);
        first();
        second();
        Settle();
        ResourceLoader::SetIsReady(true);
        Settle();
        EXPECT_EQ(server.Count<AuthReq>(), ++count);
        accounts->LoginOut();
    }
}
