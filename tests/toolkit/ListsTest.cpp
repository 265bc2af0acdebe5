/*
 * Lists are filled row by row or through Rows::Show, then scrolled, tapped and refilled, and their
 * rows, positions and events are checked. A plain list keeps returned rows in a pool and hands the
 * same objects out again, while a long list makes only the rows near its view and has a filler
 * write them. Input goes through the stage by Touch, Drag and Tap, so scrolling, swiping and
 * clicking compete for it as they would for a player. Frame lets layout and motion catch up; where
 * a test reads without it, the value must be right within the call.
 */
#include "tests/toolkit/ToolkitTest.h"
#include "toolkit/widgets/Button.h"
#include "toolkit/widgets/Rows.h"
#include "toolkit/widgets/Tree.h"

namespace {

class ListsTest : public ToolkitTest {
protected:
    // A Row is 100 high, and with the gap of 10 in ShowList row n begins at n * 110. The sums in
    // the tests below rest on this.
    ListsTest()
    {
        Package::Add(R"(
            <package name="L">
                <button name="Row" mode="check" text="" height="100"/>
                <button name="Head" mode="radio" text="" height="50"/>
            </package>)");
    }
    Ref<ui::List> ShowList()
    {
        return Show(R"(<panel size="400 500"><list name="list" item="ui://L/Row" gap="10"/></panel>)")
            ->GetChild<ui::List>("list");
    }
    // With the list as its page.
    Ref<ui::Container> ShowTab()
    {
        // This list has no gap and no height of its own: it grows with the tab, which in turn gets
        // its height from the column.
        return Show(R"(
            <panel size="400 500"><column>
                <component name="tab" flow="column" grow="1"><list name="list" item="ui://L/Row" grow="1"/></component>
            </column></panel>)")
            ->GetChild<ui::Container>("tab");
    }
};

TEST_F(ListsTest, ThePoolGivesItemsBackInTheirOrder)
{
    const auto list = ShowList();
    std::vector<Ref<ui::Container>> rows;
    for (int i = 0; i < 3; i++)
        rows.push_back(list->AddItem());
    // Head stands first in the list but has another address, so the pool has to give it back for
    // that address only.
    const auto head = list->AddItem("ui://L/Head", 0);
    const auto diary = rows[0]->Owner().Add<Diary>();
    diary->Tick();
    Frame();
    diary->written.clear();

    rows[0]->SetText("kept");
    rows[1]->SetVisible(false);
    // The script is disabled within this call and hears nothing more in the next frame, so a row
    // in the pool costs it no second disable.
    list->ReturnItems();
    EXPECT_EQ(diary->written, "disable ");
    Frame();
    EXPECT_EQ(diary->written, "disable ");

    // The same objects come back in the order they had. Rows[0] still has its text, as the pool
    // does not wipe what code wrote, but rows[1] is visible again; whoever refills a list must set
    // each text anew.
    for (int i = 0; i < 3; i++)
        EXPECT_EQ(list->AddItem(), rows[i]);
    EXPECT_EQ(list->AddItem("ui://L/Head"), head);
    Frame();
    EXPECT_EQ(diary->written, "disable enable ");
    EXPECT_EQ(rows[0]->GetText(), "kept");
    EXPECT_TRUE(rows[1]->IsVisible());

    // In the second round rows[1] and rows[2] are still waiting in the pool while rows[0] is
    // returned, and yet rows[0] comes first. A refill thus meets the same row at the same place.
    for (int i = 0; i < 2; i++) {
        list->ReturnItems();
        EXPECT_EQ(list->AddItem(), rows[0]) << "also while the pool has some to spare";
    }
}

TEST_F(ListsTest, ARowThatWasPutElsewhereIsNoneOfThePool)
{
    const auto list = ShowList(), other = ShowList();
    const auto kept = list->AddItem(), waiting = list->AddItem();
    list->ReturnItem(waiting);
    // One row is taken out of the list itself, the other out of its pool. Adding them elsewhere
    // must end the first list's claim to both, or its next AddItem would pull a row out of the
    // other list.
    for (const auto& row : {kept, waiting})
        other->AddChild(row);
    EXPECT_NE(list->AddItem(), waiting);
    EXPECT_EQ(waiting->GetParent(), other);
    other->ReturnItems();
    EXPECT_EQ(other->CountChildren(), 0);
}

// The wheel moves the nearest list; a mouse drags the bar the way it shows, and a finger the rows.
TEST_F(ListsTest, AMouseHasAWheelAndABar)
{
    const auto list = ShowList();
    int clicks = 0, pinches = 0;
    list->onItemClick.Add(this, [&](Event&) { clicks++; });
    list->GetParent()->onPinch.Add(this, [&](Event&) { pinches++; });
    const auto turn = [&](float notches) {
        // The second that follows lets the movement of the wheel come to rest, so that positions
        // can be compared.
        ui::Stage::Take({.kind = engine::InputEvent::Kind::Wheel, .place = Middle(list), .amount = notches});
        Frame(1);
    };
    turn(-1);
    EXPECT_GT(std::exchange(pinches, 0), 0) << "a list that has no more to show leaves it to what lies around it";
    for (int i = 0; i < 20; i++)
        list->AddItem();
    Frame();
    ui::Scroll& scroll = *list->GetScroll();
    // Two notches down and one up leave half the way, so the notches count evenly. Five more up
    // would go past the top, where the position stops at 0, and the turn still belongs to the
    // list: no pinch reaches the panel.
    turn(-2);
    const float two = scroll.GetPosition().y;
    EXPECT_GT(two, 0);
    turn(1);
    EXPECT_NEAR(scroll.GetPosition().y, two / 2, 1);
    turn(5);
    EXPECT_EQ(scroll.GetPosition().y, 0);
    EXPECT_EQ(pinches, 0);

    // The list is 400 wide, so x = 393 lies on the bar at its right edge. The drag ends far
    // outside the list and still takes the bar to the bottom.
    const Vector2 bar = list->ToStage({393, 20});
    Drag(bar, bar + Vector2(30, 2000));
    Frame(1);
    EXPECT_TRUE(scroll.IsAtBottom());
    Touch(engine::InputEvent::Kind::TouchBegin, bar);
    EXPECT_EQ(scroll.GetPosition().y, 0) << "it comes to the mouse";
    Touch(engine::InputEvent::Kind::TouchEnd, bar);
    EXPECT_EQ(clicks, 0);
    // With 1 as the last argument the same strip moves the rows as a finger would: from y = 420 up
    // to 120 the content follows by at least 300.
    Touch(engine::InputEvent::Kind::TouchBegin, bar + Vector2(0, 400), 1);
    Touch(engine::InputEvent::Kind::TouchMove, bar + Vector2(0, 100), 1);
    Touch(engine::InputEvent::Kind::TouchEnd, bar + Vector2(0, 100), 1);
    EXPECT_GE(scroll.GetPosition().y, 300);
}

TEST_F(ListsTest, AToggleHasChangedBeforeTheListTellsTheClick)
{
    const auto list = ShowList();
    for (int i = 0; i < 3; i++)
        list->AddItem();
    std::string told;
    list->onItemClick.Add(this, [&](Event& event) {
        // The index and the state are read before the refill below, which takes the row out of the
        // list and puts it back.
        told += std::to_string(event.origin->GetIndex()) + (event.origin.As<ui::Button>()->IsSelected() ? "+ " : "- ");
        // A refill from its own click.
        list->ReturnItems();
        for (int i = 0; i < 3; i++)
            list->AddItem();
    });
    Tap(list->GetChild(1));
    // The refill gave the same button back at index 1 with its state kept, so the second tap
    // switches it off again.
    Tap(list->GetChild(1));
    EXPECT_EQ(told, "1+ 1- ");
}

TEST_F(ListsTest, AFingerScrollsAndClicksNothing)
{
    const auto list = ShowList();
    int clicks = 0;
    list->onItemClick.Add(this, [&](Event&) { clicks++; });
    for (int i = 0; i < 20; i++)
        list->AddItem();
    Frame();
    ui::Scroll& scroll = *list->GetScroll();
    // Twenty rows have nineteen gaps between them: 20 * 110 - 10 = 2190, as none follows the last
    // row.
    EXPECT_EQ(scroll.GetContentSize().y, 20 * 110 - 10);

    const Vector2 from = Middle(list);
    Touch(engine::InputEvent::Kind::TouchBegin, from);
    Frame();
    Touch(engine::InputEvent::Kind::TouchMove, from - Vector2(0, 200));
    EXPECT_TRUE(scroll.IsDragged());
    EXPECT_EQ(scroll.GetPosition().y, 200);
    // The finger rests for half a second before it lifts, so the list stays at 200 and is not
    // carried on. The next tap counts on that.
    Frame(0.5);
    Touch(engine::InputEvent::Kind::TouchEnd, from - Vector2(0, 200));
    EXPECT_FALSE(scroll.IsDragged());
    EXPECT_EQ(clicks, 0);

    // Row 5 is the one in the middle now.
    list->onItemClick.Add(this, [&](Event& event) { EXPECT_EQ(event.origin->GetIndex(), 4); });
    Touch(engine::InputEvent::Kind::TouchBegin, from);
    Touch(engine::InputEvent::Kind::TouchEnd, from);
    EXPECT_EQ(clicks, 1);

    list->ScrollTo(19);
    EXPECT_TRUE(scroll.IsAtBottom());
    list->ReturnItems();
    list->AddItem();
    // One row needs only 100, but the content is at least as high as the view, 500. The position
    // is back at 0 without waiting for a frame.
    EXPECT_EQ(scroll.GetContentSize().y, 500);
    EXPECT_EQ(scroll.GetPosition().y, 0);
    list->ResizeToFit();
    EXPECT_EQ(list->GetHeight(), 100);
}

TEST_F(ListsTest, RowsThatAreSwipedAcrossScrollAllTheSame)
{
    const auto list = ShowList();
    int swipes = 0;
    for (int i = 0; i < 20; i++)
        list->AddItem()->onSwipe.Add(this, [&](Event& event) { swipes += event.phase == Event::Phase::Begin; });
    Frame();
    const Vector2 from = Middle(list);
    // The direction decides who gets the drag: 200 up against 40 across belongs to the list, and
    // the row hears no swipe. Below, 100 across against 40 up goes to the row, and the list does
    // not move.
    Drag(from, from - Vector2(40, 200));
    EXPECT_GT(list->GetScroll()->GetPosition().y, 100);
    EXPECT_EQ(swipes, 0);
    // Long enough for the list to run out, so that a later change of position could come only from
    // the second drag.
    Frame(3);
    const float position = list->GetScroll()->GetPosition().y;
    Drag(from, from - Vector2(100, 40));
    EXPECT_EQ(swipes, 1);
    EXPECT_EQ(list->GetScroll()->GetPosition().y, position);
}

TEST_F(ListsTest, ATapBesideItsRowsIsForWhatLiesBelow)
{
    const auto panel = Show(R"(<panel><button name="map" at="fill"/>
        <list name="list" item="ui://L/Row" gap="10" size="400 500" at="top left" scroll="down"/></panel>)");
    const auto list = panel->GetChild<ui::List>("list");
    int below = 0;
    panel->GetChild("map")->onClick.Add(this, [&](Event&) { below++; });
    // Two rows take 210 and fit into the view of 500; nine take 980 and can be scrolled. The tap
    // must fall through in both cases.
    for (const int rows : {2, 9}) {
        while (list->CountChildren() < rows)
            list->AddItem();
        Frame(1);
        below = 0;
        // Row 0 ends at 100 and row 1 begins at 110, so y = 105 hits the gap between them.
        for (const auto kind : {engine::InputEvent::Kind::TouchBegin, engine::InputEvent::Kind::TouchEnd})
            Touch(kind, {100, 105});
        EXPECT_EQ(below, 1) << rows;
    }
    // This begins in a gap too, as 325 is 2 * 110 + 105. The list takes the drag though it leaves
    // taps there to the map, whose count stays at 1.
    Drag({100, 325}, {100, 125});
    EXPECT_GT(list->GetScroll()->GetPosition().y, 0) << "a finger scrolls it there all the same";
    EXPECT_EQ(below, 1);
}

TEST_F(ListsTest, AShorterListShowsItsRowsThoughTheOldOneWasScrolling)
{
    const auto list = ShowList();
    for (int i = 0; i < 20; i++)
        list->AddItem();
    // The true makes it glide, and after a tenth of a second it is still on its way when the rows
    // are exchanged. What is left of that movement must not carry the single new row out of sight.
    list->GetScroll()->ScrollToBottom(true);
    Frame(0.1);
    EXPECT_GT(list->GetScroll()->GetPosition().y, 0);
    list->ReturnItems();
    list->AddItem();
    EXPECT_EQ(list->GetScroll()->GetContentSize().y, 500);
    Frame(1);
    EXPECT_EQ(list->GetScroll()->GetPosition().y, 0);
}

TEST_F(ListsTest, AListBehindAnotherTabComesBackAsItWasLeft)
{
    const auto tab = ShowTab();
    const auto list = tab->GetChild<ui::List>("list");
    for (int i = 0; i < 20; i++)
        list->AddItem();
    list->ScrollTo(12);
    const float before = list->GetScroll()->GetPosition().y;
    EXPECT_GT(before, 0);
    tab->SetVisible(false);
    // Hidden, the tab has no share of the column, and the list's view becomes taller than the
    // panel. A taller view leaves less to scroll, so the old position has to survive this and hold
    // again once the tab is back.
    EXPECT_GT(list->GetScroll()->GetViewSize().y, 500);
    tab->SetVisible(true);
    Frame();
    EXPECT_EQ(list->GetScroll()->GetPosition().y, before);
}

// A reply may come while the finger is down.
TEST_F(ListsTest, ARowThatIsRefilledUnderAFingerIsNotTapped)
{
    for (const bool isLong : {false, true}) {
        const auto list = ShowList();
        const auto fill = [&] {
            // Both ways of filling are tried. The plain way gets the same objects back from the
            // pool, so comparing the row under the finger at begin and end would not be enough to
            // tell that it was refilled.
            if (isLong) return ui::Rows::Show(list, 5, "ui://L/Row", [](Ref<ui::Container>, int) {});
            list->ReturnItems();
            for (int i = 0; i < 5; i++)
                list->AddItem();
        };
        int taps = 0;
        list->onItemClick.Add(this, [&](Event&) { taps++; });
        fill();
        Frame(1);
        Tap(list);
        EXPECT_EQ(taps, 1);
        Touch(engine::InputEvent::Kind::TouchBegin, Middle(list));
        fill();
        Touch(engine::InputEvent::Kind::TouchEnd, Middle(list));
        EXPECT_EQ(taps, 1);
    }
}

TEST_F(ListsTest, OfALongListOnlyWhatIsSeenExists)
{
    const auto list = ShowList();
    int filled = 0;
    const auto show = [&](int rows, const char* word = "row ") {
        // The filler is called in later frames too, whenever scrolling brings up new rows, so it
        // holds word by value; filled belongs to the test and outlives the list's use of it.
        ui::Rows::Show(list, rows, "ui://L/Row", [&filled, word](Ref<ui::Container> item, int row) {
            item->SetText(word + std::to_string(row));
            if (item->GetWidth() > 0) filled++; // rows may ask for their size
        });
        Frame();
    };
    // What stands in the middle of the view.
    const auto seen = [&] { return ui::Stage::NodeAt(Middle(list))->GetText(); };
    show(10000);
    EXPECT_EQ(list->GetScroll()->GetContentSize().y, 10000 * 110 - 10);
    EXPECT_LT(filled, 10);
    // The middle of the view is 250, and 250 / 110 gives row 2.
    EXPECT_EQ(seen(), "row 2");

    list->GetScroll()->ScrollToBottom(true);
    for (int i = 0; i < 30; i++)
        Frame();
    EXPECT_EQ(list->GetChild(list->CountChildren() - 1)->GetText(), "row 9999");
    // The lowest position is 1099990 - 500 = 1099490. Its middle, 1099740, divided by 110 gives
    // row 9997.
    EXPECT_EQ(seen(), "row 9997");
    EXPECT_LT(list->CountChildren(), 10);

    // More of them: the place stays. Other content: seen at once.
    show(20000, "new ");
    EXPECT_EQ(seen(), "new 9997");
    // 330 is three rows of 110, so the middle goes from 9997 to 9994. Rows::Of tells this row
    // number, which is not the child's index: fewer than ten children exist.
    list->GetScroll()->SetPosition(list->GetScroll()->GetPosition() - Vector2(0, 330));
    Frame();
    EXPECT_EQ(seen(), "new 9994");
    EXPECT_EQ(ui::Rows::Of(ui::Stage::NodeAt(Middle(list))), 9994);

    show(3);
    EXPECT_EQ(list->CountChildren(), 3);
    EXPECT_EQ(list->GetScroll()->GetPosition().y, 0);
    // From here it is a plain list again. The row must stand at 0 and no filler may add to it in
    // the next frame.
    list->ReturnItems();
    list->AddItem();
    Frame();
    EXPECT_EQ(list->GetChild(0)->GetPlace().y, 0);
    EXPECT_EQ(list->CountChildren(), 1);
}

TEST_F(ListsTest, ALongListBehindAnotherTabMakesNoRows)
{
    const auto tab = ShowTab();
    const auto list = tab->GetChild<ui::List>("list");
    int filled = 0;
    const auto show = [&](int rows) {
        ui::Rows::Show(list, rows, "ui://L/Row", [&](const Ref<ui::Container>& item, int row) {
            item->SetText(std::to_string(row));
            filled++;
        });
        Frame();
    };
    show(10000);
    list->GetScroll()->ScrollToBottom();
    Frame();
    tab->SetVisible(false);
    // Behind the tab the view is far taller than on the screen, so the number of rows cannot be
    // taken from it alone. The second round also shortens the list while it is hidden and stands
    // at its end.
    for (const int rows : {10000, 5000}) {
        filled = 0;
        show(rows);
        EXPECT_LT(filled, 20) << rows;
    }
    tab->SetVisible(true);
    Frame();
    Frame();
    // It stood at the end of 10000 rows, which are now 5000, so it shows the new end, row 4999.
    EXPECT_EQ(list->GetChild(list->CountChildren() - 1)->GetText(), "4999");
    EXPECT_LT(list->CountChildren(), 20);
}

TEST_F(ListsTest, ARowsFillerMayFillTheListAnew)
{
    const auto list = ShowList();
    std::string filled;
    // The inner Show replaces the filler that is running, and word is read after that. The running
    // filler must therefore be kept alive until it returns; a string on the heap makes a lost one
    // easier to notice.
    ui::Rows::Show(list, 8, "ui://L/Row", [&, word = std::string("first and long enough for the heap")](auto, int) {
        ui::Rows::Show(list, 3, "ui://L/Row", [](auto item, int row) { item->SetText(std::to_string(row)); });
        filled += word;
    });
    Frame();
    // The word appears once, so the outer fill stopped after its first row and did not go on to
    // the other seven.
    EXPECT_EQ(filled, "first and long enough for the heap");
    ASSERT_EQ(list->CountChildren(), 3);
    EXPECT_EQ(list->GetChild(2)->GetText(), "2");
}

// Three fit beside each other.
TEST_F(ListsTest, ALongGridHasAsManyColumnsAsFit)
{
    const auto list = Show(R"(<panel size="400 500">
                                  <list name="list" flow="grid" columns="0" gap="10" scroll="down"/>
                              </panel>)")
                          ->GetChild<ui::List>("list");
    Package::Add(R"(<package name="G"><component name="Cell" size="110 100" text=""/></package>)");
    ui::Rows::Show(list, 10000, "ui://G/Cell", [](Ref<ui::Container>, int) {});
    Frame();
    // Three cells take 3 * 110 + 2 * 10 = 350 of the 400, and a fourth would need 470. 10000 cells
    // make 3333 full lines and one more with a single cell, so 3334 lines.
    EXPECT_EQ(list->GetScroll()->GetContentSize().y, 3334 * 110 - 10);
    EXPECT_LE(list->CountChildren(), 7 * 3);
    list->GetScroll()->ScrollToBottom();
    Frame();
    const Ref<ui::Node> last = list->GetChild(list->CountChildren() - 1);
    EXPECT_EQ(ui::Rows::Of(last), 9999);
    // 9999 divides by three without rest, so the last cell begins a line.
    EXPECT_EQ(last->GetPlace().x, 0);
}

TEST_F(ListsTest, AListTurnsWholePages)
{
    const auto list =
        Show(
            R"(<panel size="400 500"><list name="list" item="ui://L/Row" flow="row" scroll="across" paged="true"/></panel>)")
            ->GetChild<ui::List>("list");
    for (int i = 0; i < 3; i++)
        list->AddItem()->SetWidth(400);
    Frame();
    EXPECT_EQ(list->GetScroll()->CountPages(), 3);
    // 150 is less than half a page of 400, yet it is enough to turn to the next one; the frames
    // after it let the page settle at exactly 400.
    Drag(Middle(list), Middle(list) - Vector2(150, 0));
    for (int i = 0; i < 30; i++)
        Frame();
    EXPECT_EQ(list->GetScroll()->GetPage(), 1);
    EXPECT_EQ(list->GetScroll()->GetPosition().x, 400);
}

TEST_F(ListsTest, ATreeTogglesBeforeItTellsTheClick)
{
    const auto tree = Show(R"(<panel><tree name="tree" item="ui://L/Head"/></panel>)")->GetChild<ui::Tree>("tree");
    tree->draw = [](ui::Tree::Branch& branch, ui::Container& row) {
        // any_cast asks for exactly std::string and throws on anything else, so Add is given a
        // std::string and not a bare literal.
        row.SetText(std::any_cast<std::string>(branch.data) + (branch.IsFolder() ? branch.IsOpen() ? "-" : "+" : ""));
    };
    const auto shown = [&] {
        std::string rows;
        for (int i = 0; i < tree->CountChildren(); i++)
            rows += tree->GetChild(i)->GetText() + " ";
        return rows;
    };
    // The references are used for further Adds, so a branch must stay where it is while others are
    // added. Folders begin closed: only A and e show.
    ui::Tree::Branch& first = tree->Add(nullptr, true, std::string("A"));
    ui::Tree::Branch& inner = tree->Add(&first, true, std::string("B"));
    tree->Add(&inner, false, std::string("c"));
    tree->Add(&first, false, std::string("d"));
    tree->Add(nullptr, false, std::string("e"));
    EXPECT_EQ(shown(), "A+ e ");

    std::string told;
    // The rows are read inside the handler, so told shows what was open at the moment of the
    // event.
    tree->onItemClick.Add(this, [&](Event&) { told = shown(); });
    tree->GetChild(0)->Click();
    EXPECT_EQ(told, "A- B+ d e ");
    tree->GetChild(1)->Click();
    EXPECT_EQ(told, "A- B- c d e ");
    tree->GetChild(0)->Click();
    EXPECT_EQ(told, "A+ e ");
    // Closing A hid B without closing it, so c is there at once when A opens again.
    tree->GetChild(0)->Click();
    EXPECT_EQ(told, "A- B- c d e ");
}

}
