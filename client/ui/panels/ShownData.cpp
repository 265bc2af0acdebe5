/*
 * Keeps each question together with the function that sends it. Ask replaces the asker's older
 * question of the same request, End marks one as answered by its number, and AskAgain sends those
 * that aren't open once more.
 */
#include "client/ui/panels/ShownData.h"

#include "client/ui/panels/SkeinPanel.h"

#include <algorithm>
#include <vector>

namespace {

struct Question {
    Ref<Component> asker;
    NetChannelType channel;
    int32_t request;
    ShownData::Send send;
    int32_t number; // under which it was asked last
    bool isOpen;
};

std::vector<Question>& All()
{
    static auto& all = *new std::vector<Question>;
    // Each access first drops the questions whose asker is gone, so nothing is sent for them.
    std::erase_if(all, [](const Question& each) { return !each.asker; });
    return all;
}

void Send(Question& question, bool isAgain)
{
    // One count for all questions: each sending has a number of its own, and an answer to an
    // earlier sending finds no question in End.
    static int32_t last = 0;
    question.number = ++last;
    question.isOpen = true;
    question.send(last, isAgain);
}

template <class Counts>
void SendAgain(Counts&& counts)
{
    // An open question is still waiting for its answer and isn't sent a second time.
    for (Question& each : All())
        if (!each.isOpen && counts(each)) Send(each, true);
}

}

void ShownData::Ask(Component& asker, NetChannelType channel, int32_t request, Send send)
{
    std::erase_if(All(), [&](const Question& each) { return each.asker.Get() == &asker && each.request == request; });
    ::Send(All().emplace_back(Question{&asker, channel, request, std::move(send)}), false);
}

bool ShownData::End(int32_t number)
{
    const auto found = std::ranges::find(All(), number, &Question::number);
    // The question was replaced, forgotten or sent again under another number, or its asker is
    // gone.
    if (found == All().end()) return false;
    found->isOpen = false;
    return true;
}

void ShownData::AskAgain()
{
    SendAgain([](const Question&) { return true; });
}

void ShownData::AskAgain(NetChannelType channel)
{
    SendAgain([channel](const Question& each) { return each.channel == channel && each.asker.As<SkeinPanel>(); });
}

void ShownData::Forget(Component& asker)
{
    std::erase_if(All(), [&](const Question& each) { return each.asker.Get() == &asker; });
}
