#pragma once

#include "client/ui/waiting/UIWaitingEndType.h"
#include "engine/object/Signal.h"

#include <memory>
#include <string>
#include <vector>

namespace engine {
class Component;
}

// The player waits for as long as one of these lives: the screen is covered. After half a minute he is told as the type
// says, and may go on. Whoever waits holds it; what asks a server does it with Ask, whose wait ends with the answer.
//
//     Waiting step{UIWaitingEndType::Login};
//     step = {};
class Waiting {
public:
    Waiting() = default; // for nothing
    explicit Waiting(UIWaitingEndType tooLong, std::string key = "ConnectError_WaitingTimeOut");
    explicit operator bool() const { return bool(_hold); }
    // For an answer: ends also with whoever asks.
    static Waiting For(engine::Ref<const engine::Component> asker);

    static bool IsAny();
    // For a step that the loading screen may stand behind: login, or the way into a battle.
    static bool IsForEntry();
    // Somebody waits, or has stopped.
    static engine::Signal<>& Changed();

    struct TooLong {
        UIWaitingEndType type;
        std::string key;
    };
    // Ends those that have lasted half a minute, or all that somebody is to be told about. Behind the loading screen
    // only what it waits for itself has an end. Comes once a frame.
    static std::vector<TooLong> EndOverdue(bool isBehindScreen);
    static void EndAll();

private:
    struct Hold;
    static std::vector<Hold*>& Holds();
    template <class Ends>
    static std::vector<TooLong> End(Ends&& ends);
    std::shared_ptr<Hold> _hold;
};
