/*
 * Answers questions about the device and keeps two of the player's choices in its preferences.
 * Platform and system names are fixed when compiling, while model and country are asked of the
 * device. Whether the screen has a notch follows from the model list or from the reported width.
 */
#include "client/core/SystemInfoConfig.h"

#include "client/core/GameSwitches.h"
#include "engine/device/Device.h"
#include "engine/device/Preferences.h"

#include <algorithm>
#include <sstream>

using engine::Device;
using engine::Preferences;

int32_t SystemInfoConfig::bandgWidthSize;

// The kept values are those of earlier versions of the client.
static constexpr int64_t NeverDark = -1;
static constexpr int64_t AsTheSystemSays = -2;

static constexpr const char* ModelsWithNotch =
    "iPhone10,3;iPhone10,6;iPhone11,2;iPhone11,4;iPhone11,6;iPhone11,8;iPhone12,1;iPhone12,3;iPhone12,5;iPhone13,1;"
    "iPhone13,2;iPhone13,3;iPhone13,4";

bool SystemInfoConfig::AutoLock()
{
    // Off when nothing was kept, since NeverDark is also the default; any other number counts as
    // on.
    return Preferences::GetInt("AutoLock", NeverDark) != NeverDark;
}

void SystemInfoConfig::SetAutoLock(bool on)
{
    Device::StayAwake(!on);
    Preferences::SetInt("AutoLock", on ? AsTheSystemSays : NeverDark);
}

bool SystemInfoConfig::AutoTranslation()
{
    return Preferences::GetInt("AutoTranslation") == 1;
}

void SystemInfoConfig::SetAutoTranslation(bool on)
{
    Preferences::SetInt("AutoTranslation", on);
}

std::string SystemInfoConfig::GetPlatform()
{
#ifdef __ANDROID__
    return "ANDROID_MOBILE";
#else
    return "PC_CLIENT";
#endif
}

std::string SystemInfoConfig::GetOperatingSystem()
{
#ifdef __ANDROID__
    return "ANDROID";
#else
    return "UNKNOWN";
#endif
}

std::string SystemInfoConfig::GetDeviceName()
{
    return Device::Model();
}

std::string SystemInfoConfig::UserLocale()
{
    std::string country = Device::Country();
    // Taken as unsigned char, because toupper is undefined for negative values.
    std::ranges::transform(country, country.begin(), [](unsigned char c) { return std::toupper(c); });
    // "de" gives en_DE, "cn" gives zh_CN.
    return country.find("CN") == std::string::npos ? "en_" + country : "zh_CN";
}

int32_t SystemInfoConfig::GetLoginType(const std::string& account)
{
    static constexpr std::pair<const char*, int32_t> types[] = {
        {"GC@", 2}, {"FB@", 4}, {"GP@", 3}, {"AP@", 7}, {"D@", 1}};
    for (const auto& [beginning, type] : types)
        if (account.starts_with(beginning)) return type;
    return 5;
}

static bool IsModelWithNotch()
{
    // The switch replaces the built-in list as a whole and doesn't add to it.
    std::istringstream models(GameUtils::Switch<std::string>("iphoneXModel", ModelsWithNotch));
    const std::string device = Device::Model();
    for (std::string model; std::getline(models, model, ';');) {
        std::erase(model, ' ');
        // An empty entry must be skipped: every text starts with the empty one, so a doubled ';'
        // would match any device.
        if (!model.empty() && device.starts_with(model)) return true;
    }
    return false;
}

bool SystemInfoConfig::IsiPhoneX()
{
    // Worked out once, at the first call: a switch that comes later no longer counts, whereas the
    // width is read each time.
    static const bool model = IsModelWithNotch();
    return model || bandgWidthSize > 0;
}
