/*
 * Keeps results and errors in two lists behind one lock, so that one thread can fill them while
 * another empties them.
 */
#include "client/core/network/NetInbox.h"

#include <utility>

void NetInbox::SyncResult(SocketState result)
{
    std::lock_guard guard(_lock);
    _results.push_back(std::move(result));
}

void NetInbox::SyncError(NetErrorResult error)
{
    std::lock_guard guard(_lock);
    _errors.push_back(std::move(error));
}

void NetInbox::Forget(NetChannelType channel)
{
    std::lock_guard guard(_lock);
    std::erase_if(_results, [channel](const SocketState& each) { return each._channel == channel; });
    std::erase_if(_errors, [channel](const NetErrorResult& each) { return each._channel == channel; });
}

std::vector<SocketState> NetInbox::TakeResults()
{
    std::lock_guard guard(_lock);
    // The list leaves in one swap, so the lock isn't held while the caller works through it.
    return std::exchange(_results, {});
}

std::vector<NetErrorResult> NetInbox::TakeErrors()
{
    std::lock_guard guard(_lock);
    return std::exchange(_errors, {});
}
