#pragma once

#include "protocol/codec/Registry.h"

#include <functional>
#include <unordered_map>

namespace standin {

// The client at the other end.
class Peer {
public:
    virtual ~Peer() = default;

    template <class Message>
    void Send(const typename Message::Data& body)
    {
        Send(Message::PROTOCOL_TYPE, qvio::ToBytes(body).View());
    }
    virtual void Send(int32_t pid, qvio::ByteView body) = 0;
    // As when the server is slow.
    virtual void SendAfter(double seconds, int32_t pid, qvio::Octets body) = 0;
    virtual void Close() = 0;
};

// What a server does with each kind of message. Over HTTP all that it sends meanwhile is the reply.
//
//     answers.On<LobbySynPoolReq>([](auto& poll, Peer& client) { client.Send<LobbySynPoolRep>({.payItemId = -1}); });
class Answers {
public:
    template <class Request>
    void On(std::function<void(const typename Request::Data&, Peer&)> answer)
    {
        answers[Request::PROTOCOL_TYPE] = [answer = std::move(answer)](const qvio::Body& body, Peer& client) {
            answer(*static_cast<const typename Request::Data*>(body.Get()), client);
        };
    }

    // For each message that has no answer of its own.
    void OnOthers(std::function<void(const qvio::ProtocolItem&, const qvio::Body&, Peer&)> answer)
    {
        others = std::move(answer);
    }

    // Messages that nobody knows, and broken ones, are passed over.
    void Give(int32_t pid, qvio::ByteView body, Peer& client) const;

private:
    std::unordered_map<int32_t, std::function<void(const qvio::Body&, Peer&)>> answers;
    std::function<void(const qvio::ProtocolItem&, const qvio::Body&, Peer&)> others;
};

}
