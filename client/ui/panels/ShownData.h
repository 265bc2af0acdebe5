#pragma once

#include "client/core/network/Questions.h"
#include "engine/object/Component.h"
#include "protocol/codec/Octets.h"

#include <functional>

// The questions behind what is shown of the servers' data; AskToShow (client/ui/waiting/Ask.h) puts them here. Of
// those that one asker has about the same, only the newest counts. After silence all are asked anew as soon as the
// servers answer, without a word to the player. What is hidden meanwhile and has come before, or was refused, is asked
// for when it is shown.
// Others go on while the player looks, and the servers don't tell of everything: what a panel shows is asked for anew
// every ten seconds. Only what has changed is handed over then.
class ShownData {
public:
    using Seen = std::shared_ptr<Questions::Seen>;
    // The number goes back to End.
    using Send = std::function<void(int32_t number, bool isAnew, const Seen& seen)>;
    enum class Use {
        Needed, // without it a window has nothing to show
        Shown,
        Once // it tells where to begin, and is not asked for anew once it is there
    };
    // What was asked in the same words before still counts.
    struct What {
        NetChannelType channel;
        int32_t request;
        qvio::Octets words;
        bool operator==(const What&) const = default;
    };
    static void Ask(engine::Component& asker, What what, Send send, Use use);

    enum class Answer { Here, Refused, Silence };
    // Runs the step of whoever asked, unless he has asked for something else since, or will ask anew.
    static void End(int32_t number, Answer answer, const std::function<void()>& step);

    // Some things may have changed, or have never come.
    static void AskAnew();
    static void AskAnew(NetChannelType channel);
    static void AskMissing(engine::Component& asker);
    // Once a second.
    static void Follow();
    // The player does something in the lobby, whose answers can overtake each other: what is being looked up may be
    // from before.
    static void OnDeed();
    static void Forget(engine::Component& asker);

    // An answer is to come, now or once the servers answer again.
    static bool IsAsking(engine::Component& asker);
    // Something that it needs has never come, and won't.
    static bool IsRefused(engine::Component& asker);
};
