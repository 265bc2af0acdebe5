#pragma once

#include "client/core/network/NetChannelType.h"
#include "engine/object/Component.h"

#include <functional>

// The questions behind what is shown of the servers' data; AskToShow (client/ui/waiting/Ask.h) puts them here. Of what
// one asker asks with the same request only the newest answer counts. Each can be asked once more: after silence, and
// when the shop closes, in which the player may have spent what a window below shows.
class ShownData {
public:
    // The number goes back to End. Nobody waits for what is asked again.
    using Send = std::function<void(int32_t number, bool isAgain)>;
    static void Ask(engine::Component& asker, NetChannelType channel, int32_t request, Send send);
    // There is an answer, or none will come. False: its asker has asked for something else since.
    static bool End(int32_t number);

    static void AskAgain();
    // Only what panels show.
    static void AskAgain(NetChannelType channel);
    // What is still to come is about something else than what the asker shows from now on.
    static void Forget(engine::Component& asker);
};
