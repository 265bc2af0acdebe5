#pragma once

#include "client/core/network/NetInbox.h"
#include "client/core/network/Questions.h"

#include <deque>
#include <functional>
#include <map>

namespace engine {
class Download;
}

// One POST a message, at most four at a time. The replies, or what went wrong, are in the inbox.
class HttpChannels {
public:
    HttpChannels(std::shared_ptr<NetInbox> inbox, const Questions& questions)
        : _inbox(std::move(inbox)), _questions(questions)
    {
    }
    ~HttpChannels();

    static std::string Address(const std::string& host, int32_t port, const std::string& roleId);
    // What is common to all requests with a frame in them.
    static std::shared_ptr<engine::Download> Post(const std::string& address, std::string frame,
                                                  std::function<void(const engine::Download&)> ended);
    void SetAddress(NetChannelType channel, std::string address) { _addresses[channel] = std::move(address); }
    bool HasAddress(NetChannelType channel) const { return _addresses.contains(channel); }

    // Of what is asked from now on.
    void SetInbox(std::shared_ptr<NetInbox> inbox) { _inbox = std::move(inbox); }
    // The reply says which question it answers, 0 for none.
    void Send(NetChannelType channel, int32_t pid, std::string frame, int32_t question);

private:
    struct Request {
        NetChannelType channel;
        int32_t pid;
        std::string frame;
        int32_t question;
        std::shared_ptr<NetInbox> inbox;
    };

    void PostWaiting();
    void Start(Request request);
    static void OnReply(const Request& request, const engine::Download& reply);

    std::shared_ptr<NetInbox> _inbox;
    const Questions& _questions;
    std::map<NetChannelType, std::string> _addresses;
    std::deque<Request> _waiting;
    std::vector<std::shared_ptr<engine::Download>> _running;
};
