/*
 * Tells for which store the client is built and which ways to pay that store has. Two built-in
 * texts are parsed into rows at their first use and kept until the process ends, so pointers to
 * rows may be held. The store's name comes from CommonConfig and selects an AppChannel; the names
 * in its payChannel then select the PayChannel rows.
 */
#include "client/core/ChannelManager.h"

#include "client/core/CommonConfig.h"
#include "config/tables/Lists.h"
#include "engine/Log.h"
#include "engine/assets/Bundle.h"
#include "engine/text/Trim.h"

#include <algorithm>
#include <array>

using namespace engine;

namespace {

// Lines of names divided by ',', without comments. A line that lacks some is left out; the last ones may be missing.
template <class Row, size_t Count>
std::vector<Row> Read(const char* file, const std::array<std::string Row::*, Count>& fields, size_t fewest = Count)
{
    std::vector<Row> rows;
    const auto text = BuiltIn::Get<TextAsset>(file);
    // A missing text is read like an empty one: there are no rows, and nothing is logged here.
    for (const std::string& each : config::Split(text ? text->bytes : "", '\n')) {
        const std::string line = Trim(each);
        if (line.empty() || line.starts_with('#')) continue;
        const std::vector<std::string> values = config::Split(line, ',');
        // Stores have seven fields and need six, so a line of six values leaves
        // preHandlerClassName empty, while five or eight values are logged and dropped.
        if (values.size() < fewest || values.size() > Count) {
            Log::Error("{}: {} values in \"{}\"", file, values.size(), line);
            continue;
        }
        Row& row = rows.emplace_back();
        // Values are matched by position alone, so the order of the members in the caller's array
        // must be that of the columns.
        for (size_t i = 0; i < values.size(); i++)
            row.*fields[i] = Trim(values[i]);
    }
    return rows;
}

const std::vector<AppChannel>& Stores()
{
    static const auto stores =
        Read<AppChannel>("channelConfig",
                         std::array{&AppChannel::storeChannel, &AppChannel::payChannel, &AppChannel::bundleIdentifier,
                                    &AppChannel::suffix, &AppChannel::accountClassName, &AppChannel::accountType,
                                    &AppChannel::preHandlerClassName},
                         6);
    return stores;
}

const PayChannel* FindPayChannel(const std::string& name)
{
    static const auto channels =
        Read<PayChannel>("paychannelConfig", std::array{&PayChannel::payChannel, &PayChannel::vyqPayChannelId,
                                                        &PayChannel::className, &PayChannel::appId});
    // Where a name occurs twice, the first row counts.
    const auto found = std::ranges::find(channels, name, &PayChannel::payChannel);
    return found == channels.end() ? nullptr : &*found;
}

}

const std::string& ChannelManager::GetStoreChannel()
{
    return CommonConfig::Instance().StoreChannel();
}

const AppChannel* ChannelManager::GetAppChannel()
{
    const auto found = std::ranges::find(Stores(), GetStoreChannel(), &AppChannel::storeChannel);
    if (found != Stores().end()) return &*found;
    Log::Once(LogLevel::Warning, "Unkown channel store: " + GetStoreChannel());
    return nullptr;
}

std::vector<const PayChannel*> ChannelManager::GetPayChannels()
{
    std::vector<const PayChannel*> channels;
    const AppChannel* store = GetAppChannel();
    // The order of the store's list is kept. A name without a row in "paychannelConfig" is dropped
    // silently, so the result may be shorter than the list.
    for (const std::string& name : config::Split(store ? store->payChannel : "", '|'))
        if (const PayChannel* channel = FindPayChannel(name)) channels.push_back(channel);
    return channels;
}

std::string ChannelManager::GetPayAppID(const std::string& payChannel)
{
    const AppChannel* store = payChannel.empty() ? GetAppChannel() : nullptr;
    // For a store with "a|b" and no name given, "a" is looked up. Taking [0] relies on Split
    // giving at least one piece. A name that the caller gives is looked up even if this store
    // doesn't list it.
    const PayChannel* channel = FindPayChannel(store ? config::Split(store->payChannel, '|')[0] : payChannel);
    return channel ? channel->appId : "unknown";
}
