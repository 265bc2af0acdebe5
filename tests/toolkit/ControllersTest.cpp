/*
 * Panels built from XML text are driven by code and taps, and the tests read back what their
 * pages, events and transitions did. A controller selects a page by index or name, and the nodes
 * tied to that page change before onChange is raised. The handlers add to one string, so a
 * missing, extra or misplaced event shows as clearly as a wrong value.
 */
#include "tests/toolkit/ToolkitTest.h"
#include "toolkit/widgets/Button.h"

namespace {

constexpr std::string_view Tabs = R"(
    <panel>
        <controller name="Tab" pages="a b c" drives="Follower"/>
        <controller name="Follower" pages="a b"/>
        <component name="b" show="Tab:b"/>
        <text name="text" text="usual" colour="text"><on page="Tab:b,c" text="other"/></text>
        <tabs controller="Tab" titles="A,B,C"/>
    </panel>)";

TEST_F(ToolkitTest, PagesAreShownBeforeTheEventComes)
{
    const auto panel = Show(Tabs);
    const auto tab = panel->GetController("Tab");
    const auto page = panel->GetChild("b");
    std::string told;
    // Each event writes the page's name, + or - for whether b is active, and the text, which
    // proves that the nodes had changed before the handler ran.
    tab->onChange.Add(this, [&](Event&) {
        told +=
            tab->GetSelectedPage() + (page->Owner().IsActive() ? "+" : "-") + panel->GetChild("text")->GetText() + " ";
    });

    EXPECT_EQ(tab->GetSelectedIndex(), 0);
    // Choosing the present index raises nothing, and neither does 9, which lies beyond the three
    // pages and leaves b selected.
    tab->SetSelectedIndex(0);
    tab->SetSelectedIndex(1);
    tab->SetSelectedIndex(9);
    tab->SetSelectedPage("c");
    tab->SetSelectedIndexSilently(0);
    EXPECT_EQ(told, "b+other c-other ");
    EXPECT_EQ(panel->GetChild("text")->GetText(), "usual");
    EXPECT_EQ(panel->GetController("Follower")->GetSelectedIndex(), 0);

    const auto made = panel->AddController("Made");
    made->onChange.Add(this, [&](Event&) { told += "made"; });
    // A first page added by code is not chosen by itself: the index stays -1 and no event comes.
    made->AddPage("one");
    EXPECT_EQ(made->GetSelectedIndex(), -1);
    EXPECT_EQ(told, "b+other c-other ");
}

TEST_F(ToolkitTest, OfSeveralPagesThatChangeTheSameTheLastNamedCounts)
{
    const auto panel = Show(R"(
        <panel>
            <controller name="Kind" pages="a b"/>
            <controller name="Grey" pages="off on"/>
            <text name="text" text="usual"><on page="Kind:b" text="kind"/><on page="Grey:on" text="grey"/></text>
        </panel>)");
    std::string seen;
    const auto select = [&](const char* controller, int page) {
        panel->GetController(controller)->SetSelectedIndex(page);
        seen += panel->GetChild("text")->GetText() + " ";
    };
    select("Kind", 1);
    select("Grey", 1);
    // Kind leaves b while Grey is still on, so the text stays grey; it is usual again only once
    // both have left those pages.
    select("Kind", 0);
    select("Kind", 1);
    select("Grey", 0);
    select("Kind", 0);
    EXPECT_EQ(seen, "kind grey grey grey kind usual ");
}

TEST_F(ToolkitTest, ButtonsAndPagesFollowEachOther)
{
    const auto panel = Show(Tabs);
    const auto tab = panel->GetController("Tab");
    const auto a = panel->GetChildOf<ui::Button>(0), c = panel->GetChildOf<ui::Button>(2);
    Tap(c);
    EXPECT_EQ(tab->GetSelectedPage(), "c");
    EXPECT_TRUE(c->IsSelected() && !a->IsSelected());
    tab->SetSelectedIndex(0);
    EXPECT_TRUE(a->IsSelected() && !c->IsSelected());
}

TEST_F(ToolkitTest, APageMayEndItsWindow)
{
    // Destroys the panel in the middle of the tap that shows page b. Page a is chosen at first, so
    // adding the script does not run OnEnable yet.
    class Closes : public engine::Component {
        void OnEnable() override { Owner().Parent()->Get<ui::Node>()->Destroy(); }
    };
    const auto panel = Show(Tabs);
    panel->GetChild("b")->Owner().Add<Closes>();
    Tap(panel->GetChildOf<ui::Button>(1));
    EXPECT_FALSE(panel);
    Frame();
}

TEST_F(ToolkitTest, ATransitionRunsItsCourse)
{
    const auto panel = Show(R"(
        <panel>
            <transition name="Show">
                <fade node="box" from="0" to="1" time="1" ease="linear"/>
                <set node="box" text="ready" at="0.6"/>
                <label name="Half" at="0.5"/>
            </transition>
            <text name="box"/>
        </panel>)");
    const auto show = panel->GetTransition("Show");
    const auto box = panel->GetChild("box");
    std::string told;
    show->At("Half", [&] { told += "half "; });
    show->Play([&] { told += "end "; });
    EXPECT_EQ(box->GetAlpha(), 0);
    // At 0.55 seconds the label at 0.5 has passed but the set at 0.6 has not, so the box is still
    // empty.
    Frame(0.55);
    EXPECT_NEAR(box->GetAlpha(), 0.55, 0.01);
    EXPECT_EQ(told + box->GetText(), "half ");
    Frame(0.5);
    EXPECT_EQ(told + box->GetText(), "half end ready");

    show->Play([&] { told += "never "; });
    show->Stop();
    // Stop has dropped the ending of the play before. The 2 asks for two rounds: after 1.01
    // seconds it still runs, after 2.02 Half has come once for each round and the ending once.
    show->Play([&] { told += "twice "; }, 2);
    Frame(1.01);
    EXPECT_TRUE(show->IsPlaying());
    Frame(1.01);
    EXPECT_EQ(told, "half end half half twice ");
}

}
