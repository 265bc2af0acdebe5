/*
 * Serves message frames over loopback sockets that stay open in both directions. A client feeds
 * the bytes it reads to a frame reader, whole messages go to the server's Answers, and what these
 * send is queued and written in order. The state owns the clients, which refer to it weakly and
 * are kept alive by their pending operations as well. Join offers the same greeting and answers to
 * a peer in this process, without a socket.
 */
#include "standin/net/TcpServer.h"

#include "protocol/codec/Frame.h"

#include <asio/ip/tcp.hpp>
#include <asio/steady_timer.hpp>
#include <asio/write.hpp>

#include <array>
#include <deque>
#include <map>
#include <set>

using asio::ip::tcp;

namespace standin {

struct TcpServer::State {
    State(ServerThread& thread, uint16_t port) : acceptor(thread.Context(), {asio::ip::address_v4::loopback(), port}) {}

    tcp::acceptor acceptor;
    Answers answers;
    Greeting greeting;
    std::set<std::shared_ptr<Client>> clients;
};

class TcpServer::Client final : public Peer, public std::enable_shared_from_this<Client> {
public:
    Client(tcp::socket socket, std::weak_ptr<State> server) : socket(std::move(socket)), server(std::move(server)) {}

    using Peer::Send;
    void Send(int32_t pid, qvio::ByteView body) override
    {
        waiting.push_back(qvio::ToFrame(pid, body));
        // A size of 1 means that no write is under way; otherwise the running one goes on to this
        // frame when it ends. Two writes at once could mix their bytes.
        if (waiting.size() == 1) Write();
    }

    void SendAfter(double seconds, int32_t pid, qvio::Octets body) override
    {
        if (seconds <= 0) return Send(pid, body.View());
        const auto wait = std::make_shared<asio::steady_timer>(
            socket.get_executor(), std::chrono::microseconds(static_cast<int64_t>(seconds * 1e6)));
        // The client is held weakly, so a delayed message doesn't keep it alive and is dropped
        // once it is gone.
        wait->async_wait([wait, pid, body = std::move(body), self = weak_from_this()](auto) {
            if (const auto client = self.lock()) client->Send(pid, body.View());
        });
    }

    void Close() override
    {
        asio::error_code ignored;
        socket.close(ignored);
        if (const auto state = server.lock()) state->clients.erase(shared_from_this());
    }

    void Read()
    {
        socket.async_read_some(asio::buffer(buffer), [self = shared_from_this()](auto error, size_t size) {
            if (error) return self->Close();
            try {
                // A read may end in the middle of a frame or bring several, which is why the
                // reader is a member and lasts from one read to the next.
                self->reader.Read({self->buffer.data(), size}, [&](int32_t pid, const std::vector<uint8_t>& body) {
                    if (const auto state = self->server.lock()) state->answers.Give(pid, body, *self);
                });
            } catch (const std::exception&) {
                return self->Close();
            }
            self->Read();
        });
    }

private:
    void Write()
    {
        // The write uses the front string in place. push_back on a deque leaves references to its
        // elements valid, so Send can add frames meanwhile.
        asio::async_write(socket, asio::buffer(waiting.front()), [self = shared_from_this()](auto error, size_t) {
            self->waiting.pop_front();
            if (!error && !self->waiting.empty()) self->Write();
        });
    }

    tcp::socket socket;
    std::weak_ptr<State> server;
    qvio::FrameReader reader;
    std::array<uint8_t, 16384> buffer;
    std::deque<std::string> waiting;
};

std::weak_ptr<TcpServer::State>& TcpServer::At(uint16_t port)
{
    static std::map<uint16_t, std::weak_ptr<State>> servers;
    return servers[port];
}

TcpServer::Line TcpServer::Join(uint16_t port, const std::shared_ptr<Peer>& client)
{
    const std::weak_ptr<State> server = At(port);
    // The greeting runs before the line is returned, so it comes before the peer's first message.
    if (const auto state = server.lock(); state && state->greeting) state->greeting(client);
    // Both ends are held weakly: a message is dropped when either has gone, and whoever joins has
    // to keep the peer.
    return [server, client = std::weak_ptr(client)](int32_t pid, qvio::ByteView body) {
        const auto state = server.lock();
        const auto peer = client.lock();
        if (state && peer) state->answers.Give(pid, body, *peer);
    };
}

TcpServer::TcpServer(ServerThread& thread, Answers answers, Greeting greeting, uint16_t port)
    : thread(thread), state(std::make_shared<State>(thread, port))
{
    state->answers = std::move(answers);
    state->greeting = std::move(greeting);
    At(Port()) = state;
    Accept(state);
}

TcpServer::~TcpServer()
{
    thread.Run([this] {
        state->acceptor.close();
        // Frees what the answers have captured.
        state->answers = {};
        // The set is emptied first because Close erases from it.
        for (const auto& client : std::exchange(state->clients, {}))
            client->Close();
        state.reset();
    });
}

uint16_t TcpServer::Port() const
{
    return state->acceptor.local_endpoint().port();
}

void TcpServer::Accept(const std::shared_ptr<State>& state)
{
    state->acceptor.async_accept([state](auto error, tcp::socket socket) {
        if (error) return;
        const auto client = std::make_shared<Client>(std::move(socket), state);
        state->clients.insert(client);
        // Greeted before the first read, so that the greeting is queued ahead of any answer.
        if (state->greeting) state->greeting(client);
        client->Read();
        Accept(state);
    });
}

}
