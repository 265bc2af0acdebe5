#include "client/core/network/Questions.h"

#include "engine/object/Component.h"
#include "engine/object/Step.h"
#include "protocol/messages/lobby/common.h"
#include "protocol/messages/ls/common.h"

#include <algorithm>

static constexpr double SecondsToAnswer = 30;
static constexpr int32_t AnyReply = 0;

int32_t Questions::Add(NetChannelType channel, int32_t request, int32_t reply, Answered answered)
{
    if (follower)
        answered = [answered = std::move(answered), ended = follower](const qvio::Body& answer) {
            answered(answer);
            ended(answer);
        };
    open.push_back({++last, channel, request, reply, std::move(answered)});
    owner.After(SecondsToAnswer, [this, id = last] { End(id, {}); });
    return last;
}

std::vector<int32_t> Questions::Follow(Answered ended, const std::function<void()>& send)
{
    std::swap(follower, ended);
    std::vector<int32_t> outer = std::exchange(followed, {});
    RunStep(send);
    follower = std::move(ended);
    return std::exchange(followed, std::move(outer));
}

void Questions::Forget(const std::vector<int32_t>& followed)
{
    std::erase_if(open, [&](const Question& each) { return std::ranges::count(followed, each.id) > 0; });
}

int32_t Questions::AddFollowed(NetChannelType channel, int32_t request)
{
    if (!follower) return 0;
    followed.push_back(Add(channel, request, AnyReply, [](const qvio::Body&) {}));
    return followed.back();
}

bool Questions::Question::IsAnsweredBy(int32_t pid, const qvio::Body& message, bool isSure) const
{
    const auto fits = [&](int32_t reqType, int32_t result) {
        return (isSure || reqType == request) && (reply == pid || result != 0);
    };
    if (const auto general = message.As<LobbyRequestRes>()) return fits(general->reqType, general->ret);
    if (const auto general = message.As<RequestRes>()) return fits(general->reqType, general->ret);
    return reply == pid;
}

void Questions::Take(NetChannelType channel, int32_t question, int32_t pid, const qvio::Body& message)
{
    const auto found = std::ranges::find_if(open, [&](const Question& each) {
        return each.channel == channel && (question == 0 || question == each.id) &&
               each.IsAnsweredBy(pid, message, question != 0);
    });
    if (found != open.end()) End(found->id, message);
}

void Questions::End(int32_t question, const qvio::Body& answer)
{
    const auto found = std::ranges::find(open, question, &Question::id);
    if (found == open.end()) return;
    const Answered answered = std::move(found->answered);
    open.erase(found);
    RunStep([&] { answered(answer); });
}

void Questions::EndAll(NetChannelType channel)
{
    std::vector<int32_t> ended;
    for (const Question& each : open)
        if (each.channel == channel) ended.push_back(each.id);
    for (const int32_t id : ended)
        End(id, {});
}
