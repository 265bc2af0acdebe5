/*
 * Keeps the list of everything that is waited for and signals when it changes. A Waiting owns its
 * Hold, and the list only points to it, so a wait ends either when its owner lets go or when End
 * takes it off the list early.
 */
#include "client/ui/waiting/Waiting.h"

#include "engine/Clock.h"
#include "engine/object/Component.h"

#include <algorithm>
#include <optional>

using engine::Clock;
using engine::Component;
using engine::Ref;

static constexpr double MostSeconds = 30;

struct Waiting::Hold {
    TooLong end;
    double since = Clock::Now();
    std::optional<Ref<const Component>> asker{}; // it ends with him

    bool IsForEntry() const { return end.type == UIWaitingEndType::Login || end.type == UIWaitingEndType::EnterBattle; }
};

std::vector<Waiting::Hold*>& Waiting::Holds()
{
    // Never freed, so a Waiting destroyed at program exit still finds the list.
    static auto& holds = *new std::vector<Hold*>;
    return holds;
}

engine::Signal<>& Waiting::Changed()
{
    static auto& changed = *new engine::Signal<>;
    return changed;
}

Waiting Waiting::For(Ref<const Component> asker)
{
    Waiting waiting(UIWaitingEndType::Never);
    waiting._hold->asker = asker;
    return waiting;
}

Waiting::Waiting(UIWaitingEndType tooLong, std::string key)
    : _hold(new Hold{{tooLong, std::move(key)}}, [](Hold* ended) {
          // End may have taken the hold off already. Then nothing changes, and no second signal is
          // raised.
          if (std::erase(Holds(), ended) > 0) Changed().Raise();
          delete ended;
      })
{
    Holds().push_back(_hold.get());
    Changed().Raise();
}

bool Waiting::IsAny()
{
    return !Holds().empty();
}

bool Waiting::IsForEntry()
{
    return std::ranges::any_of(Holds(), &Hold::IsForEntry);
}

template <class Ends>
std::vector<Waiting::TooLong> Waiting::End(Ends&& ends)
{
    std::vector<TooLong> ended;
    // Only taken off the list, not deleted: the owner still holds it. The caller gets copies.
    std::erase_if(Holds(), [&](Hold* each) {
        if (!ends(*each)) return false;
        ended.push_back(each->end);
        return true;
    });
    if (!ended.empty()) Changed().Raise();
    return ended;
}

std::vector<Waiting::TooLong> Waiting::EndOverdue(bool isBehindScreen)
{
    return End([&](Hold& each) {
        // The optional tells whether there is an asker at all, the Ref inside whether he still
        // exists.
        if (each.asker && !*each.asker) return true;
        // Starts the 30 seconds anew, so they count from when the screen goes. A wait for entry
        // that began at 10 s ends at 40 s regardless.
        if (isBehindScreen && !each.IsForEntry()) each.since = Clock::Now();
        return Clock::Now() - each.since >= MostSeconds;
    });
}

void Waiting::EndAll()
{
    // Waits made by For are of type Never and stay. Their asker's end or EndOverdue ends them.
    End([](const Hold& each) { return each.end.type != UIWaitingEndType::Never; });
}
