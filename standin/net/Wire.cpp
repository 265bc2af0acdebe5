/*
 * Takes the place of the network between a client and servers in one process. The constructor
 * hooks into sockets, downloads, echoes and the server thread, and their delayed calls all go into
 * one queue ordered by time. HandOver, added to the engine's message loop, runs those that are due
 * on the client's clock. Socket messages pass through a Line and HTTP requests through Post, and
 * both ask Take whether this request is to be lost or refused.
 */
#include "standin/net/Wire.h"

#include "client/core/network/Echo.h"
#include "client/core/network/NetSocket.h"
#include "engine/Clock.h"
#include "engine/Loop.h"
#include "engine/assets/Download.h"
#include "engine/object/Step.h"
#include "protocol/codec/Frame.h"
#include "protocol/codec/Registry.h"
#include "protocol/messages/lobby/common.h"
#include "protocol/messages/ls/common.h"
#include "standin/net/HttpServer.h"

#include <utility>

namespace standin {

using engine::Clock;
using engine::Download;

static constexpr double Patience = 10; // seconds that the client waits for a reply over HTTP

// --- Sockets

// What a request has changed a battle tells besides, as news: they come even when the answer is lost.
static bool IsAnswer(int32_t message)
{
    const auto* item = qvio::ProtocolConfig::Find(message);
    const std::string_view name = item ? item->_name : "";
    return name.ends_with("Rep") || name.ends_with("Res");
}

// The client's end of a socket. It goes from Connecting to Connected to Closed and never back, and
// the calls it has queued keep it alive.
class Wire::Line final : public NetSocket, public std::enable_shared_from_this<Wire::Line> {
public:
    Line(Wire& wire, std::shared_ptr<NetInbox> inbox, NetChannelType channel)
        : wire(wire), inbox(std::move(inbox)), channel(channel)
    {
    }

    void Begin(uint16_t port)
    {
        wire.After(wire.way, [self = shared_from_this(), port] {
            // The client may have closed the line while the connection was on its way.
            if (self->state != Connecting) return;
            self->state = Connected;
            // The client hears of the connection before Join, whose greeting may already send
            // messages.
            self->inbox->SyncResult({SocketStateType::Connect, self->channel, self});
            // Join keeps the peer only weakly, so the line has to own it.
            self->server = std::make_shared<Server>(*self);
            self->give = TcpServer::Join(port, self->server);
        });
    }

    bool IsConnecting() const override { return state == Connecting; }
    bool IsConnected() const override { return state == Connected; }
    void Send(int32_t pid, std::string frame) override
    {
        wire.After(wire.way, [self = shared_from_this(), pid, frame = std::move(frame)] { self->Give(pid, frame); });
    }
    void Close() override { state = Closed; }

private:
    enum State { Connecting, Connected, Closed };

    // The client, as the server knows it.
    struct Server final : Peer {
        explicit Server(Line& line) : line(line.weak_from_this()) {}

        using Peer::Send;
        void Send(int32_t pid, qvio::ByteView body) override { SendAfter(0, pid, qvio::Octets(body)); }
        void SendAfter(double seconds, int32_t pid, qvio::Octets body) override
        {
            const auto to = line.lock();
            if (!to) return;
            // Checked when the server sends, not when the message would arrive, because the flag
            // is set only while the request is being handled.
            if (to->wire.isAnswerLost && IsAnswer(pid)) return;
            // With a way of 0.1, a message delayed by 0.5 seconds arrives after 0.6. If the line
            // has closed by then, it is dropped.
            to->wire.After(seconds + to->wire.way, [to, pid, body = std::move(body)] {
                const auto bytes = body.View();
                if (to->state == Connected)
                    to->inbox->SyncResult(
                        {SocketStateType::Recive, to->channel, {}, pid, {bytes.begin(), bytes.end()}});
            });
        }
        void Close() override
        {
            const auto to = line.lock();
            // The exchange reports the end only once, and not at all when the client closed the
            // line itself.
            if (!to || std::exchange(to->state, Closed) == Closed) return;
            to->inbox->SyncError({"the server closed the connection", to->channel});
        }

        // Weak, because the line owns this object.
        std::weak_ptr<Line> line;
    };

    void Give(int32_t pid, const std::string& frame)
    {
        const Fault::Kind fault = wire.Take(pid);
        // The server never sees a refused request, so nothing changes there.
        if (fault == Fault::Refused) return server->Send<qv::RequestRes>({.reqType = pid, .ret = Wire::NotNow});
        int32_t sent = 0;
        qvio::ByteView body;
        qvio::ReadFrame({reinterpret_cast<const uint8_t*>(frame.data()), frame.size()}, sent, body);
        // The server still does its work when the answer is lost; only messages that IsAnswer
        // recognises are held back.
        wire.isAnswerLost = fault == Fault::Lost;
        engine::RunStep([&] { give(pid, body); });
        wire.isAnswerLost = false;
    }

    Wire& wire;
    const std::shared_ptr<NetInbox> inbox;
    const NetChannelType channel;
    State state = Connecting;
    std::shared_ptr<Server> server;
    TcpServer::Line give;
};

// --- HTTP

struct Asked {
    uint16_t port = 0;
    HttpRequest request;
};

// http://127.0.0.1:80/folder/file?query
static Asked Read(const Download& download)
{
    constexpr std::string_view Here = "http://127.0.0.1:";
    const std::string& address = download.Address();
    if (!address.starts_with(Here)) return {};
    const std::string rest = address.substr(std::min(address.find_first_of("/?", Here.size()), address.size()));
    const std::string path = rest.substr(0, rest.find('?'));
    return {static_cast<uint16_t>(std::stoi(address.substr(Here.size()))),
            {.method = download.Sent().empty() ? "GET" : "POST",
             .path = path.empty() ? "/" : path,
             .query = path.size() < rest.size() ? rest.substr(path.size() + 1) : "",
             .body = download.Sent()}};
}

void Wire::Post(const std::shared_ptr<Download>& download)
{
    const Asked asked = Read(*download);
    const std::string& sent = asked.request.body;
    int32_t pid = 0;
    qvio::ByteView body;
    qvio::ReadFrame({reinterpret_cast<const uint8_t*>(sent.data()), sent.size()}, pid, body);
    // A pid of 0 means that there is no message in the request: onRequest doesn't hear of it and
    // the fault stays for a later one.
    const Fault::Kind fault = pid ? Take(pid) : Fault::None;
    if (fault == Fault::Refused) {
        const qv::LobbyRequestRes::Data refusal{.reqType = pid, .ret = Wire::NotNow};
        return download->Answer(200, qvio::ToFrame(qv::LobbyRequestRes::PROTOCOL_TYPE, qvio::ToBytes(refusal).View()));
    }
    const auto reply = HttpServer::Ask(asked.port, asked.request);
    // The request has been handled by now, unless there was no server. The client learns of the
    // loss only after its full patience, as status 0.
    if (!reply || fault == Fault::Lost) return After(Patience, [=] { download->Answer(0, {}, "no answer"); });
    // The way there has passed before Post. With a way of 0.1 and a reply after 0.5, the download
    // ends 0.7 seconds after it began.
    After(reply->after + way, [=] { download->Answer(reply->status, reply->body); });
}

// --- Both

struct Near final : Echo {
    Near() { End(Answered); }
};

Wire::Wire(double way) : way(way)
{
    engine::Loop::Messages().Add(this, &Wire::HandOver);
    Echo::Take([](const auto&) { return std::make_shared<Near>(); });
    // No way is added here: these are the servers' own delays, and what they send gets its way in
    // the line.
    ServerThread::Take([this](double seconds, auto call) { After(seconds, std::move(call)); });
    Download::Take([this](const auto& download) { After(this->way, [=, this] { Post(download); }); });
    NetSocket::Take([this](auto inbox, NetChannelType channel, const std::string& address) {
        const auto line = std::make_shared<Line>(*this, std::move(inbox), channel);
        line->Begin(static_cast<uint16_t>(std::stoi(address.substr(address.find(':') + 1))));
        return line;
    });
}

Wire::~Wire()
{
    // The hooks hold `this`, so they have to go before the wire does.
    Echo::Take({});
    ServerThread::Take({});
    Download::Take({});
    NetSocket::Take({});
}

void Wire::After(double seconds, std::function<void()> call)
{
    // Calls for the same moment keep the order in which they were added, as a multimap does, so
    // messages don't overtake each other.
    waiting.emplace(Clock::RealMoment() + seconds, std::move(call));
}

void Wire::HandOver()
{
    constexpr double Lost = 1e-6; // seconds, by adding up frames; the servers' own time would run behind
    // Each call is taken out before it runs and the first entry is looked up anew, so a call may
    // add others. Those due at once still run in this loop.
    while (!waiting.empty() && waiting.begin()->first <= Clock::RealMoment() + Lost)
        engine::RunStep(waiting.extract(waiting.begin()).mapped());
}

Fault::Kind Wire::Take(int32_t request)
{
    // Called first, so that the listener can still set a fault for this very request. A fault is
    // used up by the first request that it matches.
    if (onRequest) onRequest(request);
    return request == fault.request ? std::exchange(fault, {}).kind : Fault::None;
}

}
