#pragma once

#include <cstdint>
#include <string>

// Messages that reach the player while the client is closed are a service of the platform. This plain form has none; a
// build that has one derives from it.
class NotifySystem {
public:
    virtual ~NotifySystem() = default;
    static NotifySystem& Instance();
    // None takes it away again.
    static void Set(NotifySystem* service);

    // The device's address for such messages; empty when there is none.
    virtual std::string DeviceToken() const { return {}; }
    // Tells the lobby. After each login, and when the service gives another address.
    void RefreshDeviceToken() const;
    // The kind of service, as the lobby counts them: it goes by the store.
    static int32_t MobileSystem();
};
