/*
 * Runs a framed TCP connection on the network's thread and reports to an inbox. Open creates the
 * socket and posts Begin, which looks up the name; Connect tries the endpoints found. After that,
 * Receive and Write keep themselves going, each starting its next operation from the handler of
 * the last. Callers and the network's thread share the atomic state, which goes from Connecting to
 * Connected and from there to Broken or Closed. Handlers hold a shared pointer, so the socket
 * lives as long as an operation is pending.
 */
#include "client/core/network/NetSocket.h"

#include "client/core/network/ErrorReport.h"
#include "client/core/network/NetThread.h"
#include "engine/Log.h"
#include "engine/Loop.h"
#include "protocol/codec/Frame.h"

#include <asio/connect.hpp>
#include <asio/ip/tcp.hpp>
#include <asio/post.hpp>
#include <asio/steady_timer.hpp>
#include <asio/write.hpp>

#include <netinet/tcp.h>
#include <sys/socket.h>

#include <array>
#include <atomic>
#include <deque>
#include <tuple>

using asio::ip::tcp;

namespace {

// Whoever reads a log or decides by a code knows the numbers of Windows Sockets.
int32_t CodeOf(const asio::error_code& error)
{
    static constexpr std::pair<int, int32_t> codes[] = {
        {EACCES, 10013},      {EMFILE, 10024},       {EADDRNOTAVAIL, 10049}, {ENETDOWN, 10050},
        {ENETUNREACH, 10051}, {ECONNABORTED, 10053}, {ECONNRESET, 10054},    {ENOBUFS, 10055},
        {ENOTCONN, 10057},    {EPIPE, 10058},        {ETIMEDOUT, 10060},     {ECONNREFUSED, 10061},
        {EHOSTDOWN, 10064},   {EHOSTUNREACH, 10065},
    };
    // Errors of the resolver belong to other categories, where the same numbers mean other things,
    // so the table doesn't apply to them.
    if (error.category() != asio::error::get_system_category())
        return error == asio::error::host_not_found ? 11001 : -1;
    for (const auto& [number, code] : codes)
        if (error.value() == number) return code;
    return -1;
}

bool IsLiteral(const std::string& host)
{
    asio::error_code error;
    asio::ip::make_address(host, error);
    return !error;
}

// A network that has only IPv6 reaches an old address behind the prefix under which it shows the lobby.
std::vector<tcp::endpoint> WaysTo(const tcp::endpoint& battle, const tcp::endpoint& lobby)
{
    // Only an IPv4 battle address together with an IPv6 lobby address needs a second way.
    if (!battle.address().is_v4() || !lobby.address().is_v6()) return {battle};
    auto bytes = lobby.address().to_v6().to_bytes();
    const auto old = battle.address().to_v4().to_bytes();
    // The first 12 of the 16 bytes stay the lobby's and the last 4 become the battle's IPv4
    // address. The mapped endpoint is tried first, the plain one after it.
    std::copy(old.begin(), old.end(), bytes.begin() + 12);
    const tcp::endpoint mapped(asio::ip::address_v6(bytes), battle.port());
    engine::Log::Info("local is ipv6 and battle address is ip! reconstruct ipv6:{0}", mapped.address().to_string());
    return {mapped, battle};
}

// Nobody hangs up on a line that is cut on its way: the system asks the other end now and then, and counts the line as
// lost after 25 seconds without a sign of it: before what was asked over it ends by itself, and tells of a busy server.
void KeepAlive(tcp::socket& socket)
{
    // The first probe goes out after 15 idle seconds, the next ones 5 seconds apart: 15 + 5 + 5
    // gives the 25. The user timeout is in milliseconds and also covers sent data that stays
    // unacknowledged.
    const std::tuple<int, int, int> options[] = {{SOL_SOCKET, SO_KEEPALIVE, 1},
                                                 {IPPROTO_TCP, TCP_KEEPIDLE, 15},
                                                 {IPPROTO_TCP, TCP_KEEPINTVL, 5},
                                                 {IPPROTO_TCP, TCP_USER_TIMEOUT, 25'000}};
    for (const auto& [level, name, value] : options)
        setsockopt(socket.native_handle(), level, name, &value, sizeof(value));
}

// Everything below the public calls runs on the network's thread.
class FrameSocket final : public NetSocket, public std::enable_shared_from_this<FrameSocket> {
public:
    FrameSocket(std::shared_ptr<NetInbox> inbox, NetChannelType channel) : _inbox(std::move(inbox)), _channel(channel)
    {
    }

    bool IsConnecting() const override { return _state == Connecting; }
    bool IsConnected() const override { return _state == Connected; }

    // Must run when a shared_ptr already owns the object, because the handler takes
    // shared_from_this; the constructor would be too early.
    void Begin(const std::string& address, const std::string& lobby)
    {
        const size_t colon = address.find(':');
        const std::string host = address.substr(0, colon);
        const std::string port = colon == std::string::npos ? "" : address.substr(colon + 1);
        const bool literal = IsLiteral(host);
        // A literal address needs no lookup, but the lobby's name shows whether this network
        // answers with IPv6. A literal lobby would show nothing, so then the battle's own host is
        // resolved.
        const std::string name = literal && !lobby.empty() && !IsLiteral(lobby) ? lobby : host;
        _resolver.async_resolve(
            name, port, tcp::resolver::numeric_service,
            [self = shared_from_this(), address, host, name, literal](auto error, const auto& found) {
                if (error) return self->FailToBegin(address, error);
                // A lookup that succeeds has at least one entry, so ways[0] exists.
                std::vector<tcp::endpoint> ways(found.begin(), found.end());
                engine::Log::Info(" testAddress:{0},dnsGetIp:{1}, family:{2},", name, ways[0].address().to_string(),
                                  ways[0].address().is_v6() ? "InterNetworkV6" : "InterNetwork");
                // For a literal, the lookup gave just the lobby's address and the parsed port; the
                // battle's own address is put together with that port.
                if (literal) ways = WaysTo({asio::ip::make_address(host), ways[0].port()}, ways[0]);
                self->Connect(std::move(ways));
            });
    }

    void Send(int32_t pid, std::string frame) override
    {
        // Checked on the caller's thread: a message sent before the connection stands is refused
        // at once and not queued.
        if (!IsConnected())
            return _inbox->SyncError(
                {"BeginSend error: the socket is not connected", _channel, NetErrorResult::NotConnected, pid});
        asio::post(NetThread(), [self = shared_from_this(), pid, frame = std::move(frame)]() mutable {
            // The message being written stays at the front until its handler runs. So a size of 1
            // after the push means that no write is under way, while with 2 the handler will go on
            // by itself. Two writes at once could mix the bytes of their frames.
            self->_waiting.push_back({pid, std::move(frame)});
            if (self->_waiting.size() == 1) self->Write();
        });
    }

    void Close() override
    {
        // The state changes on the caller's thread, so handlers see Closed before the posted part
        // runs. The state before decides how to close: only a standing connection gets time to
        // finish, and a second Close ends it at once.
        const State before = _state.exchange(Closed);
        asio::post(NetThread(), [self = shared_from_this(), before] {
            if (before != Connected) return self->CloseNow();
            // A server that doesn't close its side gets no more than this.
            self->_limit.expires_after(std::chrono::seconds(3));
            self->_limit.async_wait([self](auto) { self->CloseNow(); });
            // If messages still wait, Write ends the sending after the last of them.
            if (self->_waiting.empty()) self->EndSending();
        });
    }

private:
    enum State { Connecting, Connected, Broken, Closed };
    struct Message {
        int32_t pid;
        std::string frame;
    };

    void FailToBegin(const std::string& address, const asio::error_code& error)
    {
        // Closing cancels the lookup, which then arrives here as an error that nobody wants to
        // hear of.
        if (_state == Closed) return;
        engine::Loop::Post([address] { SendErrorReport(4, address); });
        Fail("BeginConnect to " + address + " error", error);
    }

    void Connect(std::vector<tcp::endpoint> ways)
    {
        if (_state == Closed) return;
        asio::async_connect(_socket, ways, [self = shared_from_this()](auto error, const tcp::endpoint&) {
            if (error) return self->Fail("ConnectCallback error, " + error.message(), error);
            State expected = Connecting;
            // Close may come from another thread at this moment. A plain store would overwrite its
            // Closed and report a connection that was given up.
            if (!self->_state.compare_exchange_strong(expected, Connected)) return;
            KeepAlive(self->_socket);
            self->_inbox->SyncResult({SocketStateType::Connect, self->_channel, self});
            self->Receive();
        });
    }

    void Receive()
    {
        _socket.async_read_some(asio::buffer(_buffer), [self = shared_from_this()](auto error, size_t size) {
            if (error) return self->EndReceiving(error);
            try {
                // A read may end in the middle of a frame or bring several, so the reader is a
                // member and lasts from one read to the next.
                self->_reader.Read({self->_buffer.data(), size}, [&](int32_t pid, std::vector<uint8_t> body) {
                    if (self->_state == Closed) return;
                    self->_inbox->SyncResult({SocketStateType::Recive, self->_channel, {}, pid, std::move(body)});
                });
            } catch (const std::exception& failure) {
                // After a broken frame nobody can tell where the next one begins, so the
                // connection ends here.
                self->Fail("ReceiveCallback error, " + std::string(failure.what()), {});
                return self->CloseNow();
            }
            self->Receive();
        });
    }

    // A server may hang up on the one-shot connection whenever it likes.
    void EndReceiving(const asio::error_code& error)
    {
        // The state changes without an error in the inbox.
        if (_channel == NetChannelType::Lobby2Battle)
            MarkBroken();
        else if (error == asio::error::eof)
            Fail("ReceiveCallback error, the server closed the connection", {});
        else
            Fail("ReceiveCallback error, " + error.message(), error);
        CloseNow();
    }

    void Write()
    {
        // The buffer points into the deque, whose push_back leaves its elements where they are, so
        // Send may add messages during the write.
        asio::async_write(_socket, asio::buffer(_waiting.front().frame),
                          [self = shared_from_this()](auto error, size_t) {
                              const Message sent = std::move(self->_waiting.front());
                              self->_waiting.pop_front();
                              if (error) {
                                  // The line is broken for the others too; they are dropped, and
                                  // the one error names the message that was being written.
                                  self->_waiting.clear();
                                  return self->Fail("SendCallback error: " + error.message(), error, sent.pid);
                              }
                              if (!self->_waiting.empty())
                                  self->Write();
                              else if (self->_state == Closed)
                                  self->EndSending();
                          });
    }

    // The server still reads what is under way: closing at once could take it back.
    void EndSending()
    {
        asio::error_code ignored;
        // Only the sending side ends. Reading goes on until the server closes its side, or until
        // the limit set in Close.
        _socket.shutdown(tcp::socket::shutdown_send, ignored);
    }

    void CloseNow()
    {
        asio::error_code ignored;
        _resolver.cancel();
        _limit.cancel();
        _socket.close(ignored);
    }

    bool MarkBroken()
    {
        State now = _state;
        // The exchange may fail and reload `now`, hence the loop. True comes at most once for a
        // socket, so Fail reports one error even when reading and writing both break.
        while (now != Closed && now != Broken)
            if (_state.compare_exchange_weak(now, Broken)) return true;
        return false;
    }

    void Fail(std::string message, const asio::error_code& error, int32_t pid = 0)
    {
        if (MarkBroken()) _inbox->SyncError({std::move(message), _channel, error ? CodeOf(error) : -1, pid});
    }

    const std::shared_ptr<NetInbox> _inbox;
    const NetChannelType _channel;
    std::atomic<State> _state = Connecting;
    tcp::resolver _resolver{NetThread()};
    tcp::socket _socket{NetThread()};
    asio::steady_timer _limit{NetThread()};
    std::deque<Message> _waiting;
    qvio::FrameReader _reader;
    std::array<uint8_t, 16384> _buffer;
};

}

std::shared_ptr<NetSocket> NetSocket::Open(std::shared_ptr<NetInbox> inbox, NetChannelType channel,
                                           const std::string& address, const std::string& lobby)
{
    if (_taken) return _taken(std::move(inbox), channel, address);
    auto socket = std::make_shared<FrameSocket>(std::move(inbox), channel);
    // The lambda copies the shared pointer, which keeps the socket alive until Begin has run.
    asio::post(NetThread(), [=] { socket->Begin(address, lobby); });
    return socket;
}
