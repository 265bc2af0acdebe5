/*
 * Plays the client against local servers, from the start screen into a battle and back to the
 * lobby. The fixture brings it to a chosen stage; a test then cuts a line, lets time pass or hands
 * SocketWorker a message as if a server had sent it. What follows is checked by the boxes shown,
 * by Game's IsEnterWorld and by whether the player is in the lobby. Errors that a step will cause
 * are announced with Expect before that step.
 */
#include "client/battle/situation/PanelSelectArea.h"
#include "client/core/GameSwitches.h"
#include "client/core/Session.h"
#include "client/profile/results/PanelBattlefieldResultMain.h"
#include "client/session/battlefield/CurrentBattle.h"
#include "client/session/battlefield/GameDataManager.h"
#include "client/session/login/AccountManager.h"
#include "client/session/player/PlayerManager.h"
#include "client/session/player/RemindType.h"
#include "client/session/player/Reminders.h"
#include "client/session/scenes/Game.h"
#include "client/session/scenes/GameLobbyManager.h"
#include "client/session/scenes/GameManager.h"
#include "client/ui/waiting/Ask.h"
#include "client/ui/waiting/Waiting.h"
#include "config/tables/battlefield.h"
#include "engine/device/Device.h"
#include "protocol/messages/ls/battlefield.h"
#include "protocol/messages/ls/battlefield_vote.h"
#include "tests/session/SessionTest.h"

// The helpers stop at different stages. AskForBattle returns once the request is made,
// BeLedIntoBattle once the battle's line is connected, and EnterBattle only when the world is
// there and the loading screen gone. A test that disturbs the loading needs one of the first two.
class BattleTest : public SessionTest {
protected:
    void AskForBattle()
    {
        Start();
        LogInAsGuest();
        EnterLobby();
        OpenBattle();
        // The role is read from Session::EnterBattleData, which must be set by now.
        GameLobbyManager::Instance()->RequestEnterBattle(Session::EnterBattleData->roleId);
    }
    // A new player is led there from the start screen.
    void BeLedIntoBattle()
    {
        Start();
        LogInAsGuest();
        WaitFor<PanelEnterGameMain>();
        OpenBattle();
        GameLobbyManager::Instance()->RequestEnterBattle(Session::EnterBattleData->roleId);
        Wait([] { return SocketWorker::Instance()->BattleConnected(); });
    }
    void EnterBattle()
    {
        AskForBattle();
        WaitForWorld();
    }
    void WaitForWorld()
    {
        // There is no Game before its scene exists, so the pointer is tested first. The loading
        // screen goes later than the flag is set, hence the second wait.
        Wait([] { return Game::Instance() && Game::Instance()->IsEnterWorld; });
        Wait([] { return !UIManager::Instance()->IsShowBg(); });
    }
    // What the client is doing just then decides how the system calls it.
    void CutBattle()
    {
        for (const char* name :
             {"the server closed the connection", "Connection reset", "the socket is not connected", "Broken pipe"})
            Expect(name);
        servers.CutBattles();
    }
    // Only the server knows. He is its last player.
    void EndBattle()
    {
        Expect("there is no connection"); // the battle's screen goes on asking
        // Sent straight through the socket, the request ends the battle on the server while the
        // client still believes it is in it.
        SocketWorker::Instance()->SendProtocol<QuitBattlefieldReq>({});
        Pass(1);
    }
    // The clock moves on 61 seconds between pausing and resuming. What happens meanwhile comes
    // before the client wakes, so it finds both on its return.
    void BeAwayForLong(const std::function<void()>& meanwhile = [] {})
    {
        Device::Paused().Raise(true);
        Clock::Pass(61);
        meanwhile();
        Device::Paused().Raise(false);
    }
};

TEST_F(BattleTest, AConnectionThatIsCutLeadsBackIntoTheBattle)
{
    EnterBattle();
    EXPECT_EQ(PlayerManager::MainPlayer()._id, Session::EnterBattleData->roleId);
    EXPECT_TRUE(PlayerManager::Instance()->HasCapital());
    EXPECT_TRUE(GameDataManager::IsInBattle());

    CutBattle();
    EXPECT_THAT(ReadBox(), testing::HasSubstr("Reconnect"));
    Agree();
    EXPECT_FALSE(Game::Instance()->IsEnterWorld);
    EXPECT_TRUE(UIManager::Instance()->IsLoadingBkg()) << "the player sees that it is on its way";
    // Only a new view of the map leads back.
    SocketWorker::Instance()->Receive(NetChannelType::Battle, SynRelationship::PROTOCOL_TYPE,
                                      qvio::ToBytes(SynRelationship::Data{}).View());
    // One frame is enough for the message to be handled, and the world must still count as not
    // entered.
    Loop::Frame();
    EXPECT_FALSE(Game::Instance()->IsEnterWorld);
    WaitForWorld();

    // Messages wait for the player in a battle too.
    SocketWorker::Instance()->Receive(
        NetChannelType::LobbySync, LobbySynPoolRep::PROTOCOL_TYPE,
        qvio::ToBytes(LobbySynPoolRep::Data{.totalPushNum = 2, ._sessionId = Session::SessionId}).View());
    Pass(0.1);
    EXPECT_TRUE(Reminders::Has(RemindType::PushMessage));

    // An order that comes too late has no answer.
    Ask<CheckMyVoteBoxStateReq, SynRoleView>(&*Game::Instance(), {}, ForWhoListens());
    Expect("there is no connection"); // the battle's screen goes on asking
    const NotifyBattlefieldClose::Data end{.id = Session::EnterBattleData->id, .kill = 3, .result = 1};
    SocketWorker::Instance()->Receive(NetChannelType::Battle, NotifyBattlefieldClose::PROTOCOL_TYPE,
                                      qvio::ToBytes(end).View());
    // The sign must be gone after this one frame, before the result has had time to open.
    Loop::Frame();
    EXPECT_FALSE(Waiting::IsAny()) << "it would cover the result";
    const auto result = WaitFor<PanelBattlefieldResultMain>();
    EXPECT_THAT(Text(result->Panel), testing::HasSubstr("Champion"));
    Click(result->CloseBtn);
    Wait(IsInLobby);
    EXPECT_FALSE(GameDataManager::IsInBattle());
}

TEST_F(BattleTest, WhoeverLosesTheLobbyWhileHeReadsTheResultFindsHisRewardThere)
{
    constexpr int32_t SessionLost = 154;
    EnterBattle();
    // The battle has to be over on the server first. Otherwise the way back would succeed and the
    // second box would never come.
    EndBattle();
    const NotifyBattlefieldClose::Data end{.id = Session::EnterBattleData->id, .result = 1};
    SocketWorker::Instance()->Receive(NetChannelType::Battle, NotifyBattlefieldClose::PROTOCOL_TYPE,
                                      qvio::ToBytes(end).View());
    WaitFor<PanelBattlefieldResultMain>();
    // The lobby's refusal is handed in directly, while the result is on the screen.
    SocketWorker::Instance()->Receive(NetChannelType::Lobby, LobbyRequestRes::PROTOCOL_TYPE,
                                      qvio::ToBytes(LobbyRequestRes::Data{.ret = SessionLost}).View());
    EXPECT_THAT(ReadBox(), testing::HasSubstr("Reconnect"));
    Agree();
    EXPECT_THAT(ReadBox(), testing::HasSubstr("over"));
    Agree();
    Wait(IsInLobby);
    // With this flag and an instance id left, the next lobby login would ask for the battle again,
    // as WayBackTest shows.
    EXPECT_FALSE(GameDataManager::IsInBattle()) << "nothing leads back there";
}

TEST_F(BattleTest, WhoeverComesBackToABattleThatIsOverCanReadSoAndLeave)
{
    EnterBattle();
    EndBattle();
    CutBattle();
    EXPECT_THAT(ReadBox(), testing::HasSubstr("Reconnect"));
    Agree();
    EXPECT_THAT(ReadBox(), testing::HasSubstr("over"));
    EXPECT_FALSE(Waiting::IsAny()) << "its sign would cover the box";
    // Half a minute later the box must still say the same: no wait that has run out may put
    // another message in its place.
    Pass(31);
    EXPECT_THAT(ReadBox(), testing::HasSubstr("over"));
    Agree();
    Wait(IsInLobby);
}

// Each new connection tells that he has no city.
TEST_F(BattleTest, WhoeverChoosesWhereToBeginIsAskedOnce)
{
    EnterBattle();
    // The switch is turned on in the loaded row itself, so that this battlefield lets its players
    // choose where to begin.
    const_cast<Battlefield&>(*CurrentBattle::Row()).areaSwitch = true;
    UIManager::Instance()->OpenPanel("PanelSelectArea");
    // The panel is already open when this message asks for it, and a second one must not come on
    // top.
    SocketWorker::Instance()->Receive(NetChannelType::Battle, SynCityList::PROTOCOL_TYPE,
                                      qvio::ToBytes(SynCityList::Data{.born = true}).View());
    Pass(0.1);
    EXPECT_EQ(Scene::GetAll<PanelSelectArea>().size(), 1u);
}

// The ground of the old view may still be laid then.
TEST_F(BattleTest, OnlyTheNewConnectionLeadsBackIntoTheBattle)
{
    EnterBattle();
    // This view belongs to the old connection and is handled before the new one is begun.
    SocketWorker::Instance()->Receive(NetChannelType::Battle, SynRoleView::PROTOCOL_TYPE,
                                      qvio::ToBytes(SynRoleView::Data{}).View());
    Loop::Frame();
    Expect("there is no connection"); // the battle's screen goes on asking
    UIManager::Instance()->OnReConnectInBattle();
    EXPECT_FALSE(Game::Instance()->IsEnterWorld);
    Wait([] { return Game::Instance()->IsEnterWorld; });
    // Had the old view led back, the world would have been entered without a connection.
    EXPECT_TRUE(SocketWorker::Instance()->BattleConnected());
}

TEST_F(BattleTest, SwitchesCanBeTakenBackWhileABattleReconnects)
{
    EnterBattle();
    EXPECT_TRUE(GameUtils::HasSwitch("videoServer"));
    standin::ServerThread thread;
    // The reply still names the login server, so the client can reconnect, but it no longer holds
    // the switch. The port is captured by value, as the reply is made on the server's thread.
    standin::HttpServer gateway(thread, [port = SocketWorker::_ServerPort](const auto&) {
        return standin::HttpReply{.body = fmt::format("login|127.0.0.1|{}||#|", port)};
    });
    UseGateways("http://127.0.0.1:" + std::to_string(gateway.Port()));
    Expect("there is no connection"); // the battle's screen goes on asking
    UIManager::Instance()->OnReConnectInBattle();
    WaitForWorld();
    EXPECT_FALSE(GameUtils::HasSwitch("videoServer"));
}

TEST_F(BattleTest, WhoeverWasAwayForLongReconnectsOnce)
{
    EnterBattle();
    // The long absence and the cut line are both reasons to reconnect, and the player may be asked
    // only once.
    BeAwayForLong([this] { CutBattle(); });
    Wait([] { return SocketWorker::Instance()->IsBattleLost(); });
    Settle();
    Agree();
    EXPECT_FALSE(IsOpen<PanelConsumeDialog>());
    WaitForWorld();
}

TEST_F(BattleTest, WhoeverLeavesTheBattleWhileItReconnectsIsInTheLobby)
{
    EnterBattle();
    standin::ServerThread thread;
    // This gateway gives no answer, so the reconnecting client is held there while the player
    // leaves.
    standin::HttpServer silent(thread, [](const auto&) { return std::nullopt; });
    UseGateways("http://127.0.0.1:" + std::to_string(silent.Port()));
    Expect("there is no connection"); // the battle's screen goes on asking
    UIManager::Instance()->OnReConnectInBattle();
    Pass(1);
    // The way to the lobby must not depend on the silent gateway.
    UseGateways(servers.Gateway());
    Game::ReturnLobby();
    Wait(IsInLobby);
    // Time for the abandoned reconnect to come through after all. It must not pull the player out
    // of the lobby.
    Pass(20);
    EXPECT_TRUE(IsInLobby());
}

TEST_F(BattleTest, AClientThatWasStoppedInABattleStartsThereAgain)
{
    Expect("bgm.mp3"); // there is no music here
    EnterBattle();
    // Scene and session are emptied as at the end of a process, so the way back has to come from
    // what the client has stored.
    Scene::Clear();
    Session::SessionId.clear();
    Session::EnterBattleData = nullptr;
    Start();
    WaitForWorld();
    // The start has led straight into the battle, without a lobby.
    EXPECT_FALSE(Session::Lobby);
}

TEST_F(BattleTest, NothingLeadsElsewhereWhileABattleLoads)
{
    BeLedIntoBattle();
    EXPECT_FALSE(IsOpen<PanelEnterGameMain>());
    Wait([] { return !SocketWorker::Instance()->BattleConnected(); });
    UIManager::Instance()->HideLoadingBkg(); // as the lobby does when it is entered
    Wait([] { return bool(Game::Instance()); });
    // The loading screen has to be up although something has hidden it before: the map isn't there
    // yet.
    EXPECT_TRUE(UIManager::Instance()->IsShowBg());
}

TEST_F(BattleTest, ABattleHearsTheLobbyAlsoAfterAnAccountWasBound)
{
    AskForBattle();
    // The account changes while the battle is still loading. The lobby's messages must reach a
    // listener in the battle all the same.
    AccountManager::SetCurrentAccount("FB@1");
    WaitForWorld();
    bool isHeard = false;
    SocketWorker::Listeners(LobbySynPoolRep::PROTOCOL_TYPE).Add(&*Game::Instance(), [&](const auto&) {
        isHeard = true;
    });
    Wait([&] { return isHeard; });
}

TEST_F(BattleTest, ALineThatIsClosedWhileTheMapLoadsLosesNoBattle)
{
    BeLedIntoBattle();
    // The server has told where the map is, and closes a line on which nothing happens.
    Wait([] { return !SocketWorker::Instance()->BattleConnected(); });
    // The battle's line is already down here, so the cut must bring no box: the world is waited
    // for without an Agree.
    CutBattle();
    WaitForWorld();
}

TEST_F(BattleTest, WithoutItsMapABattleLeavesThePlayerInTheLobby)
{
    AskForBattle();
    Wait([] { return UIManager::Instance()->IsShowBg(); });
    // A reply without an address for the map, handed in before the server's own one can arrive.
    SocketWorker::Instance()->Receive(NetChannelType::Battle, MapDataURLRep::PROTOCOL_TYPE,
                                      qvio::ToBytes(MapDataURLRep::Data{}).View());
    ReadBox();
    // The player stays where he is until he has answered the box.
    EXPECT_FALSE(IsInLobby());
    Agree();
    Wait(IsInLobby);
    Pass(10);
    EXPECT_TRUE(IsInLobby()) << "the battle's own answer comes too late";
}
