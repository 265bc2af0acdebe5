/*
 * Nodes are built from XML, changed by code and read back, to check when scripts are enabled, how
 * layout shares out room, and how widgets treat values, bad designs and names that are not there.
 * A hidden node takes its scripts along with it and gives its room to its neighbours. Layout is
 * expected to be right as soon as a setter returns, while starting a script takes a frame. Scripts
 * of the Diary kind write down what they live through, which makes the order of these calls part
 * of what is compared.
 */
#include "tests/toolkit/ToolkitTest.h"
#include "toolkit/stage/Group.h"
#include "toolkit/widgets/Builder.h"
#include "toolkit/widgets/ComboBox.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/ProgressBar.h"
#include "toolkit/widgets/Slider.h"

#include <limits>

namespace {

TEST_F(ToolkitTest, APageOnAHiddenTabIsNeverEnabled)
{
    const auto panel =
        Show(R"(<panel><controller name="Tab" pages="a b"/><component name="first" show="Tab:a"/></panel>)");

    // As tab pages are made: created, given its script, put in place, and only then tied to its page.
    const auto page = Builder::Build("<component/>");
    const auto diary = page->Owner().Add<Diary>();
    // Until ShowOn is called nothing hides the page, so AddChild must not enable it at once: an
    // "enable" would then stand in the diary although the tab shows page a.
    panel->AddChild(page);
    page->ShowOn(panel->GetController("Tab"), 1);
    Frame();
    EXPECT_EQ(diary->written, "create ");

    panel->GetController("Tab")->SetSelectedIndex(1);
    Frame();
    EXPECT_EQ(diary->written, "create enable start ");
    // Alpha only changes what is seen. A page at 0 stays enabled, unlike one hidden by its
    // controller.
    page->SetAlpha(0);
    Frame();
    EXPECT_EQ(diary->written, "create enable start ");
    // The script is disabled within this call, with no frame in between.
    page->RemoveFromParent();
    EXPECT_EQ(diary->written, "create enable start disable ");
}

TEST_F(ToolkitTest, AWindowsScriptRunsOnWhileItsRootIsHidden)
{
    const auto panel = Show("<panel/>");
    // One script sits on the window's own object, the other on the root node that it shows. Hidden
    // before its first frame, the inner one is enabled and disabled but does not start.
    const auto own = host->Owner().Add<Diary>(), inside = panel->Owner().Add<Diary>();
    panel->SetVisible(false);
    Frame();
    EXPECT_EQ(own->written, "create enable start ");
    EXPECT_EQ(inside->written, "create enable disable ");
}

TEST_F(ToolkitTest, WhatWasHiddenWhileTheWindowGrewFillsItToo)
{
    const auto shade = Show(R"(<component look="shade"/>)");
    // While inactive the window cannot follow the new screen size, so it has to catch up when it
    // is active again.
    host->Owner().SetActive(false);
    engine::Screen::SetSize({1920, 1440});
    Frame();
    host->Owner().SetActive(true);
    Frame();
    EXPECT_EQ(shade->GetSize(), Vector2(1920, 1440));
}

TEST_F(ToolkitTest, RowsAndColumnsShareTheirRoom)
{
    const auto panel = Show(R"(
        <panel size="1000 600">
            <column padding="20" gap="10">
                <row name="bar" gap="10" height="100">
                    <graph name="left" width="200"/>
                    <graph name="middle" grow="1"/>
                    <graph name="right" grow="3"/>
                </row>
                <graph name="rest" grow="1"/>
                <graph name="foot" height="50" width="300" at="right"/>
            </column>
            <graph name="corner" size="40" at="right bottom" x="5" y="6"/>
        </panel>)");
    const struct {
        const char* name;
        // Across, 1000 - 2 * 20 leaves 960; less the 200 of left and two gaps, 740 are shared 1 to
        // 3, which gives 185 and 555. Down, 560 less 100, 50 and two gaps leaves 390 for rest. The
        // corner counts x and y inwards from the right bottom: 1000 - 40 - 5 = 955. What stands in
        // bar is placed in the panel's terms, so left begins at 20, not at 0.
        engine::Rect rect;
    } cases[] = {
        {"left", {20, 20, 200, 100}},  {"middle", {230, 20, 185, 100}}, {"right", {425, 20, 555, 100}},
        {"rest", {20, 130, 960, 390}}, {"foot", {680, 530, 300, 50}},   {"corner", {955, 554, 40, 40}},
    };
    for (const auto& [name, rect] : cases) {
        const auto node = panel->GetChild(name);
        // The extra brackets keep the commas of the braces from splitting the macro's arguments.
        EXPECT_EQ((engine::Rect{node->GetX(), node->GetY(), node->GetWidth(), node->GetHeight()}), rect) << name;
    }

    // What is hidden leaves its room to the others, at once; what code moves stays moved.
    panel->GetChild("left")->SetX(25);
    panel->GetChild("foot")->SetVisible(false);
    // Rest gains the 50 of foot and the gap before it: 390 + 60 = 450. Once bar is hidden as well,
    // rest moves up to the padding at 20.
    EXPECT_EQ(panel->GetChild("rest")->GetHeight(), 450);
    panel->GetChild("bar")->SetVisible(false);
    EXPECT_EQ(panel->GetChild("rest")->GetY(), 20);
    EXPECT_FALSE(panel->GetChild("left")->Owner().IsActive());
    panel->GetChild("bar")->SetVisible(true);
    // Hiding and showing bar lays the row out again, yet left keeps the 25 that code gave it.
    EXPECT_EQ(panel->GetChild("left")->GetX(), 25);
    // So does what is gone.
    panel->GetChild("left")->Destroy();
    EXPECT_EQ(panel->GetChild("middle")->GetX(), 20);
}

TEST_F(ToolkitTest, ATextMovesWhatStandsBesideItWithinTheCall)
{
    const auto panel = Show(R"(
        <panel size="600 400">
            <column><row><text name="text" text="a"/><graph name="beside" width="10"/></row>
            <text name="long" text="short"/><graph name="below" height="10"/></column>
        </panel>)");
    const float before = panel->GetChild("beside")->GetX(), line = panel->GetChild("below")->GetY();
    panel->GetChild("text")->SetText("a longer text");
    EXPECT_GT(panel->GetChild("beside")->GetX(), before + 50);
    // The row begins at 0 and has no gap, so beside stands exactly where the text ends.
    EXPECT_EQ(panel->GetChild("beside")->GetX(), panel->GetChild("text")->GetWidth());
    panel->GetChild("long")->SetText("So much text that it does not fit into one line of this narrow panel any more.");
    EXPECT_GT(panel->GetChild("below")->GetY(), line + 30);
}

TEST_F(ToolkitTest, ALoaderKeepsItsComponentForTheSameAddress)
{
    Package::Add(R"(<package name="P"><panel name="A"/><panel name="B"/></package>)");
    const auto loader = Show(R"(<panel><loader name="slot"/></panel>)")->GetChild<ui::Loader>("slot");
    loader->SetUrl("ui://P/A");
    const auto first = loader->GetComponent();
    // The component is already active, so the script is enabled as it is added.
    const auto script = first->Owner().Add<Diary>();
    EXPECT_EQ(script->written, "create enable ");
    loader->SetUrl("ui://P/A");
    EXPECT_EQ(loader->GetComponent(), first);
    // Another address destroys the old component within the call, and both references, to the node
    // and to its script, become empty.
    loader->SetUrl("ui://P/B");
    EXPECT_FALSE(first || script);
    EXPECT_EQ(loader->GetComponent()->GetResourceName(), "B");
    loader->SetUrl("ui://P/nowhere");
    EXPECT_FALSE(loader->GetComponent());
}

TEST_F(ToolkitTest, NumbersOfServersGoStraightIntoNodes)
{
    const auto panel = Show(
        R"(<panel><column><bar name="bar" shows="both"><text name="title"/></bar><slider name="slider"/></column></panel>)");
    const auto bar = panel->GetChild<ui::ProgressBar>("bar");
    // The value comes before its limits, so it must be kept as given and not cut to the limits of
    // the moment. The same holds for the slider.
    bar->SetValue(250);
    bar->SetMax(300);
    EXPECT_EQ(bar->GetChild("title")->GetText(), "250/300");
    const auto slider = panel->GetChild<ui::Slider>("slider");
    slider->SetValue(250);
    slider->SetMin(200);
    slider->SetMax(300);
    EXPECT_EQ(slider->GetValue(), 250);

    // A division by zero in such numbers must not spread through the layout: what is not finite
    // counts as 0, both as a value and as a width.
    for (double number : {std::numeric_limits<double>::quiet_NaN(), std::numeric_limits<double>::infinity()}) {
        bar->SetValue(number);
        EXPECT_EQ(bar->GetValue(), 0);
        panel->GetChild("bar")->SetWidth(static_cast<float>(number));
        EXPECT_EQ(bar->GetWidth(), 0);
    }
}

TEST_F(ToolkitTest, WhatCodeSetsRaisesNothing)
{
    const auto panel = Show(R"(
        <panel><column>
            <combo name="combo"/><slider name="slider"/><check name="check" title=""/><input name="input"/>
        </column></panel>)");
    std::string raised;
    // One handler serves all three widgets and writes the sender's name, so the string also tells
    // the order of the events.
    const auto write = [&](Event& event) { raised += event.sender->GetName() + " "; };
    const auto combo = panel->GetChild<ui::ComboBox>("combo");
    const auto slider = panel->GetChild<ui::Slider>("slider");
    const auto check = panel->GetChild<ui::Button>("check");
    combo->onChoose.Add(this, write);
    slider->onChange.Add(this, write);
    check->onChange.Add(this, write);

    combo->SetItems({{"One", "1"}, {"Two", "2"}, {"Three", "3"}});
    combo->SetValue("2");
    slider->SetValue(10);
    check->SetSelected(true);
    EXPECT_EQ(raised, "");

    Tap(slider);
    // Click counts as the user's doing, unlike SetSelected: it switches the check off again and
    // raises its event.
    check->Click();
    EXPECT_EQ(slider->GetValue(), 50);
    EXPECT_FALSE(check->IsSelected());
    Tap(combo);
    Frame();
    // The open list hangs directly on the stage's root and not in the panel, so it is looked for
    // there. Its index 2 is the item Three with the value 3.
    const auto list = ui::Stage::GetRoot()->GetChild(0).As<ui::Container>()->GetChild<ui::List>("list");
    Tap(list->GetChild(2));
    EXPECT_EQ(combo->GetValue(), "3");
    EXPECT_FALSE(combo->IsOpen());
    EXPECT_EQ(raised, "slider check combo ");
}

TEST_F(ToolkitTest, ADesignSaysWhereItIsWrong)
{
    // Each message names the line, counted from 1, and the tag. The last one is about the XML
    // itself, so no node is named there.
    const struct {
        const char* design;
        const char* told;
    } cases[] = {
        {"<panel>\n<button colr='red'/></panel>", "2: <button> has no \"colr\""},
        {"<panel>\n<box/></panel>", "2: <box> is no kind of node"},
        {"<panel>\n\n<text show='Tab:1'/></panel>", "3: <text> there is no controller \"Tab\""},
        {"<panel><controller name='Tab' pages='a'/>\n<text show='Tab:b'/></panel>",
         "2: <text> controller \"Tab\" has no page \"b\""},
        {"<panel>\n<text width='wide'/></panel>", "2: <text> \"wide\" is no number"},
        {"<panel><text></panel>", "Start-end tags mismatch"},
    };
    for (const auto& [design, told] : cases) {
        try {
            Builder::Build(design);
            // Reached only if Build took the faulty design without throwing.
            ADD_FAILURE() << design;
        } catch (const std::exception& failure) {
            EXPECT_NE(std::string(failure.what()).find(told), std::string::npos) << failure.what();
        }
    }
}

TEST_F(ToolkitTest, AMissingNodeIsToldAndDoesNothing)
{
    // The second scene checks that a complaint already made in the first is made again.
    for (const char* scene : {"first", "second"}) {
        engine::Scene::Load(scene);
        Frame();
        const auto panel = Show(R"(<panel name="P"><text name="there"/></panel>)");
        // What a failed search returns can still be used: AddItem and SetSelectedIndex do nothing,
        // and Play calls its ending, so code that waits for it goes on.
        panel->GetChild<ui::List>("gone")->AddItem("ui://P/nothing");
        panel->GetController("gone")->SetSelectedIndex(3);
        bool ended = false;
        panel->GetTransition("gone")->Play([&] { ended = true; });
        EXPECT_TRUE(ended);
        EXPECT_FALSE(panel->HasChild("gone"));
        // Child, controller and transition make three complaints; HasChild only asks and adds
        // none. The exchange empties the list for the next scene.
        EXPECT_EQ(std::exchange(missing, {}).size(), 3u) << scene;
    }
}

}
