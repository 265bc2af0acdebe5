/*
 * Keeps one list of holds, each standing for something that is being waited for, and raises a
 * signal when that list changes. Making a Waiting puts a hold in, and letting go of it takes the
 * hold out and deletes it. End can take holds out earlier; they then live on unlisted until their
 * handle goes. EndOverdue first drops holds whose asker has left, then ends and returns those that
 * have lasted 30 seconds.
 */
#include "client/ui/panels/Waiting.h"

#include "client/ui/panels/UIManager.h"
#include "engine/Clock.h"
#include "engine/object/Component.h"

#include <algorithm>
#include <optional>
#include <utility>

using engine::Clock;
using engine::Component;
using engine::Ref;

static constexpr double MostSeconds = 30;

struct Waiting::Hold {
    TooLong end{UIWaitingEndType::Never, {}};
    double since = Clock::Now();
    bool isForDeed = false;
    bool isForView = false;
    std::optional<Ref<const Component>> asker{};
    bool wasShown = false;

    // Some pages ask before they are shown.
    bool IsLeft()
    {
        // Without an asker there is nobody who could leave. With one, the hold is left when the
        // asker is gone, or was active at the last call and no longer is. Each call updates
        // wasShown, so an asker that was not yet active doesn't count as having left.
        if (!asker) return false;
        const bool isShown = *asker && (*asker)->IsActive();
        return !*asker || (std::exchange(wasShown, isShown) && !isShown);
    }
    bool Covers() const
    {
        return !isForView || !*asker || !UIManager::Instance()->IsBelowNews((*asker)->Owner());
    }
};

std::vector<Waiting::Hold*>& Waiting::Holds()
{
    static auto& holds = *new std::vector<Hold*>;
    return holds;
}

engine::Signal<>& Waiting::Changed()
{
    static auto& changed = *new engine::Signal<>;
    return changed;
}

static bool wasAny = false; // as it was told last

static void TellChange()
{
    wasAny = Waiting::IsAny();
    Waiting::Changed().Raise();
}

Waiting::Waiting(UIWaitingEndType tooLong, std::string key) : Waiting(new Hold{.end = {tooLong, std::move(key)}})
{
}

Waiting::Waiting(Hold* hold)
    : _hold(hold, [](Hold* ended) {
          // Finds nothing when End has already taken the hold out, so the change isn't told twice.
          if (std::erase(Holds(), ended) > 0) TellChange();
          delete ended;
      })
{
    Holds().push_back(_hold.get());
    TellChange();
}

Waiting Waiting::ForDeed()
{
    return Waiting(new Hold{.isForDeed = true});
}

Waiting Waiting::ForData(Ref<const Component> asker)
{
    return Waiting(new Hold{.asker = asker});
}

Waiting Waiting::ForView(Ref<const Component> asker)
{
    return Waiting(new Hold{.isForView = true, .asker = asker});
}

bool Waiting::IsForDeed()
{
    return std::ranges::any_of(Holds(), &Hold::isForDeed);
}

bool Waiting::IsAny()
{
    return std::ranges::any_of(Holds(), &Hold::Covers);
}

bool Waiting::IsForEntry(UIWaitingEndType type)
{
    return type == UIWaitingEndType::Login || type == UIWaitingEndType::EnterBattle;
}

bool Waiting::IsForEntry()
{
    return std::ranges::any_of(Holds(), [](const Hold* each) { return IsForEntry(each->end.type); });
}

template <class Ends>
std::vector<Waiting::TooLong> Waiting::End(Ends&& ends)
{
    std::vector<TooLong> ended;
    std::erase_if(Holds(), [&](Hold* each) {
        if (!ends(*each)) return false;
        ended.push_back(each->end);
        return true;
    });
    if (!ended.empty()) TellChange();
    return ended;
}

std::vector<Waiting::TooLong> Waiting::EndOverdue(bool isBehindScreen)
{
    // The result is dropped on purpose: an asker that has left is not reported as a timeout.
    End([](Hold& each) { return each.IsLeft(); });
    // Windows open and close above those who wait.
    if (wasAny != IsAny()) TellChange();
    return End([&](Hold& each) {
        // Behind the screen the count starts anew, except for entries: a hold made at second 100
        // and hidden until 120 is overdue at 150, not at 130.
        if (isBehindScreen && !IsForEntry(each.end.type)) each.since = Clock::Now();
        return Clock::Now() - each.since >= MostSeconds;
    });
}

std::vector<Waiting::TooLong> Waiting::EndAll()
{
    // Holds from ForDeed, ForData and ForView have the type Never and stay; EndOverdue can still
    // end them.
    return End([](const Hold& each) { return each.end.type != UIWaitingEndType::Never; });
}
