/*
 * Keeps the open questions in the order they were asked and calls back whoever asked. Add stores
 * one and starts its time limit; AnsweredBy finds the one a message fits; End, EndAll or the time
 * limit closes it.
 */
#include "client/core/network/Questions.h"

#include "engine/object/Component.h"
#include "engine/object/Step.h"
#include "protocol/messages/lobby/common.h"
#include "protocol/messages/ls/common.h"

#include <algorithm>
#include <utility>

static constexpr double SecondsToAnswer = 30;

int32_t Questions::Add(NetChannelType channel, int32_t request, int32_t reply, Answered answered)
{
    _open.push_back({++_last, channel, request, reply, std::move(answered)});
    // The timer isn't stopped by an answer: it later finds no question with this id, as ids count
    // up.
    _owner.After(SecondsToAnswer, [this, id = _last] { End(id, {}); });
    return _last;
}

bool Questions::Question::IsAnsweredBy(int32_t pid, const qvio::Body& message, bool isSure) const
{
    // A general result fits as the expected reply or as a refusal, so 0 alone doesn't settle a
    // question that expects another message. A known question needs no matching request type.
    const auto fits = [&](int32_t reqType, int32_t result) {
        return (isSure || reqType == request) && (reply == pid || result != 0);
    };
    if (const auto general = message.As<LobbyRequestRes>()) return fits(general->reqType, general->ret);
    if (const auto general = message.As<RequestRes>()) return fits(general->reqType, general->ret);
    return reply == pid;
}

int32_t Questions::AnsweredBy(NetChannelType channel, int32_t question, int32_t pid, const qvio::Body& message) const
{
    const auto found = std::ranges::find_if(_open, [&](const Question& each) {
        return each.channel == channel && (question == 0 || question == each.id) &&
               each.IsAnsweredBy(pid, message, question != 0);
    });
    return found == _open.end() ? 0 : found->id;
}

bool Questions::IsOpen(int32_t question) const
{
    return std::ranges::count(_open, question, &Question::id) > 0;
}

void Questions::End(int32_t question, const qvio::Body& answer)
{
    const auto found = std::ranges::find(_open, question, &Question::id);
    if (found == _open.end()) return;
    const Answered answered = std::move(found->answered);
    // Erased before the call, since the callback may ask again and change the list.
    _open.erase(found);
    RunStep([&] { answered(answer); });
}

void Questions::EndAll(NetChannelType channel)
{
    // Ids are collected first, because End erases from the list being walked.
    std::vector<int32_t> ended;
    for (const Question& each : _open)
        if (each.channel == channel) ended.push_back(each.id);
    for (const int32_t id : ended)
        End(id, {});
}

void Questions::Forget(NetChannelType channel)
{
    std::erase_if(_open, [channel](const Question& each) { return each.channel == channel; });
}
