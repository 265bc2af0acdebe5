#pragma once

#include "client/names.h"
#include "protocol/messages/common/chat.h"

#include <map>
#include <vector>

// The messages of all channels, the oldest first. Of a channel that is full only the newest stay.
class ChatStore {
public:
    using Messages = std::vector<Shared<RecvMessageBean>>;
    static constexpr size_t Most = 300;
    static constexpr size_t Kept = 50;
    // A thousand years: what claims to be later is no message.
    static constexpr int64_t LatestTime = int64_t{1000} * 365 * 24 * 3600 * 1000;

    // fromCampId of an own message that is on its way.
    static constexpr int32_t Pending = 1;

    // Gives those that are new and still there, the oldest first.
    Messages Add(int64_t channelId, Messages messages);
    // An own message, before anybody else has it.
    void Echo(int64_t channelId, const Shared<RecvMessageBean>& message);
    // The channel that held it, or 0.
    int64_t Remove(const Shared<RecvMessageBean>& message);

    const Messages& Get(int64_t channelId) const;

private:
    // The own message that comes back from the service, or one that was read before.
    static bool IsKnown(const Messages& stored, const RecvMessageBean& message);
    static void Trim(Messages& stored);

    std::map<int64_t, Messages> _channels;
};
