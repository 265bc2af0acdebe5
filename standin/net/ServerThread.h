#pragma once

#include <functional>
#include <memory>

namespace asio {
class io_context;
}

namespace standin {

// All servers of a program do their work here, so that what they share needs no lock. It must outlive them.
class ServerThread {
public:
    ServerThread();
    ~ServerThread();

    void After(double seconds, std::function<void()> call);
    // Runs something between two messages and waits for its end. Not from the thread itself.
    void Run(const std::function<void()>& call);

    // A test has all servers of its process on its own thread and clock: `later` keeps what is to be done after some
    // seconds, and clients come through HttpServer::Ask and TcpServer::Join.
    using Later = std::function<void(double seconds, std::function<void()> call)>;
    static void Take(Later later);

    asio::io_context& Context();

private:
    struct Running;
    std::unique_ptr<Running> running;
};

}
