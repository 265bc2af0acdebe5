/*
 * Keeps each channel's messages in a vector sorted by createTime and tells callers which of the
 * arriving ones are new. Echo stores an own message at once; when Add later meets the same message
 * from the service, IsKnown updates the stored object instead of adding a second. Add and Echo
 * both end in Trim, which restores the order and the size.
 */
#include "client/chat/ChatStore.h"

#include <algorithm>

static bool IsEarlier(const Shared<RecvMessageBean>& a, const Shared<RecvMessageBean>& b)
{
    return a->createTime < b->createTime;
}

const ChatStore::Messages& ChatStore::Get(int64_t channelId) const
{
    static const Messages none;
    const auto found = _channels.find(channelId);
    return found == _channels.end() ? none : found->second;
}

bool ChatStore::IsKnown(const Messages& stored, const RecvMessageBean& message)
{
    for (const auto& each : stored) {
        if (each->fromRoleId != message.fromRoleId || each->_message != message._message) continue;
        if (each->createTime == message.createTime) return true;
        // Only a pending echo may differ in time. It takes the time and camp of the arriving
        // message, so it no longer counts as pending and can't absorb a second one with the same
        // words.
        if (each->fromCampId != Pending || message.fromRoleId == 0) continue;
        each->createTime = message.createTime;
        each->fromCampId = message.fromCampId;
        return true;
    }
    return false;
}

void ChatStore::Trim(Messages& stored)
{
    std::ranges::stable_sort(stored, IsEarlier);
    // At 301 messages the oldest 251 go and 50 stay, so the next cut is far off.
    if (stored.size() > Most) stored.erase(stored.begin(), stored.end() - Kept);
}

ChatStore::Messages ChatStore::Add(int64_t channelId, Messages messages)
{
    Messages added;
    Messages& stored = _channels[channelId];
    for (auto& message : messages) {
        if (message->createTime > LatestTime || IsKnown(stored, *message)) continue;
        stored.push_back(message);
        added.push_back(std::move(message));
    }
    Trim(stored);
    // What Trim has just dropped is not reported as new.
    std::erase_if(added, [&](const auto& each) { return std::ranges::find(stored, each) == stored.end(); });
    std::ranges::stable_sort(added, IsEarlier);
    return added;
}

void ChatStore::Echo(int64_t channelId, const Shared<RecvMessageBean>& message)
{
    Messages& stored = _channels[channelId];
    stored.push_back(message);
    Trim(stored);
}

int64_t ChatStore::Remove(const Shared<RecvMessageBean>& message)
{
    for (auto& [channelId, stored] : _channels)
        if (std::erase(stored, message) > 0) return channelId;
    return 0;
}
