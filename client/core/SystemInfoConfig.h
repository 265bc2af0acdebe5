#pragma once

#include "engine/maths/Vector.h"

#include <cstdint>
#include <string>

// What the client tells the lobby about its device, and what it keeps about its screen.
class SystemInfoConfig {
public:
    // Whether the screen may go dark by itself. Kept on the device, as is the next one.
    static bool AutoLock();
    static void SetAutoLock(bool on);
    static bool AutoTranslation();
    static void SetAutoTranslation(bool on);

    static std::string GetPlatform();
    static std::string GetOperatingSystem();
    static std::string GetDeviceName();
    static std::string GetDeviceType() { return GetDeviceName(); }
    static std::string GetDeviceIp() { return {}; }
    static std::string UserLocale(); // en_DE
    // The way in which an account logs in, as LobbyLoginReq names it.
    static int32_t GetLoginType(const std::string& account);

    // A part of the screen is missing.
    static bool IsiPhoneX();
    static engine::Vector2 GetiPhoneXBangsSize() { return IsiPhoneX() ? engine::Vector2(60, 430) : engine::Vector2(0); }
    static engine::Vector2 GetiPhoneXHomeSize() { return IsiPhoneX() ? engine::Vector2(430, 30) : engine::Vector2(0); }
    // Width of the part that is missing, as the device last reported it.
    static float GetBangSize() { return static_cast<float>(bandgWidthSize); }
    static int32_t bandgWidthSize;
};
