/*
 * These tests play the way from the first start to the lobby against servers on the own machine,
 * and the ways in which it can go wrong. They click through the panels as a player would and wait
 * for the next panel or box before they go on. Where a server has to misbehave, a test puts up one
 * of its own and points the client at it with UseGateways before Start. Once the error has been
 * read, it points back to the good gateway and only then agrees to try again.
 */
#include "client/chat/ChatManager.h"
#include "client/core/Session.h"
#include "client/core/SystemInfoConfig.h"
#include "client/events/notices/PanelAnnouncementDialog.h"
#include "client/session/login/AccountManager.h"
#include "client/session/login/LobbySession.h"
#include "client/session/scenes/DeepLinkManager.h"
#include "client/session/scenes/Game.h"
#include "client/session/scenes/GameLobbyManager.h"
#include "client/session/scenes/Logo.h"
#include "client/ui/boxes/PanelConsumeDialog.h"
#include "engine/Clock.h"
#include "engine/device/Device.h"
#include "tests/session/SessionTest.h"

using testing::HasSubstr;

// Adds nothing to SessionTest but a name for this suite.
class LoginTest : public SessionTest {};

TEST_F(LoginTest, ANewPlayerAgreesAndGetsARoleThatTheNextStartFinds)
{
    Start();
    const auto panel = WaitFor<PanelLoginAccount>();
    Click(panel, "OnGuestClick");
    EXPECT_TRUE(IsOpen<PanelLoginAccount>()) << "nobody logs in without agreeing to the terms";
    LogInAsGuest();
    EXPECT_FALSE(IsOpen<PanelLoginAccount>()) << "there is nothing more to tap";
    EnterLobby();
    EXPECT_TRUE(LobbySession::IsFirstLogin);
    const int64_t role = Session::EnterBattleData->roleId;

    // The game starts over, and this time nobody logs in by hand. EnterLobby can only succeed if
    // the account was remembered, and the equal roleId shows that no second role was made.
    Logo::Reload();
    EnterLobby();
    EXPECT_EQ(Session::EnterBattleData->roleId, role);
}

TEST_F(LoginTest, TheBackKeyClosesWindowsAndAsksOnceBeforeItLeaves)
{
    const auto questions = [] { return Scene::GetAll<PanelConsumeDialog>().size(); };
    Start();
    Settle();
    // Three presses of the key must still leave a single question on the screen.
    for (int i = 0; i < 3; i++)
        Device::BackKey().Raise();
    EXPECT_EQ(questions(), 1);
    Refuse();
    LogInAsGuest();
    const auto start = WaitFor<PanelEnterGameMain>();
    Pass(1); // until it has its news
    Click(start, "OnAnnouncementClick");
    ASSERT_TRUE(WaitFor<PanelAnnouncementDialog>());
    Click(Scene::Get<PanelAnnouncementDialog>(), "OnCloseClick");
    EnterLobby();
    // An empty second text makes a box with one button. The back key then answers 0, and with "Log
    // out" it answers 1.
    for (const char* second : {"", "Log out"}) {
        // No button has this index, so a box that was never answered can't pass for one that was.
        int32_t answer = -1;
        UIManager::Instance()->ShowMessageBox("", "The connection is lost.", "Again", second,
                                              [&](int32_t index) { answer = index; });
        Device::BackKey().Raise();
        EXPECT_EQ(answer, *second ? 1 : 0) << "the second button, or the only one";
        Settle();
    }
    UIManager::Instance()->ShowTextDialog("Terms");
    // The key takes the topmost thing first. The first press closes the text, the second finds
    // nothing open and asks whether to leave, and the third closes that question again.
    Device::BackKey().Raise();
    EXPECT_EQ(UIManager::Instance()->PopupNum(), 0);
    Device::BackKey().Raise();
    EXPECT_THAT(ReadBox(), HasSubstr("leave the game"));
    Device::BackKey().Raise();
    EXPECT_EQ(UIManager::Instance()->PopupNum(), 0);
}

struct WithoutBrowser {
    // A copy, since setenv may change the memory that getenv points to.
    std::string programs = std::getenv("PATH");

    WithoutBrowser() { ::setenv("PATH", std::string(5000, 'a').c_str(), 1); } // a folder that can't be read
    ~WithoutBrowser() { ::setenv("PATH", programs.c_str(), 1); }
};

TEST_F(LoginTest, WithoutABrowserThePlayerReadsWhereTheTermsAre)
{
    // It has to live until the link has been followed. Its destructor puts PATH back, also when an
    // assertion ends the test early.
    const WithoutBrowser machine;
    Start();
    const auto panel = WaitFor<PanelLoginAccount>();
    ui::Event event(panel->Url.Get());
    event.data = "https://example.com/terms";
    // The link is raised directly, with its address as the event's data, so no place in the text
    // has to be hit.
    panel->Url->onLink.Raise(event);
    Settle();
    EXPECT_THAT(Text(Opened<PanelConsumeDialog>()->Panel), HasSubstr(event.data));
}

TEST_F(LoginTest, AnotherAccountCanBeChosenBeforeOneEnters)
{
    Start();
    LogInAsGuest();
    Click(WaitFor<PanelEnterGameMain>(), "OnAccountClick");
    Click(WaitFor<PanelLoginAccount>(), "OnGuestClick");
    EnterLobby();
}

TEST_F(LoginTest, AnAccountThatGetsNoRoleCanBeChosenAgain)
{
    Start();
    LogInAsGuest();
    EnterLobby();
    // Said before the reply comes in, because the reply is what causes the error.
    Expect("create role rep error");
    constexpr int32_t Refused = 7;
    // The refusal is handed to the socket worker as if it had come over the lobby channel, so the
    // real server needs no way to refuse.
    SocketWorker::Instance()->Receive(NetChannelType::Lobby, LobbyCreateRoleRep::PROTOCOL_TYPE,
                                      qvio::ToBytes(LobbyCreateRoleRep::Data{.retCode = Refused}).View());
    ReadBox();
    Agree();
    Click(WaitFor<PanelLoginAccount>(), "OnGuestClick");
    EnterLobby();
}

TEST_F(LoginTest, ALoginThatIsRepeatedAfterAPauseMakesOneLobby)
{
    Start();
    LogInAsGuest();
    WaitFor<PanelEnterGameMain>();
    const auto screen = GameLobbyManager::Instance()->PanelGameLobby();
    // A copy, as the wait below ends when the current session differs from this one.
    const std::string session = Session::SessionId;
    LobbySession::RequestLogin(Session::EnterBattleData->roleId, {});
    Wait([&] { return Session::SessionId != session; });
    // The new session must go on with the panel that is there. A second lobby would show as
    // another panel here, or as a second popup below.
    EXPECT_EQ(GameLobbyManager::Instance()->PanelGameLobby(), screen);
    EXPECT_EQ(UIManager::Instance()->PopupNum(), 1);
    EnterLobby();
}

TEST_F(LoginTest, ASilentGatewayIsNotWaitedForForever)
{
    standin::ServerThread thread;
    // Takes the request and gives no reply. The thread is declared first, so it outlives the
    // server that runs on it.
    standin::HttpServer silent(thread, [](const auto&) { return std::nullopt; });
    UseGateways("http://127.0.0.1:" + std::to_string(silent.Port()));
    Start();
    EXPECT_THAT(ReadBox(), HasSubstr("can't be reached"));
    // Switched before Agree, since that tries again at once with whatever gateway is set.
    UseGateways(servers.Gateway());
    Agree();
    WaitFor<PanelLoginAccount>();
}

// Here the connection itself fails, while a silent gateway accepts it and never replies.
TEST_F(LoginTest, AGatewayThatIsNotThereIsAnError)
{
    UseGateways("http://127.0.0.1:1");
    Start();
    EXPECT_THAT(ReadBox(), testing::StartsWith("Error  "));
}

TEST_F(LoginTest, AGatewayThatIsClosedTellsWhyUntilItOpens)
{
    standin::ServerThread thread;
    standin::HttpServer closed(thread, [](const auto&) {
        // The address in angle brackets is not shown as it stands: the box has "Read more" in its
        // place.
        return standin::HttpReply{.body = "notice|||||We are back at eight. <http://127.0.0.1/news>"};
    });
    UseGateways("http://127.0.0.1:" + std::to_string(closed.Port()));
    Start();
    for (int tries = 0; tries < 2; tries++) {
        EXPECT_THAT(ReadBox(), HasSubstr("We are back at eight.   Read more"));
        // Only the first round tries again, which brings the same notice. The second leaves its
        // box open for the refusal below.
        if (tries == 0) Agree();
    }
    const WithoutBrowser machine;
    Refuse();
    Settle();
    // The box with the address lies over the notice, so it is the last in the list. The back key
    // below closes it, and Agree then answers the notice.
    const auto boxes = Scene::GetAll<PanelConsumeDialog>();
    EXPECT_THAT(Text(boxes.back()->Panel), HasSubstr("http://127.0.0.1/news"));
    UseGateways(servers.Gateway());
    Device::BackKey().Raise();
    Settle();
    Agree();
    WaitFor<PanelLoginAccount>();
}

TEST_F(LoginTest, TheScreenKeepsClearOfTheNotchThatTheDeviceTellsOf)
{
    Device::CutOut = 90;
    Start();
    WaitFor<PanelLoginAccount>();
    EXPECT_EQ(SystemInfoConfig::GetBangSize(), 90);
    // Both values are static and would narrow the screen of the tests that follow.
    Device::CutOut = SystemInfoConfig::bandgWidthSize = 0;
}

TEST_F(LoginTest, ASessionThatWasTakenOverEndsWithAWordAndANewLogin)
{
    Start();
    LogInAsGuest();
    EnterLobby();
    // Copied before the sessions end, to tell the new login from the old one.
    const std::string session = Session::SessionId;
    servers.EndSessions();
    EXPECT_THAT(ReadBox(), HasSubstr("away for too long"));
    Agree();
    EnterLobby();
    EXPECT_NE(Session::SessionId, session);
}

TEST_F(LoginTest, TheChatAppIsToldWhoPlaysOnlyWhenThePlayerAgrees)
{
    UseGateways(servers.Gateway() + "\ncommunityApp:chat");
    Start();
    LogInAsGuest();
    std::string opened;
    // Replaced so that the address is only noted and no program is started.
    DeepLinkManager::Instance()->OpenApp = [&](const std::string& address) { opened = address; };
    // The link comes before there is a role to tell of. The question waits for the lobby, and
    // nothing is opened until the player agrees.
    DeepLinkManager::Instance()->OnLink("command://who");
    EnterLobby();
    EXPECT_THAT(ReadBox(), HasSubstr("chat app"));
    EXPECT_EQ(opened, "");
    Agree();
    Wait([&] { return !opened.empty(); });
    EXPECT_EQ(opened, "chat://api?token=tryout&roleId=1&userId=1");
}

TEST_F(LoginTest, ALobbyThatDoesNotAnswerIsNotWaitedForForever)
{
    standin::ServerThread thread;
    // The server's own answer needs its port, which is known only once it has been built. The
    // handler holds this variable by reference, and it is filled before Start.
    uint16_t port = 0;
    standin::HttpServer silent(thread, [&](const auto& request) -> std::optional<standin::HttpReply> {
        // One server plays both parts. For "/gateway" it names itself as the lobby, and for other
        // paths it sends no frames, so the client finds a lobby that stays silent.
        if (request.path != "/gateway") return standin::HttpServer::Frames({})(request);
        return standin::HttpReply{.body = "login|127.0.0.1|" + std::to_string(port) + "|||"};
    });
    port = silent.Port();
    UseGateways("http://127.0.0.1:" + std::to_string(port) + "/gateway");
    Start();
    EXPECT_THAT(ReadBox(), HasSubstr("could not be found"));
    UseGateways(servers.Gateway());
    Agree();
    WaitFor<PanelLoginAccount>();
}
