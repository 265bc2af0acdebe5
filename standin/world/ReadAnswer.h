#pragma once

#include "standin/world/World.h"

namespace standin {

// Hears an answer in a client's place.
template <class Reply>
struct ReplyReader : Peer {
    typename Reply::Data reply;

    void Send(int32_t pid, qvio::ByteView body) override
    {
        qvio::OctetsStream reading(body);
        if (pid == Reply::PROTOCOL_TYPE) reply.Unmarshal(reading);
    }
    void SendAfter(double, int32_t pid, qvio::Octets body) override { Send(pid, body.View()); }
    void Close() override {}
};

// What a file answers, for code that adds what only it knows: a ranking of others is text, the player's own row is not.
template <class Reply, class Request>
typename Reply::Data ReadAnswer(World& world, Role& role, const typename Request::Data& request)
{
    ReplyReader<Reply> reader;
    const qvio::ProtocolItem& type = *qvio::ProtocolConfig::Find(Request::PROTOCOL_TYPE);
    world.AnswerByFile(type, type.Unmarshal(qvio::ToBytes(request).View()), &role, reader);
    return std::move(reader.reply);
}

// What that role is told, by code or by a file.
template <class Reply, class Request>
typename Reply::Data HearAnswer(World& world, Role& role, const typename Request::Data& request)
{
    ReplyReader<Reply> reader;
    const qvio::ProtocolItem& type = *qvio::ProtocolConfig::Find(Request::PROTOCOL_TYPE);
    world.Answer(type, type.Unmarshal(qvio::ToBytes(request).View()), &role, reader);
    return std::move(reader.reply);
}

}
