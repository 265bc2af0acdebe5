#pragma once

#include "client/core/network/NetChannelType.h"
#include "client/names.h"
#include "engine/object/Component.h"
#include "protocol/codec/Type.h"

#include <functional>
#include <vector>

// The requests whose answers somebody waits for. Each answer comes once: the reply, the server's refusal as a general
// result, or none when the request was lost or nothing came for half a minute.
class Questions {
public:
    using Answered = std::function<void(const qvio::Body& answer)>;

    // Time passes for it as for its owner.
    explicit Questions(Component& owner) : _owner(owner) {}

    // Gives the number under which the request goes out.
    int32_t Add(NetChannelType channel, int32_t request, int32_t reply, Answered answered);

    // The question that a message answers, or 0. Where the channel doesn't tell which one this is (0), the one that was
    // asked first comes first.
    int32_t AnsweredBy(NetChannelType channel, int32_t question, int32_t pid, const qvio::Body& message) const;
    // Somebody still waits for its answer.
    bool IsOpen(int32_t question) const;
    void End(int32_t question, const qvio::Body& answer);
    void EndAll(NetChannelType channel);
    // Nobody waits any more, and nobody is told.
    void Forget(NetChannelType channel);

private:
    struct Question {
        int32_t id;
        NetChannelType channel;
        int32_t request, reply;
        Answered answered;

        bool IsAnsweredBy(int32_t pid, const qvio::Body& message, bool isSure) const;
    };

    Component& _owner;
    std::vector<Question> _open;
    int32_t _last = 0;
};
