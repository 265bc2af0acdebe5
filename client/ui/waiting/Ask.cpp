/*
 * Sends questions to the server and brings each answer back to its asker, if it is still there and
 * still wants it. Once sends and forgets; ToShow also remembers the question, so that AskAgain can
 * repeat it without a sign for the player. An answer passes through the refusal check, then
 * handOver, and only then the ways to fail.
 */
#include "client/ui/waiting/Ask.h"

#include "client/core/network/Refusal.h"
#include "client/ui/waiting/ErrCodeManager.h"
#include "client/ui/waiting/Waiting.h"

#include <algorithm>

namespace {

struct Shown {
    Question question;
    int32_t number = 0; // under which it was asked last
    bool isOpen = false;
};

std::vector<Shown>& AllShown()
{
    static auto& all = *new std::vector<Shown>;
    // Cleaned at each access, so questions of askers that are gone are never repeated.
    std::erase_if(all, [](const Shown& each) { return !each.question.asker; });
    return all;
}

// False: its asker has asked for something else since.
bool End(int32_t shown)
{
    // Each sending has a new number. If a question went out as 7 and again as 8, the answer to 7
    // finds nothing and is dropped.
    const auto found = std::ranges::find(AllShown(), shown, &Shown::number);
    if (found == AllShown().end()) return false;
    found->isOpen = false;
    return true;
}

// The server's reason when it refuses.
int32_t TellRefusal(const Question& question, const qvio::Body& answer, bool isSeen)
{
    const int32_t reason = RefusalIn(answer);
    if (ErrCodeManager::TellsOf(answer)) return reason;
    // 0 lets the refusal go on to handOver, as the asker reads it itself.
    if (question.readsRefusals) return 0;
    if (isSeen) ErrCodeManager::ShowServerError(reason);
    return reason;
}

// What is asked again the player isn't told of.
void Send(const Question& question, int32_t shown, bool isAgain)
{
    const bool isSeen = question.how == Asking::Seen && !isAgain;
    Waiting sign = isSeen ? Waiting::For(question.asker) : Waiting();
    question.send([question, shown, isAgain, isSeen, sign](const qvio::Body& answer) mutable {
        // Ends the waiting before anything is told or opened because of the answer.
        sign = {};
        // Only a first attempt reports silence, so a repeat that stays unanswered can't start
        // another round.
        const bool comesAgain = !answer && !isAgain && UIManager::Instance()->OnSilence(isSeen && question.asker);
        const int32_t refusal = answer ? TellRefusal(question, answer, isSeen) : 0;
        if (!question.asker || (shown != 0 && !End(shown))) return;
        // Silence counts as refusal 0 too, so handOver must cope with an empty answer and return
        // false if it can't use it.
        if (refusal == 0 && question.handOver(answer)) return;
        // The repeat will bring the answer or fail in its turn.
        if (shown != 0 && comesAgain) return;
        if (question.failed) return question.failed(refusal);
        if (const auto panel = question.asker.As<SkeinPanel>(); panel && shown != 0) panel->GoWithout();
    });
}

void Send(Shown& shown, bool isAgain)
{
    static int32_t last = 0;
    // Starts at 1, because 0 marks a question from Once.
    shown.number = ++last;
    shown.isOpen = true;
    Send(shown.question, shown.number, isAgain);
}

}

void Question::Once() const
{
    Send(*this, 0, false);
}

void Question::ToShow() const
{
    // The same request by the same asker replaces the earlier one, whose answer then no longer
    // counts.
    std::erase_if(AllShown(), [this](const Shown& each) {
        return each.question.asker == asker && each.question.request == request;
    });
    Send(AllShown().emplace_back(Shown{*this}), false);
}

void AskAgain(std::optional<NetChannelType> channel)
{
    for (Shown& each : AllShown())
        if (!each.isOpen && (!channel || (each.question.channel == *channel && each.question.asker.As<SkeinPanel>())))
            Send(each, true);
}
