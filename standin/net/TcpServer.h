#pragma once

#include "standin/net/Answers.h"
#include "standin/net/ServerThread.h"

namespace standin {

// Accepts sockets that carry frames, as battle servers do.
class TcpServer {
public:
    // Greeted with each new client. Whoever keeps it can send at any time.
    using Greeting = std::function<void(const std::shared_ptr<Peer>&)>;

    // Port 0 takes any that is free.
    TcpServer(ServerThread& thread, Answers answers, Greeting greeting = {}, uint16_t port = 0);
    ~TcpServer();

    uint16_t Port() const;
    std::string Address() const { return "127.0.0.1:" + std::to_string(Port()); }

    // Greets a client without a socket, and gives what takes its messages to the server at that port of this process;
    // see ServerThread::Take.
    using Line = std::function<void(int32_t pid, qvio::ByteView body)>;
    static Line Join(uint16_t port, const std::shared_ptr<Peer>& client);

private:
    class Client;
    struct State;
    static void Accept(const std::shared_ptr<State>& state);
    static std::weak_ptr<State>& At(uint16_t port);

    ServerThread& thread;
    std::shared_ptr<State> state;
};

}
