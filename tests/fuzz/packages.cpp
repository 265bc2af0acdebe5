/*
 * Tries one input twice: as the text of a package, whose designs are built and measured, and as a
 * rich text. Show adds the package and makes designs A and B from it, the names that the seeds
 * use. A package may be refused with an exception, while the rich text stands outside the try and
 * has to take whatever bytes come. One frame then runs, and the scene is cleared before the next
 * input.
 */
#include "engine/Clock.h"
#include "engine/Loop.h"
#include "engine/Scene.h"
#include "tests/fuzz/Fuzz.h"
#include "toolkit/design/Package.h"
#include "toolkit/widgets/Builder.h"
#include "toolkit/widgets/RichText.h"

#include <exception>
#include <string>
#include <string_view>

// The text of a package, as it comes from a server or a patch. Each of its designs is made and laid out; and the same
// bytes are shown as a rich text.

std::vector<FuzzInput> Seeds()
{
    constexpr std::string_view designs[] = {
        R"(<package name="P" needs="Q"><picture name="a" icon="coin" middle="1 2 3 4"/>
            <panel name="A" window="T" close="C" size="900 500" padding="1 2 3 4"><controller name="Tab" pages="a b" drives="Two"/>
            <controller name="Two" pages="c d"/><tabs controller="Tab" titles="X Y" icons="add"/><list item="B" gap="3"/>
            <transition name="t"><fade from="0" to="1" time="1"/><set node="x" text="y"/></transition><text name="x" text="{0=1}"/>
            </panel><button name="B" mode="radio" page="Tab:1"/></package>)",
        R"(<panel name="A" package="P"><grid columns="0" gap="4"><button title="x"/><check title="y"/><badge text="3"/></grid>
            <row at="fill" x="4"><slider from="1" to="9" value="3"/><bar shows="percent"/><input max="3" kind="password" text="a"/></row>
            <component design="A"/><loader url="ui://P/A"/><animation frames="up down"/><combo items="a,b"/>
            <text style="body" lines="1" shrink="true" text="long"><on page="T:1" text="z"/></text></panel>)",
        "[color=#ff0000]red [b]bold[/color] [url=data]link[/url][img=4,4]add[/img][size=30]large[/size] \x1b[b] é 😀",
    };
    std::vector<FuzzInput> seeds;
    for (std::string_view each : designs)
        seeds.emplace_back(each.begin(), each.end());
    return seeds;
}

static void Show(const std::string& text)
{
    // The name is asked of the package that was added, since damage may have changed the one in
    // the seed.
    const std::string package = "ui://" + ui::Package::Add(text).GetName() + "/";
    // Damage may also have removed a design, so what wasn't made isn't measured.
    for (const char* name : {"A", "B"})
        if (const auto made = ui::Builder::CreateFrom(package + name)) made->GetSize();
}

void TryInput(std::span<const uint8_t> input)
{
    // Static: the clock is set once, before anything is built, and not again for each input.
    [[maybe_unused]] static const bool prepared = [] {
        engine::Clock::Take(0);
        return true;
    }();
    const std::string text(input.begin(), input.end());
    try {
        Show(text);
    } catch (const std::exception&) {
        // What is wrong with it.
    }
    const auto rich = ui::Node::Make<ui::RichText>();
    rich->SetText(text);
    rich->GetTextSize();
    ui::RichText::Escape(text);
    engine::Loop::Frame();
    engine::Scene::Clear();
}
