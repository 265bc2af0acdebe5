/*
 * Queues framed requests and posts them over HTTP, at most four at once, each to the address
 * registered for its channel. Send puts a request into the queue and PostWaiting moves it on to
 * the running downloads. When one ends, its callback passes the reply to OnReply and calls
 * PostWaiting again, so the queue drains without another Send. A reply or a failure lands in the
 * inbox that was set when the request was queued.
 */
#include "client/core/network/HttpChannels.h"

#include "engine/assets/Download.h"
#include "protocol/codec/Frame.h"

#include <fmt/format.h>

using engine::Download;

static constexpr size_t MAX_HTTP_CONNECT = 4;
static constexpr double Timeout = 10;

HttpChannels::~HttpChannels()
{
    // The callbacks of these downloads hold a bare pointer to this object, which is about to go.
    for (const auto& request : _running)
        request->Cancel();
}

std::string HttpChannels::Address(const std::string& host, int32_t port, const std::string& roleId)
{
    return roleId.empty() ? fmt::format("http://{0}:{1}", host, port)
                          : fmt::format("http://{0}:{1}?roleid={2}", host, port, roleId);
}

std::shared_ptr<Download> HttpChannels::Post(const std::string& address, std::string frame,
                                             std::function<void(const Download&)> ended)
{
    return Download::Post(
        address, std::move(frame),
        {.timeout = Timeout, .limit = 32 << 20, .direct = true, .urgent = true, .headers = {{"Connection", "close"}}},
        std::move(ended));
}

void HttpChannels::Send(NetChannelType channel, int32_t pid, std::string frame, int32_t question)
{
    // The inbox travels with the request, so a later SetInbox doesn't redirect the replies to what
    // was asked before.
    _waiting.push_back({channel, pid, std::move(frame), question, _inbox});
    PostWaiting();
}

void HttpChannels::PostWaiting()
{
    // Finished downloads leave the list here, and the rest count against the limit: with three
    // still running and five requests waiting, one more starts.
    std::erase_if(_running, [](const auto& request) { return request->IsDone(); });
    while (_running.size() < MAX_HTTP_CONNECT && !_waiting.empty()) {
        Request next = std::move(_waiting.front());
        _waiting.pop_front();
        // Whoever asked has been told that it failed, and may have asked again.
        if (next.question != 0 && !_questions.IsOpen(next.question)) continue;
        Start(std::move(next));
    }
}

void HttpChannels::Start(Request request)
{
    const auto address = _addresses.find(request.channel);
    if (address == _addresses.end())
        return request.inbox->SyncError(
            {"Http error sending: the channel has no address", request.channel, -1, request.pid, request.question});
    // The callback copies the request but needs no frame any more, so the frame is moved out
    // before the capture.
    std::string frame = std::exchange(request.frame, {});
    _running.push_back(Post(address->second, std::move(frame), [this, request](const Download& reply) {
        OnReply(request, reply);
        PostWaiting();
    }));
}

void HttpChannels::OnReply(const Request& request, const Download& reply)
{
    const auto fail = [&](const std::string& why) {
        request.inbox->SyncError({"Http error response: " + why, request.channel, -1, request.pid, request.question});
    };
    const std::string& body = reply.Body();
    // ReadFrame fills in the reply's own id, which goes into the result; a failure carries the id
    // of the request.
    int32_t replied = 0;
    qvio::ByteView payload;
    if (!reply.Error().empty())
        fail(reply.Error());
    else if (!qvio::ReadFrame({reinterpret_cast<const uint8_t*>(body.data()), body.size()}, replied, payload))
        fail("Bad size");
    else
        request.inbox->SyncResult({SocketStateType::Recive,
                                   request.channel,
                                   {},
                                   replied,
                                   {payload.begin(), payload.end()},
                                   request.question});
}
