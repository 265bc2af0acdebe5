#pragma once

#include <string>
#include <vector>

// One store for which the client is built.
struct AppChannel {
    std::string storeChannel;
    std::string payChannel; // names, divided by '|'
    std::string bundleIdentifier;
    std::string suffix;
    std::string accountClassName;
    std::string accountType;
    std::string preHandlerClassName;
};

struct PayChannel {
    std::string payChannel;
    std::string vyqPayChannelId; // the pay server's name for it
    std::string className;
    std::string appId;
};

// The store for which this client is built, and how one pays there: the texts "channelConfig" and "paychannelConfig"
// that the client brings along.
class ChannelManager {
public:
    static const std::string& GetStoreChannel();
    // None when the store is unknown.
    static const AppChannel* GetAppChannel();
    static std::vector<const PayChannel*> GetPayChannels();
    // "unknown" when there is none. Without a name that of the store's first way to pay.
    static std::string GetPayAppID(const std::string& payChannel = {});

    static bool GetIsGoogle() { return GetStoreChannel() == "googleplay"; }
    static bool GetIsXsolla() { return GetStoreChannel() == "googleplaywithxsolla"; }
    static bool GetIsHuaiwei() { return GetStoreChannel() == "huawei"; }
    static bool GetIsOppo() { return GetStoreChannel() == "oppo"; }
    static bool GetIsCorvane() { return GetStoreChannel() == "corvane"; }
    static bool GetIsLunsha() { return GetStoreChannel() == "lunsha"; }
    static bool GetIsQZ() { return GetStoreChannel() == "QZ"; }
    static bool GetIsM44() { return GetStoreChannel() == "M44"; }
    static bool GetIsGash() { return GetStoreChannel() == "Gash"; }
    static bool GetIsOfficialPay() { return GetIsCorvane(); }
    // Its accounts log in by themselves at the start.
    static bool GetIsSelfLoginChannel() { return GetIsHuaiwei() || GetIsOppo() || GetIsLunsha(); }
};
