/*
 * Starts the client and keeps it going. The options are read first; SetUp then prepares the
 * folders and the built-in bundle, which the window's icon and the start scene come after. From
 * then on Frame runs about thirty times a second, with input, the client's own work and drawing in
 * turn, until the device quits. The exit code is 0, or 1 when a step has failed, or 2 when an
 * exception has ended the start or the loop.
 */
#include "app/Steps.h"
#include "client/core/CommonConfig.h"
#include "client/core/loading/ExpansionFile.h"
#include "client/core/loading/ResourceLoader.h"
#include "client/session/scenes/Scenes.h"
#include "engine/Log.h"
#include "engine/Loop.h"
#include "engine/Scene.h"
#include "engine/assets/Bundle.h"
#include "engine/device/Device.h"
#include "engine/draw/Texture.h"
#include "engine/draw/Window.h"
#include "engine/files/Files.h"
#include "engine/model/Quality.h"
#include "engine/object/Step.h"
#include "engine/space/Camera.h"
#include "toolkit/stage/Stage.h"

#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <ctime>
#include <exception>
#include <filesystem>
#include <stdexcept>
#include <thread>

#ifdef __GLIBC__
#include <malloc.h>
#endif

namespace {

// About 30 frames a second.
constexpr std::chrono::milliseconds FrameTime(33);
// As its window is called, and the folder of its files.
constexpr const char* Name = "Command";

constexpr const char* Usage = R"(client [OPTIONS] CONTENT [GATEWAY]
    CONTENT             folder that the content compiler has made
    GATEWAY             address of the gateway, in place of the one that the client knows
    --size 1600x900     of the window; without it, one that the screen has room for
    --cutout 88         pixels that a camera takes from the screen's side
    --headless          without a screen
    --data FOLDER       where the client keeps its files
    --expansion FOLDER  where a store puts the bundles of a new version, in one file
    --steps FILE        plays by itself; see app/Steps.h
    --pictures FOLDER   for the pictures of these steps
    --help              shows this
)";

// The size also holds without a screen. hasSize tells one that was asked for from this default.
struct Options {
    std::string content, gateway, data, expansion, steps, pictures = ".";
    int width = 1600, height = 900, cutOut = 0;
    bool headless = false, hasSize = false, asksForHelp = false;
};

Options Read(int count, char** arguments)
{
    Options options;
    std::vector<std::string> plain;
    for (int i = 1; i < count; i++) {
        const std::string option = arguments[i];
        // Moves i on, so the loop doesn't see the value as an option of its own. An option at the
        // very end, with no value behind it, ends with the usage.
        const auto value = [&] { return i + 1 < count ? arguments[++i] : throw std::invalid_argument(Usage); };
        if (option == "--headless")
            options.headless = true;
        else if (option == "--help")
            options.asksForHelp = true;
        else if (option == "--data")
            options.data = value();
        else if (option == "--cutout")
            options.cutOut = std::atoi(value());
        else if (option == "--expansion")
            options.expansion = value();
        else if (option == "--steps")
            options.steps = value();
        else if (option == "--pictures")
            options.pictures = value();
        else if (option == "--size") {
            // Both numbers are needed: "1600" alone is refused.
            if (std::sscanf(value(), "%dx%d", &options.width, &options.height) != 2) throw std::invalid_argument(Usage);
            options.hasSize = true;
        } else if (option.starts_with("--"))
            throw std::invalid_argument("there is no " + option + "\n\n" + Usage);
        else
            plain.push_back(option);
    }
    // Before the check of the folder, so that "--help" can stand alone.
    if (options.asksForHelp) return options;
    if (plain.empty() || plain.size() > 2) throw std::invalid_argument(Usage);
    options.content = plain[0];
    if (plain.size() == 2) options.gateway = plain[1];
    return options;
}

// What the client has written while its folder was called after the program moves here once.
std::filesystem::path FindDataFolder()
{
    std::filesystem::path folder = Files::FolderOf(Name);
    const std::filesystem::path before = folder.parent_path() / "client";
    std::error_code failed;
    // Moves only into a folder that is still empty, so newer files are never replaced. On an error
    // both questions answer no, and a failed move leaves the client to start with its empty
    // folder.
    if (std::filesystem::is_empty(folder, failed) && std::filesystem::exists(before / "device", failed))
        std::filesystem::rename(before, folder, failed);
    return folder;
}

// What the client brings along, and where it asks for the rest.
void SetUp(const Options& options)
{
    // Comes first, so that whatever reads or writes the client's files later finds the right
    // folder.
    Files::SetDataFolder(options.data.empty() ? FindDataFolder() : std::filesystem::path(options.data));
    Device::CutOut = options.cutOut;
    const std::optional<std::string> builtIn = Files::Read(std::filesystem::path(options.content) / "builtin.zip");
    if (!builtIn) throw std::runtime_error("there is no builtin.zip in " + options.content);
    // Has to be there before the config is read below and before OpenWindow asks for the icon.
    BuiltIn::Add(Bundle::Open(*builtIn, "builtin"));
    ResourceLoader::StreamFolder = options.content;
    ExpansionFile::Folder = options.expansion;
    // The line break puts the address on a line of its own behind the built-in text.
    if (!options.gateway.empty())
        CommonConfig::Use(BuiltIn::Get<TextAsset>("config")->bytes + "\ngateServerPath:" + options.gateway);
}

// Seconds of this thread's own work.
double GetWorkTime()
{
    timespec time{};
    // This clock stands still while the thread sleeps or waits, which is what JudgeQuality needs
    // to tell work from waiting.
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) + double(time.tv_nsec) * 1e-9;
}

// A frame of the battle is late by its pixels when the client mostly waited for them.
void JudgeQuality(std::chrono::steady_clock::time_point begin, double work)
{
    // Without a main camera there is no such scene to judge.
    if (!Camera::Main()) return;
    const std::chrono::duration<double> took = std::chrono::steady_clock::now() - begin;
    // Late is more than 33 * 1.3 = 42.9 milliseconds. A frame of 50 with 20 of work counts, as 20
    // is less than half; with 30 of work it doesn't, because fewer pixels wouldn't help much.
    Quality::Judge(took > FrameTime * 1.3 && work < took.count() / 2);
}

// What goes wrong with one event ends that event alone.
void Take(const InputEvent& event)
{
    try {
        if (!ui::Stage::Take(event)) Device::Handle(event);
    } catch (...) {
        // Inside the catch block the exception is still the current one. Going on from here lets
        // the other events of the frame through.
        engine::Step::LogFailure();
    }
}

void Frame(Window& window, Steps& steps, const Options& options)
{
    const auto begin = std::chrono::steady_clock::now();
    const double workBefore = GetWorkTime();
    // Input comes before the loop, so that the same frame can already answer it.
    for (const InputEvent& event : window.TakeEvents())
        Take(event);
    // Taken before the loop runs. A name that a step sets during this frame is therefore served by
    // the next one, which is drawn in full.
    const std::string picture = steps.TakePicture();
    // A picture needs a drawn frame even when the window is hidden.
    window.SetSeen(window.IsShown() || !picture.empty());
    window.BeginFrame();
    Loop::Frame();
    // Stands between the drawing and EndFrame, while the frame is complete and not yet given away.
    // A failed picture is logged and doesn't end the steps.
    if (!picture.empty() && !window.SavePng(options.pictures + "/" + picture + ".png"))
        engine::Log::Error("{}/{}.png can't be written", options.pictures, picture);
    window.EndFrame();
    // Pictures of steps are to be alike on all devices.
    if (!steps.IsPlaying()) JudgeQuality(begin, GetWorkTime() - workBefore);
    // A frame that took too long isn't followed by a sleep, and the lost time isn't made up for,
    // as the next one starts its own count.
    std::this_thread::sleep_until(begin + FrameTime);
}

// What pictures and windows took goes back to the system when they end, and not into gaps between what stays.
void KeepMemorySmall()
{
#ifdef __GLIBC__
    // Blocks from 1 MiB up get their own mapping, which goes back as soon as they are freed.
    // Setting the limit also keeps glibc from raising it by itself later.
    mallopt(M_MMAP_THRESHOLD, 1 << 20);
    // Free memory at the end of the heap is returned once it is more than 16 MiB.
    mallopt(M_TRIM_THRESHOLD, 16 << 20);
#endif
}

std::unique_ptr<Window> OpenWindow(const Options& options)
{
    // Still a Window, so Frame works the same way with and without a screen.
    if (options.headless) return Window::OpenWithoutScreen(options.width, options.height);
    std::unique_ptr<Window> window = Window::Open(Name, options.width, options.height, options.hasSize);
    if (const auto icon = BuiltIn::Get<Texture>("icon")) window->SetIcon(*icon);
    return window;
}

int Run(const Options& options)
{
    SetUp(options);
    const std::unique_ptr<Window> window = OpenWindow(options);
    Scenes::Define();
    Scene::Load(Scenes::Start);
    // Made even when no steps are asked for: Frame wants the component, which then plays nothing
    // and has no pictures.
    const Ref<Object> player = Object::Make("Steps");
    Scene::Keep(*player);
    const Ref<Steps> steps = player->Add<Steps>();
    if (!options.steps.empty()) steps->Play(options.steps);

    while (!Device::IsQuitting())
        Frame(*window, *steps, options);
    // Read before the scene is cleared, which may take the component with it.
    const bool hasFailed = steps->HasFailed();
    Scene::Clear();
    return hasFailed;
}

}

int main(int count, char** arguments)
{
    // Before anything large is allocated, so that the limits hold for all of it.
    KeepMemorySmall();
    try {
        const Options options = Read(count, arguments);
        // Help that was printed gives 0. fputs is below 0 when it couldn't be written, and that
        // gives 1.
        return options.asksForHelp ? std::fputs(Usage, stdout) < 0 : Run(options);
    } catch (const std::exception& failure) {
        // Wrong options arrive here too, with the usage as their message.
        std::fprintf(stderr, "%s\n", failure.what());
        return 2;
    }
}
