/*
 * Answers questions about the machine from SDL, system files and the environment, and hands the
 * window's events on as signals. Handle raises the signal that fits an event; going to the
 * background and quitting also save the preferences and the secrets. Quit takes effect once,
 * whether Handle or other code calls it. The identifier is read or made at its first use and then
 * stays the same while the client runs.
 */
#include "engine/device/Device.h"

#include "engine/device/Preferences.h"
#include "engine/draw/Window.h"
#include "engine/files/Files.h"

#include <SDL_cpuinfo.h>
#include <SDL_locale.h>
#include <SDL_misc.h>
#include <SDL_platform.h>
#include <SDL_stdinc.h>
#include <SDL_video.h>
#include <fmt/format.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <memory>
#include <random>
#include <sstream>
#include <string_view>
#include <utility>

namespace engine {

namespace {

// Set by Quit and not taken back.
bool quitting = false;

std::string MakeId()
{
    std::random_device random;
    // Four numbers of eight digits each, filled up with zeros, give the 32 characters that LoadId
    // checks for.
    return fmt::format("{:08x}{:08x}{:08x}{:08x}", random(), random(), random(), random());
}

std::string LoadId()
{
    const auto file = Files::DataFolder() / "device";
    const auto kept = Files::Read(file);
    // A file of any other length counts as absent and is replaced.
    if (kept && kept->size() == 32) return *kept;
    const std::string id = MakeId();
    Files::Write(file, id);
    return id;
}

void SaveAll()
{
    Preferences::Save();
    Secrets::Save();
}

// What the system tells of its processor.
std::string ReadProcessor(std::string_view label)
{
    std::ifstream lines("/proc/cpuinfo");
    // The first line with the label wins, so with several cores it is the first one's. From "cpu
    // MHz : 2400.5" comes "2400.5".
    for (std::string line; std::getline(lines, line);)
        if (const size_t value = line.find(": "); line.starts_with(label) && value != line.npos)
            return line.substr(value + 2);
    return {};
}

// The first locale that the system prefers.
std::pair<std::string, std::string> GetLocale()
{
    // SDL leaves the list to the caller to free. The results are copied into strings before that
    // happens.
    const std::unique_ptr<SDL_Locale, void (*)(void*)> locales(SDL_GetPreferredLocales(), SDL_free);
    if (!locales || !locales->language) return {"en", ""};
    return {locales->language, locales->country ? locales->country : ""};
}

}

int Device::CutOut = 0;

const std::string& Device::Id()
{
    static const std::string id = LoadId();
    return id;
}

std::string Device::Model()
{
    std::string model = Files::Read("/sys/devices/virtual/dmi/id/product_name").value_or("");
    // If there are only blanks, npos + 1 is 0, so everything is erased and the answer is "PC".
    model.erase(model.find_last_not_of(" \n") + 1);
    return model.empty() ? "PC" : model;
}

int Device::MemoryInMegabytes()
{
    return SDL_GetSystemRAM();
}

std::string Device::Processor()
{
    const std::string name = ReadProcessor("model name");
    return name.empty() ? ReadProcessor("Hardware") : name;
}

int Device::Megahertz()
{
    const auto highest = Files::Read("/sys/devices/system/cpu/cpu0/cpufreq/cpuinfo_max_freq"); // in kilohertz
    // 3600000 kilohertz give 3600. Otherwise atoi cuts "2400.5" to 2400, and makes 0 of an empty
    // text.
    return highest ? std::atoi(highest->c_str()) / 1000 : std::atoi(ReadProcessor("cpu MHz").c_str());
}

std::string Device::Language()
{
    return GetLocale().first;
}

std::string Device::Country()
{
    return GetLocale().second;
}

// On a desktop SDL_OpenURL starts this program, and doesn't tell when there is none.
static bool HasOpener()
{
    if (std::string_view(SDL_GetPlatform()) != "Linux") return true;
    const char* path = std::getenv("PATH");
    std::istringstream folders(path ? path : "");
    // With an error code exists doesn't throw at a folder that it can't look into, and the search
    // goes on.
    std::error_code unreadable;
    for (std::string folder; std::getline(folders, folder, ':');)
        if (std::filesystem::exists(folder + "/xdg-open", unreadable)) return true;
    return false;
}

bool Device::Browse(const std::string& address)
{
    // Players write links too: none of them may open a file or start a program.
    for (const char* scheme : {"https://", "http://", "market://", "mailto:"})
        if (address.starts_with(scheme)) return HasOpener() && SDL_OpenURL(address.c_str()) == 0;
    return false;
}

void Device::StayAwake(bool awake)
{
    awake ? SDL_DisableScreenSaver() : SDL_EnableScreenSaver();
}

Signal<bool>& Device::Paused()
{
    // Never destroyed, like the signals below, so that objects which end with the program can
    // still reach it.
    static Signal<bool>& paused = *new Signal<bool>;
    return paused;
}

Signal<>& Device::BackKey()
{
    static Signal<>& backKey = *new Signal<>;
    return backKey;
}

Signal<Key>& Device::OtherKey()
{
    static Signal<Key>& otherKey = *new Signal<Key>;
    return otherKey;
}

Signal<>& Device::Quitting()
{
    static Signal<>& quitting = *new Signal<>;
    return quitting;
}

void Device::Quit()
{
    // The flag is set before the signal is raised: a listener that calls Quit again returns here,
    // and IsQuitting is already true for all of them.
    if (std::exchange(quitting, true)) return;
    Quitting().Raise();
    // Comes after the signal, so that what its listeners change is saved too.
    SaveAll();
}

bool Device::IsQuitting()
{
    return quitting;
}

void Device::Handle(const InputEvent& event)
{
    using Kind = InputEvent::Kind;
    if (event.kind == Kind::Pause) {
        Paused().Raise(true);
        // The system may end a sleeping client without another word.
        SaveAll();
    } else if (event.kind == Kind::Resume)
        Paused().Raise(false);
    else if (event.kind == Kind::Quit)
        Quit();
    else if (event.kind == Kind::KeyDown && event.key == Key::Back)
        BackKey().Raise();
    else if (event.kind == Kind::KeyDown)
        OtherKey().Raise(event.key);
}

}
