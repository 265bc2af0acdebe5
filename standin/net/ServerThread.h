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

    asio::io_context& Context();

private:
    struct Running;
    std::unique_ptr<Running> running;
};

}
