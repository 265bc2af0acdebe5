/*
 * Shows one design of a content folder, in a window until it is closed or as a single PNG. Open
 * makes the panels from the folder, puts the named one on the stage and fills its lists. Draw runs
 * one frame of the loop, and Run repeats that, handing input to the stage between frames.
 */
#include "engine/Loop.h"
#include "engine/assets/Bundle.h"
#include "engine/draw/Window.h"
#include "toolkit/design/Package.h"
#include "toolkit/stage/Host.h"
#include "toolkit/stage/Stage.h"
#include "toolkit/widgets/Builder.h"
#include "toolkit/widgets/List.h"
#include "tools/content/Panels.h"

#include <chrono>
#include <cstdio>
#include <exception>
#include <stdexcept>
#include <string>
#include <thread>

using engine::InputEvent;
using engine::Loop;
using engine::Ref;
using engine::Window;

namespace {

constexpr engine::Colour Ground{0.20f, 0.25f, 0.23f, 1};

// Lists show a few rows, so that there is something to see.
void FillLists(ui::Container& component)
{
    for (int i = 0; i < component.CountChildren(); i++) {
        const auto child = component.GetChild(i).As<ui::Container>();
        if (!child) continue;
        // Goes down before this child gets its rows, so lists inside the new rows aren't filled in
        // turn. The component passed in gets no rows itself, even if it is a list.
        FillLists(*child);
        if (const auto list = child.As<ui::List>(); list && !list->GetItemUrl().empty())
            for (int row = 0; row < 8; row++)
                list->AddItem();
    }
}

void Open(const std::string& folder, const std::string& name)
{
    content::Bundles bundles;
    content::Faults faults;
    content::MakePanels(folder, bundles, faults);
    // Faults are only printed: the design is still shown if it could be made.
    for (const std::string& fault : faults.All())
        std::fprintf(stderr, "%s/%s\n", folder.c_str(), fault.c_str());
    ui::Package::SetStrings(bundles["data"]["language_en.txt"]);
    Ref<ui::Container> panel;
    for (const auto& [bundle, files] : bundles)
        if (files.contains("package.txt")) ui::Package::Add(engine::Bundle::Open(content::Zip(files), bundle));
    // The search doesn't stop at a match, so if two packages have a design of this name, the last
    // one is shown.
    for (const auto& [package, loaded] : ui::Package::All())
        if (loaded->GetDesign(name)) panel = ui::Builder::CreateFrom("ui://" + package + "/" + name);
    if (!panel) throw std::runtime_error("there is no design " + name);
    engine::Object::Make(name)->Add<ui::Host>()->Show(panel);
    FillLists(*panel);
}

void Draw(Window& window)
{
    window.BeginFrame(Ground);
    Loop::Frame();
}

void Run(Window& window)
{
    for (;;) {
        // Back ends the loop only if the stage has not taken it, while Quit is tested first and
        // doesn't reach the stage.
        for (const InputEvent& event : window.TakeEvents())
            if (event.kind == InputEvent::Kind::Quit || (!ui::Stage::Take(event) && event.key == engine::Key::Back))
                return;
        Draw(window);
        window.EndFrame();
        // Keeps the loop from filling a processor core; at 5 ms there are at most 200 frames a
        // second.
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
    }
}

}

// panel FOLDER NAME [PICTURE.png]
int main(int count, char** arguments)
{
    if (count < 3) {
        std::puts("panel FOLDER NAME [PICTURE.png]: shows a design of content/, in a window or as a picture");
        return 2;
    }
    try {
        const bool asPicture = count > 3;
        const auto window = asPicture ? Window::OpenWithoutScreen(1920, 1080) : Window::Open(arguments[2], 1600, 900);
        Open(arguments[1], arguments[2]);
        if (!asPicture) return Run(*window), 0;
        Draw(*window);
        return window->SavePng(arguments[3]) ? 0 : 1;
    } catch (const std::exception& failure) {
        std::fprintf(stderr, "%s\n", failure.what());
        return 1;
    }
}
