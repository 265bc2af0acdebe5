#include "app/Steps.h"

#include "client/core/Trim.h"
#include "client/ui/SkeinManager.h"
#include "config/tables/Lists.h"
#include "engine/Clock.h"
#include "engine/Scene.h"
#include "engine/device/Device.h"
#include "engine/draw/Window.h"
#include "engine/files/Files.h"
#include "toolkit/Stage.h"

#include <cstdio>
#include <sstream>

void Steps::Play(const std::string& file)
{
    const std::optional<std::string> text = Files::Read(file);
    if (!text) return Fail("there is no file " + file);
    isPlaying = true;
    StartRoutine(Run(config::Split(*text, '\n')));
}

void Steps::Fail(const std::string& line)
{
    std::fprintf(stderr, "failed: %s\n", line.c_str());
    hasFailed = true;
    Device::Quit();
}

// A hidden panel is none: the player could not do anything with it.
Ref<ISkeinPanel> Steps::FindPanel(const std::string& name)
{
    for (const Ref<ISkeinPanel>& panel : Scene::GetAll<ISkeinPanel>()) {
        const ui::PanelClass* known = ui::PanelClass::Of(typeid(*panel));
        if (known && known->name == name && panel->Panel && panel->Panel->IsShown()) return panel;
    }
    return {};
}

void Steps::Tap(Vector2 pixels)
{
    for (const auto kind : {InputEvent::Kind::TouchBegin, InputEvent::Kind::TouchEnd})
        Window::Current()->Push({.kind = kind, .place = pixels});
}

// That of a click, that of a class, or by its path or name.
static Ref<ui::Node> FindNode(const Ref<ISkeinPanel>& panel, const std::string& name)
{
    const BindData* data = SkeinManager::LoadBindData(ui::PanelClass::Of(typeid(*panel))->name);
    for (const auto* items : {&data->EventBindData, &data->PropertyBindData})
        for (const BindDataItem& item : *items) {
            const auto node =
                item.parmaName == name ? SkeinManager::FindNodeById(panel->Panel, item.path) : Ref<ui::Node>();
            if (node && node->IsShown()) return node;
        }
    const Object& root = panel->Panel->Owner();
    const Ref<Object> found = name.find('/') == name.npos ? root.FindFirst(name) : root.Find(name);
    return found ? found->Get<ui::Node>() : Ref<ui::Node>();
}

bool Steps::Click(const Ref<ISkeinPanel>& panel, const std::string& name)
{
    const Ref<ui::Node> node = FindNode(panel, name);
    if (!node || !node->IsShown()) return false;
    const Rect covers = node->OnStage();
    const Vector2 place{covers.x + covers.width / 2, covers.y + covers.height / 2};
    Tap(place * ui::Stage::GetScale());
    return true;
}

Routine Steps::Run(std::vector<std::string> lines)
{
    for (const std::string& line : lines) {
        std::istringstream words(line);
        std::string step, name, handler;
        double seconds = 30;
        if (!(words >> step) || step.starts_with('#')) continue;
        std::printf("%s\n", Trim(line).c_str());
        std::fflush(stdout);
        if (step == "pause") {
            words >> seconds;
            co_await Seconds(seconds);
        } else if (step == "picture" && words >> name) {
            picture = name;
            co_await Until([this] { return picture.empty(); });
        } else if (step == "wait" && words >> name) {
            words >> seconds;
            const double latest = Clock::RealNow() + seconds;
            const auto isOver = [&name, latest] { return FindPanel(name) || Clock::RealNow() > latest; };
            co_await Until(isOver);
            if (!FindPanel(name)) co_return Fail(line);
            co_await Frames(3);
        } else if (Vector2 place; step == "tap" && words >> place.x >> place.y) {
            Tap(place * Window::Current()->GetSize());
            co_await Frames(3);
        } else if (float amount; step == "pinch" && words >> amount) {
            const Vector2 middle = Vector2(Window::Current()->GetSize()) * 0.5f;
            Window::Current()->Push({.kind = InputEvent::Kind::Pinch, .place = middle, .amount = amount});
            co_await Frames(3);
        } else if (step == "click" && words >> name >> handler) {
            const auto panel = FindPanel(name);
            if (!panel || !Click(panel, handler)) co_return Fail(line);
            co_await Frames(3);
        } else if (std::string text; step == "type" && words >> name >> handler && std::getline(words, text)) {
            const auto panel = FindPanel(name);
            if (!panel || !Click(panel, handler)) co_return Fail(line);
            co_await Frames(3);
            Window::Current()->Push({.kind = InputEvent::Kind::Text, .text = Trim(text)});
            co_await Frames(3);
        } else {
            co_return Fail(line);
        }
    }
    Device::Quit();
}
