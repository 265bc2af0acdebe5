#include "client/profile/PanelBattlefieldResultMain.h"
#include "client/session/Game.h"
#include "client/session/GameDataManager.h"
#include "client/session/GameManager.h"
#include "client/session/LobbyRequest.h"
#include "client/session/PlayerManager.h"
#include "tests/session/SessionTest.h"

class BattleTest : public SessionTest {
protected:
    void EnterBattle()
    {
        Start();
        LogInAsGuest();
        EnterLobby();
        LobbyRequest<LobbySingleRoleIntoQueue>({.battlefieldPrototypeId = 1});
        GameLobbyManager::Instance()->RequestEnterBattle(Session::EnterBattleData->roleId);
        WaitForWorld();
    }
    void WaitForWorld()
    {
        EXPECT_TRUE(Wait([] { return Game::Instance() && Game::Instance()->IsEnterWorld; }));
        EXPECT_TRUE(Wait([] { return !UIManager::Instance()->IsShowBg(); }));
    }
};

TEST_F(BattleTest, AConnectionThatIsCutLeadsBackIntoTheBattle)
{
    EnterBattle();
    EXPECT_EQ(PlayerManager::MainPlayer()._id, Session::EnterBattleData->roleId);
    EXPECT_TRUE(PlayerManager::Instance()->HasCapital());
    EXPECT_TRUE(GameDataManager::IsInBattle());

    Expect("the server closed the connection");
    Expect("Connection reset");
    Expect("the socket is not connected");
    servers.CutBattles();
    Pass(1);
    GameManager::Instance()->RequestLogicRank(); // the player hears of it with the next order
    EXPECT_THAT(ReadBox(), testing::HasSubstr("Reconnect"));
    AnswerBox();
    EXPECT_FALSE(Game::Instance()->IsEnterWorld);
    WaitForWorld();

    const NotifyBattlefieldClose::Data end{.id = Session::EnterBattleData->id, .kill = 3, .result = 1};
    SocketWorker::Instance()->Receive(NetChannelType::Battle, NotifyBattlefieldClose::PROTOCOL_TYPE,
                                      qvio::ToBytes(end).View());
    const auto result = WaitFor<PanelBattlefieldResultMain>();
    EXPECT_THAT(Text(result->Panel), testing::HasSubstr("Champion"));
    Click(result->CloseBtn);
    EXPECT_TRUE(Wait(IsInLobby));
    EXPECT_FALSE(GameDataManager::IsInBattle());
}

TEST_F(BattleTest, AClientThatWasStoppedInABattleStartsThereAgain)
{
    EnterBattle();
    Scene::Clear();
    Session::SessionId.clear();
    Session::EnterBattleData = nullptr;
    Start();
    WaitForWorld();
    EXPECT_FALSE(Session::Lobby);
}
