#pragma once

#include "client/core/network/NetInbox.h"

#include <functional>

// One connection to a battle server. Its calls return at once. What comes of them is in the inbox, unless the client
// has closed the socket by then.
class NetSocket {
public:
    // address: "host:port". lobby: the lobby's host, whose addresses tell what kind of network this is.
    static std::shared_ptr<NetSocket> Open(std::shared_ptr<NetInbox> inbox, NetChannelType channel,
                                           const std::string& address, const std::string& lobby);
    virtual ~NetSocket() = default;

    // A test takes the place of the network: it makes the other sockets.
    using Opener = std::function<std::shared_ptr<NetSocket>(std::shared_ptr<NetInbox> inbox, NetChannelType channel,
                                                            const std::string& address)>;
    static void Take(Opener opener) { _taken = std::move(opener); }

    virtual bool IsConnecting() const = 0;
    virtual bool IsConnected() const = 0;
    // Frames go out whole and in the order of the calls.
    virtual void Send(int32_t pid, std::string frame) = 0;
    // What was sent before still goes out.
    virtual void Close() = 0;

private:
    static inline Opener _taken;
};
