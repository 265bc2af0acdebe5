/*
 * Serves HTTP on the loopback address and keeps each connection for further requests. A client
 * goes round from Read through ReadHead, ReadBody, Answer and Write back to Read, and every
 * pending operation holds a shared pointer that keeps the client alive. The state owns its
 * clients, while they refer to it weakly, so that neither keeps the other forever. Servers are
 * also registered by port, which lets Ask call a handler without a socket. Frames makes a handler
 * that turns message frames into calls of Answers and gathers what they send into one reply.
 */
#include "standin/net/HttpServer.h"

#include "protocol/codec/Frame.h"
#include "protocol/messages/client/protocol.h"
#include "protocol/messages/common/protocol.h"
#include "standin/net/Form.h"

#include <asio/ip/tcp.hpp>
#include <asio/read.hpp>
#include <asio/read_until.hpp>
#include <asio/steady_timer.hpp>
#include <asio/streambuf.hpp>
#include <asio/write.hpp>

#include <algorithm>
#include <set>
#include <sstream>

using asio::ip::tcp;

namespace standin {

// Apart from HttpServer because the pending accept shares it, and may hold it a little longer than
// the server lives.
struct HttpServer::State {
    State(ServerThread& thread, uint16_t port) : acceptor(thread.Context(), {asio::ip::address_v4::loopback(), port}) {}

    tcp::acceptor acceptor;
    Handler handler;
    std::set<std::shared_ptr<Client>> clients;
};

class HttpServer::Client : public std::enable_shared_from_this<Client> {
public:
    Client(tcp::socket socket, std::weak_ptr<State> server) : socket(std::move(socket)), server(std::move(server)) {}

    void Read()
    {
        // This may read past the blank line; the extra bytes stay in `received`, where ReadBody
        // counts them.
        asio::async_read_until(socket, received, "\r\n\r\n", [self = shared_from_this()](auto error, size_t) {
            if (error) return self->Close();
            self->ReadHead();
            self->ReadBody();
        });
    }

    void Close()
    {
        asio::error_code ignored;
        socket.close(ignored);
        // The set may hold the last lasting reference, so callers need one of their own until this
        // returns.
        if (const auto state = server.lock()) state->clients.erase(shared_from_this());
    }

private:
    void ReadHead()
    {
        request = {};
        std::istream in(&received);
        std::string line;
        std::getline(in, line);
        std::istringstream(line) >> request.method >> request.path;
        // The query is cut off before the path is unescaped, so an escaped "?" stays in the path.
        // "/a%3Fb?c=1" gives the path "/a?b" and the query "c=1".
        if (const size_t question = request.path.find('?'); question != std::string::npos) {
            request.query = request.path.substr(question + 1);
            request.path.resize(question);
        }
        request.path = Unescape(request.path);
        // getline takes away only the "\n", so the blank line after the headers reads as "\r".
        while (std::getline(in, line) && line != "\r") {
            const size_t colon = std::min(line.find(':'), line.size());
            std::string name = line.substr(0, colon);
            std::ranges::transform(name, name.begin(), [](unsigned char c) { return std::tolower(c); });
            // For "Host: x\r" the colon is at 4, the value begins at 6 and the "\r" is at 7, which
            // leaves "x".
            const size_t value = std::min(line.find_first_not_of(" :", colon), line.size());
            request.headers[name] = line.substr(value, line.find('\r') - value);
        }
    }

    void ReadBody()
    {
        const std::string& length = request.headers["content-length"];
        const size_t size = length.empty() ? 0 : std::stoul(length);
        // With a length of 10 and 4 bytes already here, 6 are missing. If 12 are here, none is
        // missing, and the 2 left after consume(10) begin the next request.
        const size_t missing = size - std::min(size, received.size());
        asio::async_read(socket, received, asio::transfer_exactly(missing),
                         [self = shared_from_this(), size](auto error, size_t) {
                             if (error) return self->Close();
                             const auto body = asio::buffers_begin(self->received.data());
                             self->request.body.assign(body, body + std::ptrdiff_t(size));
                             self->received.consume(size);
                             self->Answer();
                         });
    }

    void Answer()
    {
        const auto state = server.lock();
        const auto reply = state && state->handler ? state->handler(request) : std::nullopt;
        // Nothing is written or read from here on, but the set still holds the client, so its
        // socket stays open and the other end waits.
        if (!reply) return;
        std::ostringstream out;
        out << "HTTP/1.1 " << reply->status << " -\r\nContent-Length: " << reply->body.size()
            << "\r\nContent-Type: " << reply->type << "\r\n";
        for (const auto& [name, value] : reply->headers)
            out << name << ": " << value << "\r\n";
        // A reply to HEAD still tells the length of the body that it leaves out.
        out << "\r\n" << (request.method == "HEAD" ? "" : reply->body);
        // async_write doesn't copy its buffer, so the text has to be a member that lasts until the
        // write ends.
        sent = out.str();
        if (reply->after <= 0) return Write();
        const auto wait = std::make_shared<asio::steady_timer>(
            socket.get_executor(), std::chrono::microseconds(static_cast<int64_t>(reply->after * 1e6)));
        // The handler holds the timer too: if the timer were destroyed on return, the wait would
        // be cancelled.
        wait->async_wait([wait, self = shared_from_this()](auto) { self->Write(); });
    }

    void Write()
    {
        asio::async_write(socket, asio::buffer(sent),
                          [self = shared_from_this()](auto error, size_t) { error ? self->Close() : self->Read(); });
    }

    tcp::socket socket;
    std::weak_ptr<State> server;
    asio::streambuf received;
    HttpRequest request;
    std::string sent;
};

// The entries are weak, so the port of a server that has ended yields an empty pointer.
std::weak_ptr<HttpServer::State>& HttpServer::At(uint16_t port)
{
    static std::map<uint16_t, std::weak_ptr<State>> servers;
    return servers[port];
}

std::optional<HttpReply> HttpServer::Ask(uint16_t port, const HttpRequest& request)
{
    const auto state = At(port).lock();
    return state ? state->handler(request) : std::nullopt;
}

HttpServer::HttpServer(ServerThread& thread, Handler handler, uint16_t port)
    : thread(thread), state(std::make_shared<State>(thread, port))
{
    state->handler = std::move(handler);
    // Port() rather than `port`, which may be 0 while the system has chosen a real one. The
    // handler is set before Accept, since a client can come at once on the other thread.
    At(Port()) = state;
    Accept(state);
}

HttpServer::~HttpServer()
{
    // Runs between two handlers of the server's thread, so nothing else touches the state
    // meanwhile.
    thread.Run([this] {
        state->acceptor.close();
        state->handler = nullptr;
        // Close erases the client from the set, which would break a loop over that same set; the
        // exchange empties it first.
        for (const auto& client : std::exchange(state->clients, {}))
            client->Close();
        state.reset();
    });
}

uint16_t HttpServer::Port() const
{
    return state->acceptor.local_endpoint().port();
}

void HttpServer::Accept(const std::shared_ptr<State>& state)
{
    state->acceptor.async_accept([state](auto error, tcp::socket socket) {
        // Closing the acceptor ends up here, and the last accept then lets go of the state.
        if (error) return;
        const auto client = std::make_shared<Client>(std::move(socket), state);
        state->clients.insert(client);
        client->Read();
        Accept(state);
    });
}

namespace {

// Keeps what is sent, until the reply leaves.
class OneReply : public Peer {
public:
    using Peer::Send;
    void Send(int32_t pid, qvio::ByteView body) override { SendAfter(0, pid, qvio::Octets(body)); }
    void SendAfter(double seconds, int32_t pid, qvio::Octets body) override
    {
        // All messages leave in one reply, so the slowest decides: delays of 0.5 and 2 seconds
        // give 2.
        after = std::max(after, seconds);
        messages.push_back(qvio::Share(qv::ProtocolBean{.protocolId = pid, .protocolData = std::move(body)}));
    }
    void Close() override {}

    // No message gives the empty reply, one goes out as it is, and several are packed into a
    // batch. The empty reply keeps the upper 16 bits of the request's id: 131077 (0x20005) gives
    // 131072 + 9999 = 141071.
    HttpReply Take(int32_t asked)
    {
        // The empty reply is the last message of each server's group.
        if (messages.empty()) Send((asked & ~0xFFFF) | 9999, qvio::ToBytes(qv::HttpNoResponse::Data{}).View());
        const qv::ProtocolBean& first = *messages.front();
        if (messages.size() == 1)
            return {.body = qvio::ToFrame(first.protocolId, first.protocolData.View()), .after = after};
        const qv::PosBatchProtocolDataRep::Data batch{.protocolDatas = std::move(messages)};
        return {.body = qvio::ToFrame(qv::PosBatchProtocolDataRep::PROTOCOL_TYPE, qvio::ToBytes(batch).View()),
                .after = after};
    }

private:
    std::vector<qvio::Shared<qv::ProtocolBean>> messages;
    double after = 0;
};

}

HttpServer::Handler HttpServer::Frames(Answers answers)
{
    return [answers = std::move(answers)](const HttpRequest& request) -> std::optional<HttpReply> {
        int32_t pid = 0;
        qvio::ByteView body;
        const auto* bytes = reinterpret_cast<const uint8_t*>(request.body.data());
        if (!qvio::ReadFrame({bytes, request.body.size()}, pid, body)) return HttpReply{.status = 400};
        OneReply reply;
        // Give returns when the answer has run, so only what is sent during that call gets into
        // the reply.
        answers.Give(pid, body, reply);
        return reply.Take(pid);
    };
}

}
