/*
 * Gives tests of the network client a common fixture and a listener for messages. The fixture
 * installs itself as the Shell, so that errors and warnings for the player end up in `boxes`, and
 * directs the client to localhost and to a folder of its own. A test makes an Ear for the message
 * it expects, runs frames with Wait and reads `heard`.
 */
#pragma once

#include "client/core/CommonConfig.h"
#include "client/core/NoShell.h"
#include "client/core/network/SocketWorker.h"
#include "engine/files/Files.h"
#include "standin/net/HttpServer.h"
#include "standin/net/TcpServer.h"
#include "tests/engine/EngineTest.h"

#include <chrono>
#include <thread>

#include <unistd.h>

// The network client against small real servers. The clock stands still while it waits for them.
class NetworkTest : public EngineTest, protected NoShell {
protected:
    void SetUp() override
    {
        EngineTest::SetUp();
        Shell::Set(this);
        SocketWorker::_ServerIP = "localhost";
        Files::SetDataFolder(folder);
        CommonConfig::Use("msgEncryptInt:5");
    }
    // The engine goes first, while the Shell is still there to be called. The Shell is then reset
    // before this object, which it points to, is gone.
    void TearDown() override
    {
        EngineTest::TearDown();
        Shell::Set(nullptr);
        std::filesystem::remove_all(folder);
    }

    static bool Wait(const std::function<bool()>& condition)
    {
        using namespace std::chrono;
        // The limit is 60 seconds of real time. The short sleep leaves the processor to the
        // server's thread.
        for (const auto end = steady_clock::now() + 60s; steady_clock::now() < end;) {
            Frame(0);
            if (condition()) return true;
            std::this_thread::sleep_for(1ms);
        }
        return false;
    }

    void ShowConnectionError(const std::string& code) override { boxes.push_back(code); }
    void ShowWarning(const std::string& text) override { boxes.push_back(text); }

    // The process number keeps test runs at the same time out of each other's files.
    const std::filesystem::path folder =
        std::filesystem::temp_directory_path() / ("network-test-" + std::to_string(::getpid()));
    Lines boxes;
    standin::ServerThread thread;
};

// Keeps what arrives of one message.
template <class Message>
class Ear : public Component {
public:
    static Ref<Ear> Make() { return Object::Make("Ear")->Add<Ear>(); }
    std::vector<Shared<typename Message::Data>> heard;

protected:
    void OnCreate() override { SocketWorker::AddProtListener<Message>(this, &Ear::Hear); }
    void Hear(const Shared<typename Message::Data>& body) { heard.push_back(body); }
};
