#include "client/ui/panels/ShownData.h"

#include "client/core/network/SocketWorker.h"
#include "client/ui/panels/SkeinPanel.h"
#include "client/ui/panels/Waiting.h"
#include "engine/Clock.h"
#include "engine/object/Step.h"

#include <algorithm>
#include <memory>
#include <utility>
#include <vector>

namespace {

constexpr int32_t MostSilences = 2;
constexpr double LooksAgain = 9; // seconds, and up to one more until Follow comes

// While an answer is used that was asked for anew: what a window then asks for its pages it asks anew, too.
bool isUsedAnew = false;

struct Question {
    int32_t number;
    bool isAnew;
};

struct Wish {
    Ref<Component> asker;
    ShownData::What what;
    ShownData::Send send;
    ShownData::Use use;
    std::vector<Question> questions; // under which it was asked, the newest last
    bool isOpen = false, isMissing = false, isGivenUp = false, hasCome = false;
    int32_t silences = 0;
    ShownData::Seen seen = std::make_shared<Questions::Seen>();
    double cameAt = 0;

    void Ask(bool anew)
    {
        seen = std::make_shared<Questions::Seen>();
        Send(anew);
    }
    void Send(bool anew)
    {
        static int32_t last = 0;
        questions.push_back({++last, anew});
        isOpen = true;
        seen->isPast = false;
        const auto keep = send; // the answer may be there within the call, and bring another wish
        keep(last, anew, seen);
    }
    // Nobody sees what is hidden: it is asked for when it is shown. Some hide until they know what to show.
    void AskAnew()
    {
        if (asker->IsActive() || (silences > 0 && !hasCome))
            Ask(true);
        else
            isMissing = true;
    }
    bool IsToFollow() const
    {
        const bool isLost = what.channel == NetChannelType::Battle && SocketWorker::Instance()->IsBattleLost();
        const bool isDue = seen->isPast || Clock::Now() >= cameAt + LooksAgain;
        return hasCome && !isOpen && !isMissing && !isLost && isDue && asker.As<SkeinPanel>() && asker->IsActive();
    }
};

// Shared with whoever goes through them: each answer can add some.
using Wishes = std::vector<std::shared_ptr<Wish>>;

Wishes& All()
{
    static auto& all = *new Wishes;
    std::erase_if(all, [](const auto& each) { return !each->asker; });
    return all;
}

Wishes Of(const Component& asker)
{
    Wishes found;
    std::ranges::copy_if(All(), std::back_inserter(found),
                         [&](const auto& each) { return each->asker.Get() == &asker; });
    return found;
}

}

void ShownData::Ask(Component& asker, What what, Send send, Use use)
{
    const auto wish = std::make_shared<Wish>(Wish{&asker, std::move(what), std::move(send), use});
    std::erase_if(All(), [&](const auto& each) {
        if (each->asker.Get() != &asker || each->what.request != wish->what.request) return false;
        if (each->use == Use::Needed) wish->use = Use::Needed;
        if (each->what == wish->what) wish->questions = each->questions;
        if (each->what == wish->what && isUsedAnew) wish->silences = each->silences;
        wish->hasCome = each->hasCome;
        return true;
    });
    All().push_back(wish);
    if (wish->silences <= MostSilences) return wish->Ask(isUsedAnew);
    wish->isMissing = wish->isGivenUp = true;
    if (const auto panel = wish->asker.As<SkeinPanel>()) panel->OnAnswered();
}

void ShownData::End(int32_t number, Answer answer, const std::function<void()>& step)
{
    const auto isThis = [number](const Question& each) { return each.number == number; };
    const auto found =
        std::ranges::find_if(All(), [&](const auto& each) { return std::ranges::any_of(each->questions, isThis); });
    if (found == All().end()) return;
    const auto wish = *found;
    const bool isNewest = wish->questions.back().number == number;
    if (!isNewest && answer != Answer::Here) return;
    const auto use = [&step, isAnew = std::ranges::find_if(wish->questions, isThis)->isAnew] {
        const bool before = std::exchange(isUsedAnew, isAnew);
        RunStep(step);
        isUsedAnew = before;
    };
    std::erase_if(wish->questions, [number](const Question& each) { return each.number < number; });
    if (!isNewest) return use();
    wish->isOpen = false;
    wish->cameAt = Clock::Now();
    wish->isMissing = answer != Answer::Here;
    wish->hasCome |= answer == Answer::Here;
    wish->silences = answer == Answer::Silence ? wish->silences + 1 : 0;
    wish->isGivenUp = answer == Answer::Refused || wish->silences >= MostSilences;
    if (wish->hasCome && wish->use == Use::Once) std::erase(All(), wish);
    if (wish->isMissing ? wish->isGivenUp : !wish->seen->isSame) use();
    if (const auto panel = wish->asker.As<SkeinPanel>()) panel->OnAnswered();
}

// Each silence leads here: what alone is never answered would have all others asked for without end.
void ShownData::AskAnew()
{
    for (const auto& each : Wishes(All())) {
        // What is on its way is handed over also when it is the same: the window may show more than this answer.
        if (each->isOpen) each->seen->place = -1;
        if (each->asker && !each->isOpen && each->silences <= MostSilences) each->AskAnew();
    }
}

// The lobby tells managers what is new, and answers a few questions at a time: the player would wait behind theirs.
void ShownData::AskAnew(NetChannelType channel)
{
    const bool isLobby = channel == NetChannelType::Lobby;
    for (const auto& each : Wishes(All()))
        if (each->asker && !each->isOpen && each->what.channel == channel && (!isLobby || each->asker.As<SkeinPanel>()))
            each->AskAnew();
}

void ShownData::AskMissing(Component& asker)
{
    for (const auto& each : Of(asker))
        if (each->isMissing && !each->isOpen) each->Ask(false);
}

// Not while a deed of the player is under way: it may change what he sees. Nor on the way back into a battle, whose
// server answers nobody who isn't in it yet.
void ShownData::Follow()
{
    if (Waiting::IsForDeed() || Waiting::IsForEntry()) return;
    for (const auto& each : Wishes(All()))
        if (each->asker && each->IsToFollow()) each->Send(true);
}

void ShownData::OnDeed()
{
    for (const auto& each : All())
        if (each->isOpen && each->seen->reply != 0 && each->what.channel != NetChannelType::Battle)
            each->seen->isPast = true;
}

void ShownData::Forget(Component& asker)
{
    std::erase_if(All(), [&](const auto& each) { return each->asker.Get() == &asker; });
}

bool ShownData::IsAsking(Component& asker)
{
    return std::ranges::any_of(Of(asker),
                               [](const auto& each) { return each->isOpen || (each->isMissing && !each->isGivenUp); });
}

bool ShownData::IsRefused(Component& asker)
{
    return std::ranges::any_of(
        Of(asker), [](const auto& each) { return each->use == Use::Needed && each->isGivenUp && !each->hasCome; });
}
