/*
 * Runs the client from its start scene to the lobby and into a battle against servers in the same
 * process. The content is published once for a suite into a folder of its own, from which the
 * servers work; each test then points the config at their gateway. Waiting is what drives
 * everything: each round passes a little time and runs a frame until a condition holds. The steps
 * build on each other, so a test calls Start, LogInAsGuest and EnterLobby in this order.
 */
#pragma once

#include "client/core/CommonConfig.h"
#include "client/core/loading/ResourceLoader.h"
#include "client/session/login/LobbySession.h"
#include "client/session/login/PanelLoginAccount.h"
#include "client/session/scenes/GameLobbyManager.h"
#include "client/session/scenes/PanelEnterGameMain.h"
#include "client/session/scenes/Scenes.h"
#include "client/ui/boxes/PanelConsumeDialog.h"
#include "client/ui/panels/UIManager.h"
#include "client/ui/waiting/Ask.h"
#include "engine/Clock.h"
#include "engine/Loop.h"
#include "engine/Scene.h"
#include "engine/files/Files.h"
#include "protocol/messages/lobby/battle_room.h"
#include "protocol/messages/lobby/common.h"
#include "standin/StandIn.h"
#include "standin/net/Wire.h"
#include "tests/fixtures/ClientTest.h"
#include "tools/content/Publish.h"
#include "tools/folders/Folders.h"

#include <fmt/format.h>
#include <gmock/gmock.h>

#include <source_location>

#include <unistd.h>

// The whole client against the stand-in servers, on one thread and one clock.
class SessionTest : private standin::Wire, public ClientTest {
protected:
    // The servers are a member and so exist before this body runs, which is why their gateway can
    // be asked for here.
    SessionTest()
    {
        SocketWorker::Release();
        UseGateways(servers.Gateway());
        Scenes::Define();
        LobbySession::BackFromeBattle = false;
    }
    // The test framework calls this before the first fixture of a suite is built, so the folder is
    // filled by the time the servers get its path.
    static void SetUpTestSuite()
    {
        content::Faults faults;
        content::Publish(Content, published, faults);
    }
    static void TearDownTestSuite() { std::filesystem::remove_all(published); }

    void UseGateways(const std::string& gateways)
    {
        const std::string config = *Files::Read(Content + "/builtin/config.txt");
        CommonConfig::Use(config + "\nstoreChannel:test\ngateServerPath:" + gateways);
    }

    // What never comes ends the test, for its next steps would use what isn't there.
    static void Wait(const std::function<bool()>& condition,
                     std::source_location from = std::source_location::current())
    {
        constexpr double Longest = 300;
        // The condition is asked after the frame, so at least one frame runs even if it already
        // holds.
        for (const double end = Clock::RealMoment() + Longest; Clock::RealMoment() < end;) {
            Clock::Pass(0.02);
            Loop::Frame();
            if (condition()) return;
        }
        // An open box often tells why nothing comes, so its text goes into the error.
        const auto box = Scene::Get<PanelConsumeDialog>();
        throw std::runtime_error(fmt::format("nothing comes at {}:{}, but {}", from.file_name(), from.line(),
                                             box ? Text(box->Panel) : "no box either"));
    }
    template <class Panel>
    Ref<Panel> WaitFor(std::source_location from = std::source_location::current())
    {
        Wait([this] { return IsOpen<Panel>(); }, from);
        Settle();
        return Opened<Panel>();
    }

    // What a box says.
    std::string ReadBox(std::source_location from = std::source_location::current())
    {
        // Waits for the box itself, since reading its text without one would use a null reference.
        Wait([] { return bool(Scene::Get<PanelConsumeDialog>()); }, from);
        Settle();
        return Text(Scene::Get<PanelConsumeDialog>()->Panel);
    }

    void Start() { Scene::Load(Scenes::Start); }
    void LogInAsGuest()
    {
        const auto panel = WaitFor<PanelLoginAccount>();
        Click(panel, "OnToggleClick");
        Click(panel, "OnGuestClick");
    }
    void EnterLobby()
    {
        Click(WaitFor<PanelEnterGameMain>(), "OnEnterGameClick");
        EXPECT_TRUE(IsInLobby());
    }
    // It can be entered once the lobby has answered.
    static void OpenBattle()
    {
        bool isOpen = false;
        // The request goes out through the popup manager as its owner, and the answer's content
        // doesn't matter, only that it has come.
        Ask<LobbySingleRoleIntoQueue, LobbyRequestRes>(UIManager::Instance().Get(), {.battlefieldPrototypeId = 1},
                                                       [&isOpen](const auto&) { isOpen = true; });
        Wait([&isOpen] { return isOpen; });
    }
    static bool IsInLobby()
    {
        // The manager, its panel and the shown state are asked in this order, because the first
        // two can still be null while the scene loads.
        const auto lobby = GameLobbyManager::Instance();
        return lobby && lobby->PanelGameLobby() && lobby->PanelGameLobby()->Panel->IsShown();
    }

    static inline const std::string Content = InSource("content");
    // The process number keeps test runs that go on at the same time out of each other's folders.
    static inline const std::filesystem::path published =
        std::filesystem::temp_directory_path() / ("session-test-" + std::to_string(::getpid()));
    standin::StandIn servers{published};
};
