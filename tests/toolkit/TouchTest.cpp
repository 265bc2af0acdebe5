#include "engine/space/Camera.h"
#include "tests/toolkit/ToolkitTest.h"
#include "toolkit/widgets/ComboBox.h"
#include "toolkit/widgets/List.h"

namespace {

using Kind = engine::InputEvent::Kind;
using Phase = Event::Phase;

class TouchTest : public ToolkitTest {
protected:
    // Every signal of the node writes its name down.
    void Follow(const Ref<ui::Node>& node, std::vector<std::pair<const char*, ui::Signal ui::Node::*>> signals)
    {
        for (const auto& [name, signal] : signals)
            ((*node).*signal).Add(this, [this, name = name](Event& event) {
                told += name;
                if (event.phase != Phase::Begin) told += event.phase == Phase::Move ? "~" : ".";
                told += " ";
            });
    }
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
        if (event.clicks == 2) event.Stop();
    });
    Tap(inner);
    EXPECT_EQ(told, "inner outer ");
    Tap(inner);
    EXPECT_EQ(told, "inner outer inner ");
    Frame(1);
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
    Tap(panel->GetChild("new"));
    EXPECT_EQ(told, "news ");
}

// Who taps a button twice, though the first tap has closed its window, doesn't want what stands below, also when the
// second tap is not a quick one.
TEST_F(TouchTest, TheSecondOfTwoTapsStaysWithAWindowThatHasClosed)
{
    const auto below = Show(R"(<button size="1920 1080"/>)");
    Follow(below, {{"below", &ui::Node::onClick}});
    const auto window = Show(R"(<button size="1920 1080"/>)");
    window->onClick.Add(this, [owner = host](Event&) { owner->Owner().Destroy(); });
    Tap(window);
    Frame(0.6);
    ASSERT_FALSE(window);
    Tap(below);
    EXPECT_EQ(told, "");
    Frame(0.5);
    Tap(below);
    EXPECT_EQ(told, "below ");
}

// A question that has opened under his finger is read before it is answered.
TEST_F(TouchTest, TheSecondOfTwoTapsAnswersNoWindowThatHasOpened)
{
    const auto window = Show(R"(<button size="1920 1080"/>)");
    Tap(window);
    const auto question = Show(R"(<button size="1920 1080"/>)");
    Follow(question, {{"yes", &ui::Node::onClick}});
    Frame(0.6);
    Tap(question);
    EXPECT_EQ(told, "");
    Frame(0.5);
    Tap(question);
    EXPECT_EQ(told, "yes ");
}

// A finger doesn't come down twice in the same place. Who means something else close by needs longer to get there.
TEST_F(TouchTest, ADoubleTapThatStraysAnswersNoWindowThatHasOpened)
{
    for (const double late : {0., 1.5})
        for (const double seconds : {0.2, 0.5}) {
            Frame(20);
            told.clear();
            Tap(Show(R"(<button size="1920 1080"/>)"));
            Frame(late);
            Follow(Show(R"(<button size="1920 1080"/>)"), {{"yes", &ui::Node::onClick}});
            Frame();
            Frame(seconds);
            Touch(Kind::TouchBegin, {1010, 560});
            Touch(Kind::TouchEnd, {1010, 560});
            EXPECT_EQ(told, seconds < 0.3 ? "" : "yes ") << late;
        }
}

// The servers are slow, and he taps once more, or twice, just when their answer opens it.
TEST_F(TouchTest, ImpatientTapsAnswerNoWindowThatOpensLate)
{
    for (const std::vector<double>& pauses : {std::vector{0.5}, std::vector{0.1, 0.1}}) {
        Frame(20);
        told.clear();
        Tap(Show(R"(<button size="1920 1080"/>)"));
        Frame(1.5);
        const auto question = Show(R"(<button size="1920 1080"/>)");
        Follow(question, {{"yes", &ui::Node::onClick}});
        Frame();
        for (const double pause : pauses) {
            Frame(pause);
            Tap(question);
            EXPECT_EQ(told, "") << pause;
        }
        Frame(0.9);
        Tap(question);
        EXPECT_EQ(told, "yes ");
    }
}

// He has tapped on the sign for waiting, too, and goes on in the window below as soon as that is free.
TEST_F(TouchTest, AWindowThatWasOnlyCoveredTakesTheNextTap)
{
    const auto window = Show(R"(<button size="1920 1080"/>)");
    Follow(window, {{"more", &ui::Node::onClick}});
    Tap(window);
    const auto sign = Show(R"(<button size="1920 1080"/>)");
    Frame();
    Frame(1);
    Tap(sign);
    Frame(0.5);
    sign->SetVisible(false);
    Frame(0.5);
    Tap(window);
    EXPECT_EQ(told, "more more ");
}

// However often he taps on the sign for waiting, and whether the window stands below it already.
TEST_F(TouchTest, ImpatientTapsOnTheSignForWaitingAnswerNoWindowAfterIt)
{
    for (const bool isBelow : {false, true})
        for (int taps = 0; taps < 4; taps++) {
            Frame(20);
            told.clear();
            Tap(Show(R"(<button size="1920 1080"/>)"));
            const auto question = Show(R"(<button size="1920 1080"/>)");
            question->SetVisible(isBelow);
            Follow(question, {{"yes", &ui::Node::onClick}});
            const auto sign = Show(R"(<component size="1920 1080" opaque="true"/>)");
            host->SetDepth(ui::Depth::Loading);
            for (int i = 0; i < taps; i++) {
                Frame(0.7);
                Tap(sign);
            }
            Frame(0.6);
            sign->SetVisible(false);
            question->SetVisible(true);
            Frame();
            Frame(0.2);
            Tap(question);
            EXPECT_EQ(told, "") << taps << " taps, below " << isBelow;
            Frame(0.8);
            Tap(question);
            EXPECT_EQ(told, "yes ") << taps << " taps, below " << isBelow;
        }
}

// As when a menu opens where its button was. Only the second tap comes to nothing, also when it is not a quick one.
TEST_F(TouchTest, TheSecondOfTwoTapsIsNotForAButtonThatTookThePlaceOfTheFirst)
{
    const auto panel = Show(R"(<panel><controller name="step" pages="a b c d"/>
        <stack at="fill" show="step:a"><button name="a"/></stack><button name="b" at="fill" show="step:b"/>
        <button name="c" at="fill" show="step:c"/><button name="d" at="fill" show="step:d"/></panel>)");
    const auto step = panel->GetController("step");
    for (const char* name : {"a", "b", "c"})
        panel->GetChild(name)->onClick.Add(this,
                                           [step](Event&) { step->SetSelectedIndex(step->GetSelectedIndex() + 1); });
    for (const double pause : {0.2, 0.6}) {
        step->SetSelectedIndex(0);
        Frame(2);
        std::string steps;
        for (int taps = 0; taps < 4; taps++) {
            Touch(Kind::TouchBegin, {960, 540});
            Touch(Kind::TouchEnd, {960, 540});
            Frame(pause);
            steps += step->GetSelectedPage();
        }
        EXPECT_EQ(steps, "bbcd") << pause;
    }
}

// The same where a page opens over its button, which stays.
TEST_F(TouchTest, TheSecondOfTwoTapsIsNotForAPageThatLiesOverTheFirst)
{
    const auto panel = Show(R"(<panel><controller name="list" pages="off on"/><button name="open" at="fill"/>
        <button name="first" at="fill" show="list:on"/></panel>)");
    panel->GetChild("open")->onClick.Add(this, [&](Event&) { panel->GetController("list")->SetSelectedIndex(1); });
    Follow(panel->GetChild("first"), {{"first", &ui::Node::onClick}});
    Tap(panel);
    Frame(0.3);
    Tap(panel);
    EXPECT_EQ(told, "");
    Frame(0.9);
    Tap(panel);
    EXPECT_EQ(told, "first ");
}

// Whoever just misses a button hits the ground around it, and taps once more. Other things stand on that ground, too.
TEST_F(TouchTest, WhoMissesAButtonHitsItWithTheNextTap)
{
    const auto panel = Show(R"(<panel><button name="ground" at="fill"/><button size="400 300" at="centre"/>
        <button name="ok" size="100 100" at="left top" x="200" y="200"/></panel>)");
    Follow(panel->GetChild("ground"), {{"ground", &ui::Node::onClick}});
    Follow(panel->GetChild("ok"), {{"ok", &ui::Node::onClick}});
    for (const float x : {195.f, 210.f}) {
        Touch(Kind::TouchBegin, {x, 250});
        Touch(Kind::TouchEnd, {x, 250});
        Frame(0.4);
    }
    EXPECT_EQ(told, "ground ok ");
}

TEST_F(TouchTest, WhoTapsQuicklyMeansTheRowsThatMoveUp)
{
    Package::Add(R"(<package name="rows"><button name="Row" size="600 200"/></package>)");
    const auto list = Show<ui::List>(R"(<list item="ui://rows/Row" flow="column"/>)");
    for (int i = 0; i < 3; i++)
        list->AddItem()->onClick.Add(this, [list](Event& event) { list->ReturnItem(event.sender); });
    for (int left = 2; left >= 0; left--) {
        Touch(Kind::TouchBegin, {300, 100});
        Touch(Kind::TouchEnd, {300, 100});
        Frame(0.2);
        EXPECT_EQ(list->CountChildren(), left);
    }
}

// As a list that has been left with a choice: its rows go back to their pool.
TEST_F(TouchTest, TheSecondOfTwoTapsIsNotForWhatLiesBelowAListThatHasClosed)
{
    Package::Add(R"(<package name="rows"><button name="Row" size="1920 200"/></package>)");
    const auto panel = Show(R"(<panel><button name="below" at="fill"/>
        <list name="list" at="fill" item="ui://rows/Row" flow="column"/></panel>)");
    Follow(panel->GetChild("below"), {{"below", &ui::Node::onClick}});
    const auto list = panel->GetChild<ui::List>("list");
    list->AddItem()->onClick.Add(this, [list](Event&) {
        list->ReturnItems();
        list->SetVisible(false);
    });
    for (const char* expected : {"", "", "below "}) {
        Touch(Kind::TouchBegin, {300, 100});
        Touch(Kind::TouchEnd, {300, 100});
        EXPECT_EQ(told, expected);
        Frame(0.2);
    }
}

// Only the second tap comes to nothing.
TEST_F(TouchTest, WhoGoesOnTappingPassesThroughSeveralWindows)
{
    Ref<ui::Node> lowest;
    for (int windows = 0; windows < 4; windows++) {
        const auto window = Show(R"(<button size="1920 1080"/>)");
        window->onClick.Add(this, [owner = host](Event&) { owner->Owner().Destroy(); });
        if (!lowest) lowest = window;
    }
    for (int taps = 0; taps < 5; taps++) {
        Touch(Kind::TouchBegin, {960, 540});
        Touch(Kind::TouchEnd, {960, 540});
        Frame(0.2);
    }
    EXPECT_FALSE(lowest);
}

TEST_F(TouchTest, TheSecondOfTwoTapsOnAChoiceStaysWithItsList)
{
    const auto panel = Show(R"(<panel><column><combo name="combo"/><button name="below" grow="1"/></column></panel>)");
    Follow(panel->GetChild("below"), {{"below", &ui::Node::onClick}});
    const auto combo = panel->GetChild<ui::ComboBox>("combo");
    combo->SetItems({{"One", "1"}, {"Two", "2"}});
    Tap(combo);
    Frame(0.5);
    const auto list = ui::Stage::GetRoot()->GetChild(0).As<ui::Container>()->GetChild<ui::List>("list");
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
    Drag(Middle(a), Middle(b));
    EXPECT_EQ(told, "begin end ");
    Touch(Kind::TouchBegin, Middle(a));
    Touch(Kind::TouchCancel, Middle(a));
    EXPECT_EQ(told, "begin end begin end ");
    // Its node is gone before the finger lifts.
    Touch(Kind::TouchBegin, Middle(a));
    a->Destroy();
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
    Frame(0.2);
    EXPECT_EQ(told, "");
    Frame(0.06);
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
        double time;
        Kind kind;
        float x;
    };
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
        Frame(1);
        const double begin = engine::Clock::RealNow();
        auto step = each.steps.begin();
        for (double now = 0.4; now < 1; now += 0.4) {
            engine::Clock::Pass(0.4);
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
    EXPECT_EQ(ui::Stage::GetRoot()->CountChildren(), 1);
    button->SetVisible(false);
    Frame(0.1);
    EXPECT_EQ(ui::Stage::GetRoot()->CountChildren(), 0);
    button->SetVisible(true);
    Tap(button);
    Show(R"(<panel opaque="true"/>)");
    EXPECT_EQ(ui::Stage::GetRoot()->CountChildren(), 0) << "it lies over what has opened";
}

TEST_F(TouchTest, TwoFingersPinch)
{
    const auto layer = Show(R"(<panel/>)");
    Follow(layer, {{"click", &ui::Node::onClick}, {"swipe", &ui::Node::onSwipe}, {"pinch", &ui::Node::onPinch}});
    float scale = 1;
    layer->onPinch.Add(this, [&](Event& event) { scale *= event.phase == Phase::End ? 1 : event.scale; });
    for (const auto& [begins, expected] :
         {std::pair(400, "pinch pinch~ pinch. "), std::pair(300, "swipe swipe. pinch pinch~ pinch. ")}) {
        told.clear();
        scale = 1;
        Touch(Kind::TouchBegin, {begins, 500}, 1);
        Touch(Kind::TouchMove, {400, 500}, 1);
        Touch(Kind::TouchBegin, {600, 500}, 2);
        Touch(Kind::TouchMove, {700, 500}, 2);
        Touch(Kind::TouchMove, {300, 500}, 1);
        Touch(Kind::TouchEnd, {300, 500}, 1);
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
    eye->SetPosition({0, 0, -10});
    const auto sign = Show(R"(<component size="200 100" opaque="true"/>)", ui::Host::Space::World);
    Follow(sign, {{"sign", &ui::Node::onClick}});

    const Vector2 middle = Middle(sign);
    EXPECT_NEAR(middle.x, 960, 0.5);
    EXPECT_NEAR(middle.y, 540, 0.5);
    Tap(sign);
    Frame(1);
    Touch(Kind::TouchBegin, middle + Vector2(0, 200));
    Touch(Kind::TouchEnd, middle + Vector2(0, 200));
    Frame(1);
    // But not over a button of the screen.
    const auto world = host;
    world->Owner().SetPosition(engine::Vector3(-9.1f, 4.5f, 0));
    Tap(layer->GetChild("button"));
    Frame(1);
    // Nor over what has opened there, though one sees through it.
    world->Owner().SetPosition(engine::Vector3(0));
    const auto window = Show(R"(<panel><component name="touch"/></panel>)");
    host->SetDepth(ui::Depth::Window);
    Follow(window->GetChild("touch"), {{"window", &ui::Node::onClick}});
    Tap(sign);
    EXPECT_EQ(told, "sign layer button window ");
}

}
