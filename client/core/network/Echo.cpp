/*
 * Sends one ICMP echo request and measures how long the answer takes, for IPv4 and IPv6. Send
 * hands the work to NetThread(), where the host is resolved, a socket opened, the request sent and
 * packets read until one carries the request's mark. A timer runs beside all of this from the
 * start. Whichever path ends first calls Finish, which stops the others and publishes the result
 * through End; handlers that still arrive find the echo done and leave.
 */
#include "client/core/network/Echo.h"

#include "client/core/network/NetThread.h"

#include <asio/generic/datagram_protocol.hpp>
#include <asio/ip/icmp.hpp>
#include <asio/steady_timer.hpp>

#include <algorithm>
#include <array>
#include <chrono>

#include <sys/socket.h>

using asio::ip::icmp;

namespace {

// Phones let every application send echoes the first way; elsewhere either may need rights.
int OpenSocket(const icmp& protocol)
{
    const int opened = ::socket(protocol.family(), SOCK_DGRAM, protocol.protocol());
    return opened >= 0 ? opened : ::socket(protocol.family(), SOCK_RAW, protocol.protocol());
}

// Type, code, check sum, sender, number, and eight bytes by which the answer is known.
using Packet = std::array<uint8_t, 16>;

// Builds an echo request whose sender and number stay zero, as only the mark in the last eight
// bytes is used to know the answer.
Packet MakeRequest(uint8_t type, uint64_t mark)
{
    // The other bytes become zero, which the sum below needs: it is taken with its own field
    // empty.
    Packet packet{type};
    std::copy_n(reinterpret_cast<const uint8_t*>(&mark), sizeof mark, packet.begin() + 8);
    uint32_t sum = 0;
    for (size_t i = 0; i < packet.size(); i += 2)
        sum += packet[i] << 8 | packet[i + 1];
    // Adds the carries back into the low 16 bits, twice because the first time may carry again.
    // For type 8 and a mark of zero the sum is 0x0800, and its complement puts 0xF7 and 0xFF into
    // the packet.
    sum = (sum & 0xFFFF) + (sum >> 16);
    sum += sum >> 16;
    packet[2] = static_cast<uint8_t>(~sum >> 8);
    packet[3] = static_cast<uint8_t>(~sum);
    return packet;
}

class IcmpEcho final : public Echo, public std::enable_shared_from_this<IcmpEcho> {
public:
    // Each handler holds a shared pointer, so the echo lives until the last has run even if the
    // caller drops it. The object must already be owned by a shared_ptr, so this can't be done in
    // the constructor.
    void Begin(const std::string& host, double timeout)
    {
        _limit.expires_after(std::chrono::milliseconds(static_cast<int64_t>(timeout * 1000)));
        _limit.async_wait([self = shared_from_this()](auto cancelled) {
            if (!cancelled) self->Finish(TimedOut);
        });
        _resolver.async_resolve(host, "", [self = shared_from_this()](auto failure, const auto& found) {
            if (failure) return self->Finish(Failed, failure.message());
            self->Ask(*found.begin());
        });
    }

private:
    void Ask(const icmp::endpoint& server)
    {
        // The time may have run out while a successful lookup was already waiting to be handled.
        if (IsDone()) return;
        const int opened = OpenSocket(server.protocol());
        if (opened < 0) return Finish(Failed, "this device may send no echoes");
        const bool v6 = server.address().is_v6();
        _address = server.address().to_string();
        // The mark is the time at which this object was made; _sentAt is set anew only below. Echo
        // requests have type 128 in ICMPv6 and 8 in ICMP, their answers 129 and 0.
        _request = MakeRequest(v6 ? 128 : 8, static_cast<uint64_t>(_sentAt.time_since_epoch().count()));
        _answerType = v6 ? 129 : 0;

        asio::error_code failure;
        _socket.assign({server.protocol().family(), server.protocol().protocol()}, opened, failure);
        if (!failure) _socket.connect(server, failure);
        // Taken right before sending, so that looking up the host does not count as travel time.
        _sentAt = std::chrono::steady_clock::now();
        if (!failure) _socket.send(asio::buffer(_request), 0, failure);
        if (failure) return Finish(Failed, failure.message());
        Listen();
    }

    void Listen()
    {
        _socket.async_receive(asio::buffer(_received), [self = shared_from_this()](auto failure, size_t size) {
            if (self->IsDone()) return;
            if (failure) return self->Finish(Failed, failure.message());
            // Somebody else's packet: keep listening, with the timer still running.
            if (!self->IsAnswer(size)) return self->Listen();
            const auto took = std::chrono::steady_clock::now() - self->_sentAt;
            // Cut to whole milliseconds: 23.9 becomes 23.
            self->_milliseconds = static_cast<int32_t>(took / std::chrono::milliseconds(1));
            self->Finish(Answered);
        });
    }

    // Some sockets hear everybody's echoes, behind the head of the packet that carried them.
    bool IsAnswer(size_t size) const
    {
        // A first half byte of 4 means an IPv4 head, whose length is the other half in units of
        // four bytes: 0x45 gives 20, so the answer has 36 bytes in all. Answers without a head
        // start with 0 or 129 and can't be mistaken for one.
        const size_t head = size > 0 && _received[0] >> 4 == 4 ? (_received[0] & 15) * 4 : 0;
        return size == head + _request.size() && _received[head] == _answerType &&
               std::equal(_request.begin() + 8, _request.end(), _received.begin() + static_cast<ptrdiff_t>(head) + 8);
    }

    // Only the first call counts. Cancelling wakes the waiting handlers, which then stop at
    // IsDone.
    void Finish(Result how, std::string why = {})
    {
        if (IsDone()) return;
        asio::error_code ignored;
        _limit.cancel();
        _resolver.cancel();
        _socket.close(ignored);
        End(how, std::move(why));
    }

    asio::steady_timer _limit{NetThread()};
    icmp::resolver _resolver{NetThread()};
    asio::generic::datagram_protocol::socket _socket{NetThread()};
    std::chrono::steady_clock::time_point _sentAt = std::chrono::steady_clock::now();
    Packet _request;
    std::array<uint8_t, 256> _received;
    uint8_t _answerType = 0;
};

}

std::shared_ptr<Echo> Echo::Send(const std::string& host, double timeout)
{
    if (_taken) return _taken(host);
    auto echo = std::make_shared<IcmpEcho>();
    // Posted so that the timer, resolver and socket are first used where their handlers run.
    asio::post(NetThread(), [=] { echo->Begin(host, timeout); });
    return echo;
}

void Echo::End(Result how, std::string why)
{
    _result = how;
    _error = std::move(why);
    // Must come last: other threads read the result and the error once they see this flag.
    _done = true;
}
