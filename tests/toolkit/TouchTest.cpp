/*
 * Checks which node a touch goes to and what it becomes there: a click, a double click, a long
 * press, a swipe or a pinch. Tests open one or more designs, let Follow write the signals they
 * care about into one string, and then compare that string, so order and number count as much as
 * the names. Much depends on the time between touches, because a quick second tap can belong to
 * what was under the first one. The pauses passed to Frame are therefore part of what is tested,
 * and longer ones keep one step from affecting the next.
 */
#include "engine/space/Camera.h"
#include "tests/toolkit/ToolkitTest.h"
#include "toolkit/widgets/ComboBox.h"
#include "toolkit/widgets/List.h"

namespace {

using Kind = engine::InputEvent::Kind;
using Phase = Event::Phase;

// Collects the signals of several nodes in one string, in the order they come.
class TouchTest : public ToolkitTest {
protected:
    // Every signal of the node writes its name down.
    void Follow(const Ref<ui::Node>& node, std::vector<std::pair<const char*, ui::Signal ui::Node::*>> signals)
    {
        // The closure copies the name, as the list of signals is gone when Follow returns; the
        // names themselves must be literals or live as long.
        for (const auto& [name, signal] : signals)
            ((*node).*signal).Add(this, [this, name = name](Event& event) {
                told += name;
                // The beginning is written bare, a move with "~" and the end with ".", so a whole
                // swipe reads "swipe swipe~ swipe.". A click has no further phases and stays bare.
                if (event.phase != Phase::Begin) told += event.phase == Phase::Move ? "~" : ".";
                told += " ";
            });
    }
    // Grows until a test clears it, so later expectations repeat the earlier signals.
    std::string told;
};

TEST_F(TouchTest, ClicksTravelUpUntilOneStopsThem)
{
    const auto panel =
        Show(R"(<panel><component name="outer" size="300"><component name="inner" size="100"/></component></panel>)");
    const auto outer = panel->GetChild<ui::Container>("outer");
    const auto inner = outer->GetChild("inner");
    Follow(outer, {{"outer", &ui::Node::onClick}, {"twice", &ui::Node::onDoubleClick}});
    inner->onClick.Add(this, [&](Event& event) {
        told += "inner ";
        // Stopping the second click keeps the outer node from both its click and its double click.
        if (event.clicks == 2) event.Stop();
    });
    Tap(inner);
    EXPECT_EQ(told, "inner outer ");
    Tap(inner);
    EXPECT_EQ(told, "inner outer inner ");
    // A second is long enough for the next tap to count as a first one again.
    Frame(1);
    // The taps now pass through to the outer node, which tells its second click before the double
    // click.
    inner->SetTouchable(false);
    Tap(inner);
    Tap(inner);
    EXPECT_EQ(told, "inner outer inner outer outer twice ");
}

TEST_F(TouchTest, WhoTapsABadgeMeansTheButtonBelow)
{
    const auto panel =
        Show(R"(<panel><stack><button name="news" size="300"/><badge name="new" text="1"/></stack></panel>)");
    Follow(panel->GetChild("news"), {{"news", &ui::Node::onClick}});
    // The badge lies over the button in the stack and lets the tap through.
    Tap(panel->GetChild("new"));
    EXPECT_EQ(told, "news ");
}

// Nobody has read by then what stands below.
TEST_F(TouchTest, TheSecondOfTwoTapsStaysWithAWindowThatHasClosed)
{
    const auto below = Show(R"(<button size="1920 1080"/>)");
    Follow(below, {{"below", &ui::Node::onClick}});
    const auto window = Show(R"(<button size="1920 1080"/>)");
    // Keeps its own reference to the host of this window, which the click destroys together with
    // the button.
    window->onClick.Add(this, [owner = host](Event&) { owner->Owner().Destroy(); });
    Tap(window);
    // Even 0.6 seconds later the tap still counts as meant for the closed window and is swallowed.
    Frame(0.6);
    // A reference turns false once its node is destroyed. Without a closed window the rest would
    // prove nothing, hence ASSERT.
    ASSERT_FALSE(window);
    Tap(below);
    EXPECT_EQ(told, "");
    // By now more than a second has passed since the window closed, so the next tap is for what
    // stands below.
    Frame(0.5);
    Tap(below);
    EXPECT_EQ(told, "below ");
}

// A question that has opened under his finger is read before it is answered.
TEST_F(TouchTest, QuickTapsAnswerNoWindowThatHasOpened)
{
    const auto window = Show(R"(<button size="1920 1080"/>)");
    Tap(window);
    const auto question = Show(R"(<button size="1920 1080"/>)");
    Follow(question, {{"yes", &ui::Node::onClick}});
    // The taps come roughly 0.2 and 0.6 seconds after the question opened, and both are too early.
    // The one after a further 0.5 seconds counts.
    for (const double pause : {0.2, 0.4}) {
        Frame(pause);
        Tap(question);
        EXPECT_EQ(told, "");
    }
    Frame(0.5);
    Tap(question);
    EXPECT_EQ(told, "yes ");
}

// The sign for waiting lies over both of them, and takes the taps of whoever doesn't wait.
TEST_F(TouchTest, BehindTheSignForWaitingTheTappedWindowTakesTheNextTapAndNoOther)
{
    // In the first round the tapped window is uncovered again and may take the next tap; in the
    // second a question has opened over it and may not.
    for (const bool hasOpened : {false, true}) {
        // Separates the rounds, so that the last tap of one has no bearing on the next.
        Frame(2);
        told.clear();
        const auto window = Show(R"(<button size="1920 1080"/>)");
        Follow(window, {{"more", &ui::Node::onClick}});
        Tap(window);
        const auto sign = Show(R"(<component size="1920 1080" opaque="true"/>)");
        // The host is now that of the sign, since Show has just replaced it.
        host->SetDepth(ui::Depth::Loading);
        Frame(1);
        // The sign takes this tap, so neither button tells anything.
        Tap(sign);
        sign->SetVisible(false);
        const auto question = hasOpened ? Show(R"(<button size="1920 1080"/>)") : window;
        if (hasOpened) Follow(question, {{"yes", &ui::Node::onClick}});
        // Short enough for the tap to count as following the one on the sign: the window accepts
        // it, a new question doesn't.
        Frame(0.3);
        Tap(question);
        EXPECT_EQ(told, hasOpened ? "more " : "more more ");
    }
}

TEST_F(TouchTest, NoQuickTapPassesToAPageThatStandsApartOrBack)
{
    const auto panel = Show(R"(<panel><controller name="page" pages="off on"/><button name="below" at="fill"/>
        <component name="page" at="fill" apart="true" show="page:on">
            <button name="back" at="fill"/>
        </component></panel>)");
    const auto page = panel->GetController("page");
    const auto back = panel->GetChild<ui::Container>("page")->GetChild("back");
    // Both buttons turn the page over, so a second tap that got through would turn it straight
    // back.
    for (const Ref<ui::Node>& button : {panel->GetChild("below"), back})
        button->onClick.Add(this, [page](Event&) { page->SetSelectedIndex(1 - page->GetSelectedIndex()); });
    for (const char* now : {"on", "off"}) {
        for (int taps = 0; taps < 2; taps++) {
            // The first tap changes the page and puts the other button under the finger. The
            // second comes 0.1 seconds later and must do nothing, or the page would be "off" where
            // "on" is expected.
            Tap(panel);
            Frame(0.1);
        }
        EXPECT_EQ(page->GetSelectedPage(), now);
        // Lets the pair of taps be forgotten before the way back is tried.
        Frame(1);
    }
}

TEST_F(TouchTest, EachOfSeveralQuickTapsIsForTheButtonThatItMeets)
{
    const auto panel = Show(R"(<panel><controller name="step" pages="a b c d"/>
        <stack at="fill" show="step:a"><button name="a"/></stack><button name="b" at="fill" show="step:b"/>
        <button name="c" at="fill" show="step:c"/></panel>)");
    const auto step = panel->GetController("step");
    // Each button leads one step on. Unlike the page in the test before, these parts are not
    // marked as apart, so quick taps are passed on to them.
    for (const char* name : {"a", "b", "c"})
        panel->GetChild(name)->onClick.Add(this,
                                           [step](Event&) { step->SetSelectedIndex(step->GetSelectedIndex() + 1); });
    // Three taps in the same place lead from a over b and c to d. Had one of them been swallowed,
    // the step would be an earlier one.
    for (int taps = 0; taps < 3; taps++) {
        Touch(Kind::TouchBegin, {960, 540});
        Touch(Kind::TouchEnd, {960, 540});
        Frame(0.1);
    }
    EXPECT_EQ(step->GetSelectedPage(), "d");
}

TEST_F(TouchTest, WhoTapsQuicklyMeansTheRowsThatMoveUp)
{
    // The list makes its rows from this component, which it finds by the name of the package and
    // of the component.
    Package::Add(R"(<package name="rows"><component name="Row" size="600 200">
        <button name="cross" size="100 100"/></component></package>)");
    const auto list = Show<ui::List>(R"(<list item="ui://rows/Row" flow="column"/>)");
    for (int i = 0; i < 3; i++) {
        const auto row = list->AddItem();
        // The cross gives its own row back to the list, and the rows after it move up by one.
        row->GetChild("cross")->onClick.Add(this, [list, row](Event&) { list->ReturnItem(row); });
    }
    // Worked out once, because the first row is gone after the first tap. The finger stays where
    // it is while the next cross comes to it.
    const Vector2 place = Middle(list->GetChild(0).As<ui::Container>()->GetChild("cross"));
    // Counts the rows that should remain: 2, 1 and 0. A swallowed tap would leave one too many.
    for (int left = 2; left >= 0; left--) {
        Touch(Kind::TouchBegin, place);
        Touch(Kind::TouchEnd, place);
        Frame(0.15);
        EXPECT_EQ(list->CountChildren(), left);
    }
}

TEST_F(TouchTest, TheSecondOfTwoTapsOnAChoiceStaysWithItsList)
{
    const auto panel = Show(R"(<panel><column><combo name="combo"/><button name="below" grow="1"/></column></panel>)");
    Follow(panel->GetChild("below"), {{"below", &ui::Node::onClick}});
    const auto combo = panel->GetChild<ui::ComboBox>("combo");
    combo->SetItems({{"One", "1"}, {"Two", "2"}});
    Tap(combo);
    // Keeps the tap that opened the list apart from the taps on the choice.
    Frame(0.5);
    // The opened list hangs at the root of the stage, not inside the combo.
    const auto list = ui::Stage::GetRoot()->GetChild(0).As<ui::Container>()->GetChild<ui::List>("list");
    // Kept before the taps, since the first one closes the list. The second then meets the place
    // where the button below lies, and must not click it.
    const Vector2 place = Middle(list->GetChild(1));
    for (int taps = 0; taps < 2; taps++) {
        Touch(Kind::TouchBegin, place);
        Touch(Kind::TouchEnd, place);
        Frame(0.1);
    }
    EXPECT_EQ(combo->GetValue(), "2");
    EXPECT_EQ(told, "");
}

TEST_F(TouchTest, TheEndGoesWhereTheTouchBegan)
{
    const auto panel =
        Show(R"(<panel><row><component name="a" size="300"/><component name="b" size="300"/></row></panel>)");
    const auto a = panel->GetChild("a"), b = panel->GetChild("b");
    Follow(a, {{"begin", &ui::Node::onTouchBegin}, {"end", &ui::Node::onTouchEnd}, {"click", &ui::Node::onClick}});
    Follow(b, {{"b", &ui::Node::onTouchEnd}, {"b", &ui::Node::onClick}});
    // The finger lifts over b, but both signals go to a, and there is no click because the touch
    // ended elsewhere.
    Drag(Middle(a), Middle(b));
    EXPECT_EQ(told, "begin end ");
    Touch(Kind::TouchBegin, Middle(a));
    // A cancelled touch tells its end as well, so whoever waits for it is released, but it is no
    // click.
    Touch(Kind::TouchCancel, Middle(a));
    EXPECT_EQ(told, "begin end begin end ");
    // Its node is gone before the finger lifts.
    Touch(Kind::TouchBegin, Middle(a));
    a->Destroy();
    // Lets the node go before the finger lifts. The end then has no receiver, and b doesn't
    // inherit it.
    Frame();
    Touch(Kind::TouchEnd, Middle(b));
    EXPECT_EQ(told, "begin end begin end begin ");
}

TEST_F(TouchTest, ALongPressMayBecomeASwipeAndNeverAClick)
{
    const auto layer = Show(R"(<panel/>)");
    layer->longPressSeconds = 0.25f;
    Follow(layer, {{"press", &ui::Node::onLongPress}, {"swipe", &ui::Node::onSwipe}, {"click", &ui::Node::onClick}});
    const Vector2 place(500, 500);
    Touch(Kind::TouchBegin, place);
    // 0.2 seconds are short of the 0.25 for a long press; the 0.06 after them bring it to 0.26.
    Frame(0.2);
    EXPECT_EQ(told, "");
    Frame(0.06);
    // The press stays open while the swipe begins, moves and ends inside it. On lifting, the swipe
    // ends first, then the press, and no click follows.
    Touch(Kind::TouchMove, place + Vector2(60, 0));
    Touch(Kind::TouchMove, place + Vector2(90, 0));
    Touch(Kind::TouchEnd, place + Vector2(90, 0));
    EXPECT_EQ(told, "press swipe swipe~ swipe. press. ");
}

// A frame that takes 400 milliseconds gets all at once what fingers did meanwhile.
TEST_F(TouchTest, LateFramesUnderstandFingers)
{
    const auto layer = Show(R"(<panel/>)");
    layer->longPressSeconds = 0.25f;
    Follow(layer, {{"press", &ui::Node::onLongPress},
                   {"swipe", &ui::Node::onSwipe},
                   {"click", &ui::Node::onClick},
                   {"twice", &ui::Node::onDoubleClick}});
    struct Step {
        // Seconds since the start of the case, not since the step before.
        double time;
        Kind kind;
        float x;
    };
    // What counts is the time of the touches, not the frame they arrive in. Between the two taps
    // lie 0.35 seconds from lift to touch, too long for a double click; the double tap has 0.15.
    // The press lasts 0.3 seconds, more than the 0.25 needed, though both its steps reach the
    // stage in one frame.
    const struct {
        const char* what;
        std::vector<Step> steps;
        const char* told;
    } cases[] = {
        {"a tap", {{0.05, Kind::TouchBegin, 0}, {0.15, Kind::TouchEnd, 0}}, "click "},
        {"a tap over the border of two frames", {{0.35, Kind::TouchBegin, 0}, {0.45, Kind::TouchEnd, 0}}, "click "},
        {"two taps",
         {{0, Kind::TouchBegin, 0}, {0.1, Kind::TouchEnd, 0}, {0.45, Kind::TouchBegin, 0}, {0.5, Kind::TouchEnd, 0}},
         "click click "},
        {"a double tap",
         {{0.3, Kind::TouchBegin, 0}, {0.35, Kind::TouchEnd, 0}, {0.5, Kind::TouchBegin, 0}, {0.6, Kind::TouchEnd, 0}},
         "click click twice "},
        {"a swipe",
         {{0.3, Kind::TouchBegin, 0}, {0.41, Kind::TouchMove, 99}, {0.7, Kind::TouchEnd, 99}},
         "swipe swipe. "},
        {"a press", {{0.05, Kind::TouchBegin, 0}, {0.35, Kind::TouchEnd, 0}}, "press press. "},
        {"a press that moves on",
         {{0, Kind::TouchBegin, 0}, {0.3, Kind::TouchMove, 99}, {0.35, Kind::TouchEnd, 99}},
         "press swipe swipe. press. "},
    };
    for (const auto& each : cases) {
        told.clear();
        // A pause of a second, so that the first tap of a case doesn't pair with the last one of
        // the case before.
        Frame(1);
        const double begin = engine::Clock::RealNow();
        auto step = each.steps.begin();
        // Two frames, at 0.4 and 0.8 seconds.
        for (double now = 0.4; now < 1; now += 0.4) {
            // The clock moves first and the touches are handed over afterwards with their earlier
            // times, as after a slow frame. Frame() would leave no room between the two.
            engine::Clock::Pass(0.4);
            // Hands over what happened before this frame; the rest waits for the next one. A touch
            // at 0.35 comes with the first frame, its end at 0.45 with the second.
            for (; step != each.steps.end() && step->time < now; step++)
                ui::Stage::Take({.kind = step->kind, .place = {500 + step->x, 500}, .time = begin + step->time});
            engine::Loop::Frame();
        }
        EXPECT_EQ(told, each.told) << each.what;
    }
}

TEST_F(TouchTest, ATooltipGoesWithWhatItIsAbout)
{
    const auto button = Show(R"(<panel><button name="a" size="300" tooltip="Here"/></panel>)")->GetChild("a");
    Tap(button);
    Frame(0.1);
    // What Show opens doesn't count among the children of the root, so the one child is the
    // tooltip.
    EXPECT_EQ(ui::Stage::GetRoot()->CountChildren(), 1);
    // Nobody touches anything here: the tooltip leaves because its button is no longer seen.
    button->SetVisible(false);
    Frame(0.1);
    EXPECT_EQ(ui::Stage::GetRoot()->CountChildren(), 0);
    button->SetVisible(true);
    Tap(button);
    // The frame inside Show is enough for the tooltip to go.
    Show(R"(<panel opaque="true"/>)");
    EXPECT_EQ(ui::Stage::GetRoot()->CountChildren(), 0) << "it lies over what has opened";
}

TEST_F(TouchTest, ATooltipShowsNoMarks)
{
    const auto panel = Show(R"(<panel><row><button name="a" size="300" tooltip="Only [color=good]here[/color]"/>
        <button name="b" size="300" tooltip="Only here"/></row></panel>)");
    std::vector<float> widths;
    for (const char* name : {"a", "b"}) {
        Frame(1);
        Tap(panel->GetChild(name));
        // If the marks were shown as letters, the first tooltip would be wider than the second.
        widths.push_back(ui::Stage::GetRoot()->GetChild(0)->GetWidth());
    }
    EXPECT_FLOAT_EQ(widths[0], widths[1]);
}

TEST_F(TouchTest, TwoFingersPinch)
{
    const auto layer = Show(R"(<panel/>)");
    Follow(layer, {{"click", &ui::Node::onClick}, {"swipe", &ui::Node::onSwipe}, {"pinch", &ui::Node::onPinch}});
    float scale = 1;
    // Each event carries the factor since the one before, so the product is the whole change. The
    // end adds nothing to it.
    layer->onPinch.Add(this, [&](Event& event) { scale *= event.phase == Phase::End ? 1 : event.scale; });
    for (const auto& [begins, expected] :
         {std::pair(400, "pinch pinch~ pinch. "), std::pair(300, "swipe swipe. pinch pinch~ pinch. ")}) {
        // The fingers are 200 apart when the second comes down, then 300, then 400: 1.5 times 4/3
        // makes 2. In the second round the first finger has already moved by 100, so a swipe is
        // under way, which ends before the pinch begins.
        told.clear();
        scale = 1;
        Touch(Kind::TouchBegin, {begins, 500}, 1);
        Touch(Kind::TouchMove, {400, 500}, 1);
        Touch(Kind::TouchBegin, {600, 500}, 2);
        Touch(Kind::TouchMove, {700, 500}, 2);
        Touch(Kind::TouchMove, {300, 500}, 1);
        Touch(Kind::TouchEnd, {300, 500}, 1);
        // The finger that is left moves on, but this becomes neither a swipe nor a click.
        Touch(Kind::TouchMove, {800, 500}, 2);
        Touch(Kind::TouchEnd, {800, 500}, 2);
        EXPECT_NEAR(scale, 2, 0.001);
        EXPECT_EQ(told, expected);
    }
}

TEST_F(TouchTest, APanelInTheWorldWinsOverTheLayerBehindIt)
{
    const auto layer =
        Show(R"(<panel><component name="touch"/><graph name="button" size="200 200" at="left top"/></panel>)");
    Follow(layer->GetChild("touch"), {{"layer", &ui::Node::onClick}});
    Follow(layer->GetChild("button"), {{"button", &ui::Node::onClick}});
    const auto eye = engine::Object::Make("Camera");
    eye->Add<engine::Camera>();
    // Ten units in front of the origin, where the sign stands, so the sign appears in the middle
    // of the screen.
    eye->SetPosition({0, 0, -10});
    const auto sign = Show(R"(<component size="200 100" opaque="true"/>)", ui::Host::Space::World);
    Follow(sign, {{"sign", &ui::Node::onClick}});

    const Vector2 middle = Middle(sign);
    EXPECT_NEAR(middle.x, 960, 0.5);
    EXPECT_NEAR(middle.y, 540, 0.5);
    Tap(sign);
    Frame(1);
    // Beside the sign, so the tap falls through to the layer.
    Touch(Kind::TouchBegin, middle + Vector2(0, 200));
    Touch(Kind::TouchEnd, middle + Vector2(0, 200));
    Frame(1);
    // But not over a button of the screen.
    const auto world = host;
    // Moves the sign up and to the left, to the corner where the button lies.
    world->Owner().SetPosition(engine::Vector3(-9.1f, 4.5f, 0));
    Tap(layer->GetChild("button"));
    Frame(1);
    // Nor over what has opened there, though one sees through it.
    world->Owner().SetPosition(engine::Vector3(0));
    const auto window = Show(R"(<panel><component name="touch"/></panel>)");
    // The window is opened after the sign has returned to the middle, and its empty component
    // takes the tap that the one in the layer lost to the sign.
    host->SetDepth(ui::Depth::Window);
    Follow(window->GetChild("touch"), {{"window", &ui::Node::onClick}});
    Tap(sign);
    EXPECT_EQ(told, "sign layer button window ");
}

}
