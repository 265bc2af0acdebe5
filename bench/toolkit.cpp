/*
 * Measures three costs of the widget toolkit: opening and filling a panel, refilling a long list,
 * and running frames in which nothing changes. The benchmarks get their list from Open, put rows
 * into it with Fill and destroy the panel with Close. The first Open registers the package, and
 * later ones find it there.
 */
#include "bench/Allocations.h"
#include "engine/Loop.h"
#include "engine/draw/Window.h"
#include "toolkit/design/Package.h"
#include "toolkit/stage/Host.h"
#include "toolkit/widgets/Builder.h"
#include "toolkit/widgets/List.h"

#include <string>

namespace {

using engine::Ref;
using ui::Package;

// The code finds parts by these names: List in the panel, and Name, Rank and the controller State
// in a row. Index 1 of State is the page hurt, which turns the text Ready into Wounded.
constexpr std::string_view Designs = R"(
    <package name="Bench">
        <panel name="Panel" window="Title" close="OnCloseClick" size="1280 860">
            <controller name="Tab" pages="a b c"/>
            <tabs controller="Tab" titles="One,Two,Three"/>
            <row gap="16"><input prompt="Search" grow="1"/><button icon="search"/></row>
            <list name="List" item="Row" padding="12" gap="10" grow="1"/>
            <row gap="24"><text text="Supplies"/><slider grow="1"/><bar value="30" grow="1"/><button title="Send"/></row>
        </panel>
        <button name="Row" look="row" mode="radio" flow="row" gap="20" padding="20 0" height="96">
            <controller name="State" pages="ready hurt"/>
            <loader icon="user" size="56"/>
            <column grow="1" align="centre"><text name="Name" lines="1"/><text name="Rank" style="small" lines="1"/></column>
            <text name="State" text="Ready"><on page="State:hurt" text="Wounded"/></text>
        </button>
    </package>)";

Ref<ui::List> Open()
{
    if (!Package::Find("Bench")) Package::Add(Designs);
    const auto host = engine::Object::Make("Panel")->Add<ui::Host>();
    host->Show(ui::Builder::CreateFrom("ui://Bench/Panel"));
    return host->GetRoot()->GetChild<ui::List>("List");
}

void Close(const Ref<ui::List>& list)
{
    list->GetParent()->Owner().Parent()->DestroyNow();
}

void Fill(const Ref<ui::List>& list, int rows, int round)
{
    list->ReturnItems();
    for (int i = 0; i < rows; i++) {
        const Ref<ui::Container> row = list->AddItem();
        row->GetChild("Name")->SetText("Officer " + std::to_string(i + round));
        row->GetChild("Rank")->SetText(i % 2 ? "Colonel" : "Major");
        // Row 0 is ready in round 0 and hurt in round 1, so a refill with the next round changes
        // the name and state of every row, while the ranks stay.
        row->GetController("State")->SetSelectedIndex((i + round) % 2);
    }
    // As the next frame would do it.
    list->GetScroll()->GetContentSize();
}

void OpenPanel(benchmark::State& state)
{
    // One round outside the loop, so that registering the package is not timed.
    Close(Open());
    for (auto _ : state) {
        const auto list = Open();
        Fill(list, 8, 0);
        Close(list);
        // The frame that follows the closing is left out of the measured time.
        state.PauseTiming();
        engine::Loop::Frame();
        state.ResumeTiming();
    }
}
BENCHMARK(OpenPanel)->Unit(benchmark::kMicrosecond);

void RefillList(benchmark::State& state)
{
    const auto list = Open();
    int round = 0;
    Fill(list, 200, round);
    for (auto _ : state)
        Fill(list, 200, ++round);
    Close(list);
}
BENCHMARK(RefillList)->Unit(benchmark::kMicrosecond);

// Small, because what the card paints is not measured here.
void FrameWithoutChanges(benchmark::State& state)
{
    const auto window = engine::Window::OpenWithoutScreen(64, 36);
    const auto list = Open();
    Fill(list, 200, 0);
    const auto frame = [&] {
        window->BeginFrame();
        engine::Loop::Frame();
        window->EndFrame();
    };
    for (int i = 0; i < 3; i++)
        frame();
    {
        // Lives only as long as the loop, so neither the three frames before it nor Close are
        // counted.
        CountAllocations count(state);
        for (auto _ : state)
            frame();
    }
    Close(list);
}
BENCHMARK(FrameWithoutChanges)->Unit(benchmark::kMicrosecond);

}
