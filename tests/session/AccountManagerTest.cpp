/*
 * Logs accounts in through AccountManager and counts what reaches the test's server. It covers the
 * order in which the store and the login panel come, the question whether an account is to be
 * kept, and the developers' panel. Settle lets the client finish its work before anything is
 * counted.
 */
#include "client/session/login/AccountManager.h"

#include "client/core/CommonConfig.h"
#include "client/core/Session.h"
#include "client/core/loading/ResourceLoader.h"
#include "client/session/cheats/Cheater.h"
#include "client/session/login/PanelDebugLogin.h"
#include "client/ui/boxes/PanelConsumeDialog.h"
#include "engine/device/Device.h"
#include "engine/device/Preferences.h"
#include "protocol/messages/lobby/role.h"
#include "tests/fixtures/ClientTest.h"

#include <gmock/gmock.h>

// A store's account may have logged in before the client has its data, or while the client loads it.
TEST_F(ClientTest, AnAccountLogsInOnceWhoeverIsFirst)
{
    const auto accounts = AccountManager::Instance();
    const auto logIn = [&] { accounts->LoginCallback(true, {}, "OPPO@1"); };
    const auto ask = [&] { accounts->ShowLoginPanel(); };
    int count = 0;
    // Both orders are tried while the client's data isn't ready, so neither call may be lost and
    // together they may send only one request.
    for (const auto& [first, second] :
         std::vector<std::pair<std::function<void()>, std::function<void()>>>{{logIn, ask}, {ask, logIn}}) {
        ResourceLoader::SetIsReady(false);
        first();
        second();
        Settle();
        ResourceLoader::SetIsReady(true);
        Settle();
        // The server's count runs on through both rounds, so 1 is expected after the first and 2
        // after the second. A double login in the first would already give 2.
        EXPECT_EQ(server.Count<AuthReq>(), ++count);
        // The second order has to begin without an account as well.
        accounts->LoginOut();
    }
}

// "Cancel" ends the client; a new start, which closes every window, doesn't.
TEST_F(ClientTest, OnlyThePlayerAnswersWhetherAnAccountIsToBeKept)
{
    Session::EnterBattleData = Share(EnterBattleFromLobbyReq::Data{});
    CommonConfig::Use("bundleVersion:1.0\ndisplayVersion:1.0\nstoreChannel:test\nbRelease:False\nroleIdMarker:#");
    server.Answer<AuthReq>(AuthRep::Data{.userId = 3});
    server.Answer<LobbyGetRoleIdReq>(LobbyGetRoleIdRep::Data{._roleId = "NyMzIw==", .type = 1, .days = 15}); // 7#3#
    AccountManager::Instance()->RequestAuthReq({}, {}, "D@1");
    Settle();
    EXPECT_THAT(server.Last<LobbyGetRoleIdReq>()->_sessionID, testing::StartsWith("63902851")); // 1 January 2026
    ASSERT_TRUE(IsOpen<PanelConsumeDialog>());
    // This closes the box without an answer. It must count neither as "Cancel", which would quit,
    // nor as consent, which would go on to the lobby.
    UIManager::Instance()->RemoveAllPopPanel();
    EXPECT_FALSE(Device::IsQuitting());
    EXPECT_EQ(server.Count<LobbyLoginReq>(), 0);
}

TEST_F(ClientTest, DevelopersLogInWithWhateverTheyHaveTyped)
{
    Preferences::SetInt(Cheater::KEY_ShowDebugLogin, 1);
    // Nothing is typed before the click, and one request must still go out.
    Click(Open<PanelDebugLogin>(), "OnConfirmClick");
    EXPECT_EQ(server.Count<AuthReq>(), 1);
}
