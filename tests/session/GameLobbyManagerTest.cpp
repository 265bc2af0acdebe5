/*
 * Leaves the client waiting for a battle that it was in before, and checks the two ways out: the
 * wait runs out with a message, or the player presses the back key. The test's server gives no
 * answer to the request for the battle.
 */
#include "client/session/scenes/GameLobbyManager.h"

#include "client/session/battlefield/GameDataManager.h"
#include "client/session/login/AccountManager.h"
#include "client/session/scenes/GameQuiteManager.h"
#include "client/ui/SessionActions.h"
#include "client/ui/boxes/PanelConsumeDialog.h"
#include "client/ui/panels/UIManager.h"
#include "engine/device/Device.h"
#include "tests/fixtures/ClientTest.h"

#include <gmock/gmock.h>

namespace {

// Stands in for the session's actions as long as it lives and keeps the text of the last Reload.
// An empty text means that the player was told nothing.
struct Restarts : SessionActions {
    Restarts() { Set(this); }
    ~Restarts() override { Set(nullptr); }
    void Reload() override {}
    void Reload(const std::string&, const std::string& text, const std::string&) override { told = text; }
    Routine ReLogin() override { co_return; }
    void ReturnLobby() override {}
    bool HasContactUs() override { return false; }
    void ShowContactUs() override {}

    std::string told;
};

// The game was left in the midst of a battle.
class WayBackTest : public ClientTest {
protected:
    // The battle is set before the lobby's answer arrives, as that answer makes the manager ask
    // for it. The first Settle lets the manager start before the answer is sent.
    void LogIn()
    {
        AccountManager::SetCurrentAccount("D@1");
        GameDataManager::SetBattleInstanceId(5);
        GameDataManager::SetIsInBattle(true);
        Object::Make("Lobby")->Add<GameLobbyManager>();
        Settle();
        server.Send(LobbyLoginRep::Data{._sessionId = "one"});
        Settle();
    }
};

}

TEST_F(WayBackTest, ABattleThatCannotBeFoundAgainIsNotWaitedForForever)
{
    Restarts restarts;
    LogIn();
    EXPECT_EQ(server.Last<LobbyHandleMeetBattleReq>()->instanceId, 5);
    EXPECT_EQ(restarts.told, "");
    Pass(31);
    EXPECT_NE(restarts.told, "");
}

TEST_F(WayBackTest, WhoeverWaitsForTheWayBackIntoHisBattleCanLeaveTheGame)
{
    Object::Make("keys")->Add<GameQuiteManager>();
    UIManager::Instance()->Init();
    LogIn();
    // Without an open request the box below would prove nothing about the wait.
    ASSERT_EQ(server.Count<LobbyHandleMeetBattleReq>(), 1);
    Device::BackKey().Raise();
    Settle();
    EXPECT_TRUE(IsOpen<PanelConsumeDialog>());
}
