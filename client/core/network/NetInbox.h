#pragma once

#include "client/core/network/NetChannelType.h"

#include <memory>
#include <mutex>
#include <string>
#include <vector>

class NetSocket;

enum class SocketStateType { Connect, Recive };

// Something that went well: a connection that stands, or a message that arrived.
struct SocketState {
    SocketStateType _type;
    NetChannelType _channel;
    std::weak_ptr<NetSocket> _socket; // that connected; it holds this inbox itself
    int32_t _pid = 0;
    std::vector<uint8_t> _data;
    int32_t _question = 0; // that it answers, where the channel knows
};

struct NetErrorResult {
    // Codes of Windows Sockets.
    static constexpr int32_t NotConnected = 10057, TimedOut = 10060;

    std::string _message;
    NetChannelType _channel;
    int32_t _code = -1; // -1: no socket's failure
    int32_t _pid = 0;   // of the message that is concerned
    int32_t _question = 0;
};

// Where the network's threads leave what the next frame hands out.
class NetInbox {
public:
    void SyncResult(SocketState result);
    void SyncError(NetErrorResult error);

    // What a connection has left that is given up.
    void Forget(NetChannelType channel);

    std::vector<SocketState> TakeResults();
    std::vector<NetErrorResult> TakeErrors();

private:
    std::mutex _lock;
    std::vector<SocketState> _results;
    std::vector<NetErrorResult> _errors;
};
