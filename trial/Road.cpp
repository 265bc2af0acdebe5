/*
 * Sets up client and servers in one process from a road's text file and moves them on frame by
 * frame. The constructor reads language, start and texts from marked lines of that file, starts
 * the servers, points the client's settings at them, loads the first scene and starts the steps.
 * After that nothing moves until PassFrame advances the clock and runs the loop once.
 */
#include "trial/Road.h"

#include "client/core/Archive.h"
#include "client/core/CommonConfig.h"
#include "client/core/loading/ResourceLoader.h"
#include "client/session/scenes/Scenes.h"
#include "engine/Clock.h"
#include "engine/Loop.h"
#include "engine/Scene.h"
#include "engine/assets/Bundle.h"
#include "engine/device/Screen.h"
#include "engine/draw/Window.h"
#include "engine/files/Files.h"
#include "engine/maths/Random.h"
#include "tools/content/Bundles.h"
#include "tools/folders/Folders.h"

#include <cstdlib>
#include <map>
#include <stdexcept>

static constexpr int64_t Morning = 1767254400000; // 1 January 2026, 8:00 UTC
static constexpr int Width = 1600, Height = 900;

// "# Start: chief"
static std::string WordOf(const std::string& road, const std::string& mark)
{
    // A missing mark gives an empty string. On a last line without a newline, find returns npos
    // and substr takes all that is left.
    const size_t place = road.find(mark);
    if (place == road.npos) return {};
    const size_t word = place + mark.size();
    return road.substr(word, road.find('\n', word) - word);
}

// As other servers have it: their language files lack what the client writes itself.
static std::filesystem::path WithoutTexts(const std::filesystem::path& content, const std::filesystem::path& folder)
{
    std::filesystem::create_directories(folder);
    std::filesystem::copy(content, folder, std::filesystem::copy_options::recursive);
    const std::string ending = "_texts";
    std::map<std::string, std::string> files;
    for (const auto& archive : std::filesystem::directory_iterator(content / "archives")) {
        const std::string name = archive.path().filename();
        if (!name.ends_with(ending)) continue;
        Utils::Unzip(Files::Read(archive).value_or(""), [&](const std::string& file, std::string texts) {
            // The file keeps its place in the archive but is empty.
            files[file] = file.starts_with("txt_client_") ? "" : std::move(texts);
        });
        // Removes from the copy while the loop walks the original, so the directory doesn't change
        // under the iterator. The texts of all removed archives come back below as a single one.
        std::filesystem::remove(folder / "archives" / name);
    }
    const std::string poor = content::Zip(files);
    Files::Write(folder / "archives" / (content::VersionOf(poor) + ending), poor);
    return folder;
}

Road::Road(const std::filesystem::path& content, const std::filesystem::path& data, const std::string& name,
           std::filesystem::path pictureFolder)
    : pictures(std::move(pictureFolder))
{
    const std::string file = InSource(".ci/roads/" + name + ".txt");
    const std::string text = Files::Read(file).value_or("");
    if (const std::string language = WordOf(text, "# Language: "); !language.empty())
        setenv("LANG", language.c_str(), 1);

    Clock::Take(Morning);
    Screen::SetSize({Width, Height});
    const standin::Start start(InSource("standin/starts/" + WordOf(text, "# Start: ") + ".txt"));
    // Any word after this mark, whatever it says, turns the texts off; they stay only if the mark
    // is missing or has nothing after it. The poorer copy goes to the servers alone: the client's
    // own files below still come from the full content.
    const bool hasTexts = WordOf(text, "# Texts: ").empty();
    servers = std::make_unique<standin::StandIn>(hasTexts ? content : WithoutTexts(content, data / "servers"), start);
    Files::SetDataFolder(data);
    BuiltIn::Add(Bundle::Open(Files::Read(content / "builtin.zip").value_or(""), "builtin"));
    ResourceLoader::StreamFolder = content;
    // Has to follow both the servers, which give the gateway, and the built-in bundle, which holds
    // the settings. The newline in front puts the path on a line of its own.
    CommonConfig::Use(BuiltIn::Get<TextAsset>("config")->bytes + "\ngateServerPath:" + servers->Gateway());
    // The same seed each time, so that a road draws the same chances whenever it is played.
    Chance().seed(1);
    Scenes::Define();
    Scene::Load(Scenes::Start);

    const Ref<Object> player = Object::Make("Steps");
    Scene::Keep(*player);
    steps = player->Add<Steps>();
    steps->Play(file);
}

Road::~Road()
{
    // A destructor's body runs before the members are destroyed, so the scenes are cleared while
    // the servers still stand.
    Scene::Clear();
}

// Only what is saved is drawn.
void Road::PassFrame(double seconds)
{
    // The clock moves first, so the frame already sees the new time. With the default of 0.05,
    // twenty calls make one second.
    Clock::Pass(seconds);
    const std::string picture = steps->TakePicture();
    if (picture.empty() || pictures.empty()) return Loop::Frame();
    const auto window = Window::OpenWithoutScreen(Width, Height);
    window->BeginFrame();
    Loop::Frame();
    const std::string file = pictures / (picture + ".png");
    // Saved after the loop has drawn and before the frame is ended.
    if (!window->SavePng(file)) throw std::runtime_error(file + " can't be written");
    window->EndFrame();
}
