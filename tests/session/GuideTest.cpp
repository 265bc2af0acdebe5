/*
 * These tests check how GuideManager turns configuration rows into guide panels: dialogues, taps,
 * pictures, and the hand that leads through a mission. A test puts in its rows, fires a trigger
 * such as CheckCommandGuide, InitMissionGuide or the opening of a window, lets time run with
 * Settle or Pass, and then clicks the panel that has come up. The fixture is itself the
 * GuideScene, so what the guide asks of the battlefield is answered from the fixture's own fields.
 * The guide, Session and the rows are shared state, so rows have to be in place before the trigger
 * that reads them.
 */
#include "config/tables/guide.h"
#include "client/core/Session.h"
#include "client/session/guide/GuideManager.h"
#include "client/session/guide/GuideScene.h"
#include "client/session/guide/PanelGuide.h"
#include "client/session/guide/PanelGuideExplainMain.h"
#include "client/session/guide/PanelGuideMessage.h"
#include "client/session/guide/PanelGuideTap.h"
#include "client/session/guide/PanelStoryDialogueAndPointMain.h"
#include "client/session/guide/PanelStoryDialogueMain.h"
#include "client/ui/boxes/PanelTextDialog.h"
#include "client/ui/panels/SkeinManager.h"
#include "config/tables/mission.h"
#include "config/tables/tech.h"
#include "engine/device/Preferences.h"
#include "tests/fixtures/Content.h"
#include "tests/fixtures/LoggedIn.h"
#include "toolkit/design/Package.h"
#include "toolkit/stage/Host.h"
#include "toolkit/stage/Stage.h"
#include "toolkit/widgets/Builder.h"
#include "toolkit/widgets/Button.h"
#include "tools/folders/Folders.h"

#include <gmock/gmock.h>

// An empty component, there only so that Session::Battle has something to point to.
struct BattleRoot : Component {};

// A role that has played nothing yet, and a battlefield with one tank on it.
class GuideTest : public LoggedIn, protected GuideScene {
protected:
    // The one weapon that FindOwn answers to. Rows name the same number as text, "1003", in
    // _objectType.
    static constexpr int32_t Tank = 1003;

    GuideTest() : LoggedIn({.registerTime = 1767254400000})
    {
        // The guide talks to the battlefield through this pointer, so it is set before a test can
        // trigger anything, and the destructor takes it back.
        GuideScene::Set(this);
        // Rows with conditionId 1 carry this same 4 as "4" in _conditionValue, which is how a step
        // for entering a battle comes to match.
        Session::EnterBattleData->battleId = 4;
        // The second sentence is put in first on purpose. The tests expect "Take the bridge."
        // before "And hold it.", so subStepId must decide the order and not the place of a row.
        Content::SetRows<TGuideEffectDialogue>(
            {{.id = 1, .subStepId = 2, ._roleOneImg = "speaker", ._roleOneName = "Ada", ._dialogue = "And hold it."},
             {.id = 1,
              .subStepId = 1,
              .background = 1,
              ._roleOneImg = "speaker",
              ._roleOneName = "Ada",
              ._dialogue = "Take the bridge."}});
        // The path names a node of the window that is open at the time, here the close button of a
        // text dialog.
        Content::SetRows<TGuideEffectPointDialogue>({{.id = 1,
                                                      ._value = "/close",
                                                      ._roleOneImg = "speaker",
                                                      ._roleOneName = "Ada",
                                                      ._dialogue = "Close it here."}});
        guide = GuideManager::Instance();
    }
    ~GuideTest() override
    {
        // Both pointers are static and outlive the fixture. If they stayed, the next test would
        // find a battlefield that is gone, or a battle that it never began.
        GuideScene::Set(nullptr);
        Session::Battle = nullptr;
    }

    // Gives nothing for another weapon, and nothing for the tank while isInView is false. Tests
    // switch that flag to let the tank come into view while the guide is waiting.
    std::optional<MapObjId> FindOwn(int32_t weapon) override
    {
        return weapon == Tank && isInView ? std::optional(tank) : std::nullopt;
    }
    std::optional<Vector2> PlaceOf(const MapObjId&) override { return Vector2(500, 700); }
    // Only notes the id, so that a test can compare it with the object it meant.
    void Tap(const MapObjId& id) override { tapped = id; }
    // Null until a test has built a screen; tests that need none leave it so.
    Ref<ui::Container> MainPanel() override { return screen; }
    // The weapon is ignored: whatever is looked for, the capital is found. Whether it counts as
    // seen is up to SeesCapital, which shares isInView with FindOwn.
    std::optional<MapObjId> FindNearCapital(int32_t) override { return capital; }
    bool IsSelected(const MapObjId& id) override { return id == capital; }
    bool SeesCapital() override { return isInView; }

    void Steps(std::vector<GuideMain> rows) { Content::SetRows<TGuideMain>(std::move(rows)); }
    template <class T>
    Ref<T> Shown() const
    {
        // Looks in the scene anew at each call. The result is false in a condition when there is
        // no such panel, which the tests use to check that one has gone.
        return Scene::Get<T>();
    }

    // The hand lets a tap on its target through.
    void TapThrough(const Ref<ui::Node>& target, float part = 0.5f)
    {
        ui::Event tap;
        // The part is a share of both width and height: 0.5 is the middle, and 0.25 on a node of
        // 200 by 100 is the point 50, 25. The event carries a place on the stage, hence ToStage.
        tap.place = target->ToStage(target->GetSize() * part);
        const auto hand = Shown<PanelGuide>();
        // A failure here leaves only this helper. The calling test runs on, and its own checks
        // then fail as well.
        ASSERT_TRUE(hand);
        hand->OnHandClick(tap);
        Settle();
    }

    // The screen of a battle's techniques, and a mission that leads through it.
    void ShowTechniques(const MissionguideConfig& mission)
    {
        Content::Add(InSource("tests/session/content"));
        Content::SetRows<TMissionguideConfig>({mission});
        Session::Battle = Object::Make("Battle")->Add<BattleRoot>();
        screen = ui::Builder::CreateFrom("ui://样例3/战场科技_主界面");
        // The screen hangs directly on the stage and was not opened as a panel, so a test that
        // calls this destroys it itself at its end.
        ui::Stage::GetRoot()->AddChild(screen);
    }

    Ref<GuideManager> guide;
    Ref<ui::Container> screen;
    // Both ids have the same owner and differ in the instance alone, so a mix-up of the two shows
    // in a comparison.
    const MapObjId capital{.owner = 7, .instance = 1};
    const MapObjId tank{.owner = 7, .instance = 3};
    // One switch for two questions: whether the own tank is found, and whether the capital is
    // seen.
    bool isInView = true;
    MapObjId tapped;
};

// Step 5 has three rows, but only its first shows a panel: 77 is an effect without one, and the
// last row names no effect. Neither may hold up the chain, because step 6, which has conditionId
// 0, has to follow without a trigger of its own.
TEST_F(GuideTest, AStepPlaysItsEffectsOnce)
{
    Steps({{.stepId = 5, .conditionId = 1, ._conditionValue = "4", .effectType = 2, ._effectId = "1"},
           {.stepId = 5, .substepId = 1, .conditionId = 1, .effectType = 77},
           {.stepId = 5, .substepId = 2, .conditionId = 6, ._conditionValue = "6"},
           {.stepId = 6, .conditionId = 0, .effectType = 2, ._effectId = "1"}});
    // The value 4 fits the row, but the row's condition is about entering a battle and not about a
    // command, so no step is found and the answer is 0. A match answers with its stepId, as the
    // next line shows.
    EXPECT_EQ(guide->CheckCommandGuide(4), 0);
    EXPECT_EQ(guide->CheckEnterBattleGuide(), 5);
    Settle();
    // The loop below reads through this request, so the test has to stop here if none was sent.
    ASSERT_TRUE(server.Last<LobbyGuideStepSaveReq>());
    EXPECT_TRUE(UIManager::Instance()->IsShowGuidePanel());
    // Both steps tell the same.
    for (int step : {5, 6}) {
        // The step is already saved when its first sentence is on the screen, not only after the
        // last click.
        EXPECT_EQ(server.Last<LobbyGuideStepSaveReq>()->step, step);
        const auto dialogue = Shown<PanelStoryDialogueMain>();
        EXPECT_EQ(Text(dialogue->Panel), "Ada  Take the bridge.");
        if (step == 5) Picture("dialogue.png");
        Click(dialogue, "OnNextClick");
        EXPECT_EQ(Text(dialogue->Panel), "Ada  And hold it.");
        Click(dialogue, "OnNextClick");
    }
    EXPECT_FALSE(Shown<PanelStoryDialogueMain>());
    EXPECT_FALSE(UIManager::Instance()->IsShowGuidePanel());
    // The answer is still 5, because it tells which step matches and not whether it plays. That
    // nothing plays a second time shows only in the missing dialogue.
    EXPECT_EQ(guide->CheckEnterBattleGuide(), 5);
    Settle();
    EXPECT_FALSE(Shown<PanelStoryDialogueMain>());
}

// Opening the window fires the condition that names its class. The three rows then play in the
// order of substepId: a dialogue with a frame (effectType 4), a tap (1) and a picture (3). Each
// comes up only when the one before has been clicked away.
TEST_F(GuideTest, AnOpenedPanelIsExplained)
{
    Steps({{.stepId = 5, .conditionId = 3, ._conditionValue = "PanelTextDialog", .effectType = 4, ._effectId = "1"},
           {.stepId = 5, .substepId = 1, .conditionId = 3, .effectType = 1, ._effectId = "2"},
           {.stepId = 5, .substepId = 2, .conditionId = 3, .effectType = 3, ._effectId = "speaker"}});
    Content::SetRows<TGuideEffectTap>({{.id = 2, .forced = 2, ._objectType = "/close", ._value = "Tap here"}});
    Open<PanelTextDialog>("Rules", "Be brave.");
    const auto dialogue = Shown<PanelStoryDialogueAndPointMain>();
    ASSERT_TRUE(dialogue);
    // The frame around the close button is checked after half a second, not at once with the
    // dialogue.
    Pass(0.5);
    EXPECT_TRUE(IsShown(dialogue->Point));
    Picture("dialogue_point.png");
    Click(dialogue, "OnNextClick");

    const auto tap = Shown<PanelGuideTap>();
    Picture("guide_tap.png");
    Click(tap, "OnHandClick");
    EXPECT_TRUE(IsOpen<PanelTextDialog>()) << "only what is pointed at can be tapped";
    // This click goes through to the button at "/close", so it closes the window and also ends the
    // tap, after which the picture follows.
    Click(tap, "Point");
    EXPECT_FALSE(IsOpen<PanelTextDialog>());

    const auto picture = Shown<PanelGuideExplainMain>();
    ASSERT_TRUE(picture);
    Picture("guide_explain.png");
    Click(picture, "OnCloseClick");
    EXPECT_FALSE(UIManager::Instance()->IsShowGuidePanel());
}

// The guide keeps looking for a target that is not there yet, but not without end. A tank that
// appears after 4 seconds is still found within another 1.1 seconds, while after 7 seconds without
// one the panel is gone.
TEST_F(GuideTest, AnObjectIsWaitedFor)
{
    Session::Battle = Object::Make("Battle")->Add<BattleRoot>();
    Steps({{.stepId = 5, .conditionId = 2, ._conditionValue = "1", .effectType = 1, ._effectId = "2"}});
    Content::SetRows<TGuideEffectTap>({{.id = 2, .forced = 1, .type = 1, ._objectType = "1003"}});
    const auto start = [this] {
        // A step that has played is remembered under "guide_" and its stepId. Without this line
        // only the first of the starts below would show anything.
        Preferences::Remove("guide_5");
        guide->CheckCommandGuide(1);
        Settle();
        return Shown<PanelGuideTap>();
    };
    isInView = false;
    // The panel is up although the tank is out of view: for an own object it waits on the screen.
    EXPECT_TRUE(start());
    Pass(4);
    isInView = true;
    Pass(1.1);
    Click(Shown<PanelGuideTap>(), "Point");
    // The click on the panel must end as a tap on the tank itself, and Tap has noted which object
    // that was.
    EXPECT_EQ(tapped, tank);

    isInView = false;
    start();
    Pass(7);
    EXPECT_FALSE(Shown<PanelGuideTap>());
    isInView = true;
    const auto tap = start();
    // With forced at 1, a player who keeps tapping elsewhere is let go in the end. Ten taps beside
    // the target change nothing, and the eleventh closes the panel. The Ref turns false once its
    // panel is destroyed.
    for (int taps = 0; taps < 10; taps++) {
        Click(tap, "OnHandClick");
        EXPECT_TRUE(tap);
    }
    Click(tap, "OnHandClick");
    EXPECT_FALSE(tap);

    // Somebody else's is looked for around the capital.
    Content::SetRows<TGuideEffectTap>({{.id = 2, .forced = 1, .type = 2, ._objectType = "1003"}});
    // Here no panel waits: it comes up only if the capital is in view. The round without a view
    // goes first, since nothing in the loop takes the panel of the other one down again.
    for (const bool sees : {false, true}) {
        isInView = sees;
        start();
        EXPECT_EQ(bool(Shown<PanelGuideTap>()), sees);
    }
}

// The expected size is that of one item times the number of items, in both directions: 3 times 100
// is 300 and 3 times 50 is 150.
TEST_F(GuideTest, AFrameIsAsLargeAsAllItemsOfAList)
{
    ui::Package::Add(R"(<package name="rows"><component name="Row" size="100 50"/></package>)");
    screen = ui::Builder::Build(R"(<component size="1920 1080"><list id="items" item="ui://rows/Row"/></component>)");
    ui::Stage::GetRoot()->AddChild(screen);
    for (int i = 0; i < 3; i++)
        screen->GetChildById("items").As<ui::List>()->AddItem();
    Content::SetRows<TGuideEffectPointDialogue>({{.id = 1, .pointType = 1, ._value = "/items"}});
    // The panel is opened directly, so no step has to match. The 1 is the id of the row above, and
    // "/items" is a path inside the screen that is handed over.
    const auto dialogue = Open<PanelStoryDialogueAndPointMain>(1, screen, [] {});
    EXPECT_EQ(dialogue->Point->GetSize(), Vector2(300, 150));
    screen->Owner().DestroyNow();
}

// The target of the second tap lies in the dialog that the first tap opens, so it can't be found
// when the step begins. It has to be looked for when its turn comes.
TEST_F(GuideTest, TheSecondTapFindsWhatTheFirstHasOpened)
{
    Session::Battle = Object::Make("Battle")->Add<BattleRoot>();
    screen = ui::Builder::Build(R"(<component size="1920 1080"><button id="open" size="200 100"/></component>)");
    Object::Make("Screen")->Add<ui::Host>()->Show(screen);
    const Ref<ui::Node> button = screen->GetChildById("open");
    button->onClick.Add(&*guide, [](ui::Event&) { UIManager::Instance()->ShowTextDialog("Be brave."); });
    // The second row has no condition of its own. It belongs to the step by its stepId and follows
    // because of its substepId.
    Steps({{.stepId = 5, .conditionId = 2, ._conditionValue = "1", .effectType = 1, ._effectId = "2"},
           {.stepId = 5, .substepId = 1, .effectType = 1, ._effectId = "3"}});
    Content::SetRows<TGuideEffectTap>({{.id = 2, ._objectType = "/open"}, {.id = 3, ._objectType = "/close"}});
    guide->CheckCommandGuide(1);
    // Finding a target takes a moment, so time has to pass before the click on it.
    Pass(2);
    Click(Shown<PanelGuideTap>(), "Point");
    Pass(2);
    EXPECT_TRUE(IsOpen<PanelTextDialog>());
    ASSERT_TRUE(Shown<PanelGuideTap>());
    Click(Shown<PanelGuideTap>(), "Point");
    EXPECT_FALSE(IsOpen<PanelTextDialog>());
    screen->Owner().DestroyNow();
}

// The button's handler triggers step 6 from within the very tap that finishes step 5. At that
// moment the old step is still being closed, and the new one must not be lost with it.
TEST_F(GuideTest, TheLastTapOfAStepCanBeginTheNext)
{
    Session::Battle = Object::Make("Battle")->Add<BattleRoot>();
    screen = ui::Builder::Build(R"(<component size="1920 1080"><button id="open" size="200 100"/></component>)");
    Object::Make("Screen")->Add<ui::Host>()->Show(screen);
    screen->GetChildById("open")->onClick.Add(&*guide, [this](ui::Event&) { guide->CheckCommandGuide(2); });
    Steps({{.stepId = 5, .conditionId = 2, ._conditionValue = "1", .effectType = 1, ._effectId = "2"},
           {.stepId = 6, .conditionId = 2, ._conditionValue = "2", .effectType = 4, ._effectId = "1"}});
    Content::SetRows<TGuideEffectTap>({{.id = 2, ._objectType = "/open"}});
    guide->CheckCommandGuide(1);
    Pass(2);
    Click(Shown<PanelGuideTap>(), "Point");
    Pass(3);
    // Only the dialogue is checked. Its row points at "/close", which this screen doesn't have,
    // and the dialogue has to come all the same.
    EXPECT_TRUE(Shown<PanelStoryDialogueAndPointMain>());
    screen->Owner().DestroyNow();
}

// The connection is lost while somebody speaks. What waits for a free screen must still come.
TEST_F(GuideTest, TheTutorialEndsWithItsScene)
{
    Steps({{.stepId = 5, .conditionId = 1, ._conditionValue = "4", .effectType = 2, ._effectId = "1"}});
    guide->CheckEnterBattleGuide();
    Settle();
    EXPECT_TRUE(UIManager::Instance()->IsShowGuidePanel());
    // A scene has to be defined before it can be loaded. This one is empty, so whatever is still
    // shown afterwards was left over from the battle.
    Scene::Define("elsewhere", [] {});
    Scene::Load("elsewhere");
    Settle();
    EXPECT_FALSE(UIManager::Instance()->IsShowGuidePanel());
}

// The mission is begun before its window is there, and nothing may show until the window opens.
// Then two messages are read one after the other, and only after the second does the hand appear,
// pointing at the close button.
TEST_F(GuideTest, AMissionLeadsByTheHand)
{
    Content::Add(InSource("tests/session/content"));
    Content::SetRows<TMissionguideConfig>({{.id = 1, .type = 8}});
    guide->InitMissionGuide(1);
    Settle();
    EXPECT_FALSE(IsOpen<PanelGuideMessage>());
    Open<PanelTextDialog>("Rules", "Be brave.");
    Settle();
    const auto messages = Opened<PanelGuideMessage>();
    ASSERT_TRUE(messages);
    EXPECT_EQ(Text(messages->Message), "First read.");
    Picture("guide_message.png");
    Click(messages, "OnPanelClick");
    EXPECT_EQ(Text(messages->Message), "Then close.");
    Click(messages, "OnPanelClick");
    EXPECT_FALSE(messages);
    const auto hand = Shown<PanelGuide>();
    ASSERT_TRUE(hand);
    Picture("guide_hand.png");
    // The tap does two things: it closes the window, and it finishes the hand, whose Ref then
    // turns false.
    TapThrough(Opened<PanelTextDialog>()->Panel->GetChildById("close"));
    EXPECT_FALSE(IsOpen<PanelTextDialog>());
    EXPECT_FALSE(hand);
}

// The window that it waits for may open in another scene, and means something else there.
TEST_F(GuideTest, AMissionsGuideEndsWithItsBattle)
{
    Content::Add(InSource("tests/session/content"));
    Content::SetRows<TMissionguideConfig>({{.id = 1, .type = 8}});
    // The guide begins in the old scene and the window opens in the new one. The same window
    // brings a message in the test before, so its absence here is due to the change of scene.
    guide->InitMissionGuide(1);
    Scene::Define("elsewhere", [] {});
    Scene::Load("elsewhere");
    Settle();
    Open<PanelTextDialog>("Rules", "Be brave.");
    Settle();
    EXPECT_FALSE(IsOpen<PanelGuideMessage>());
}

// One step later, the window that has opened covers what the step was about.
TEST_F(GuideTest, TheHandFollowsIntoTheNextWindow)
{
    ShowTechniques({.id = 1, .type = 9});
    const Ref<ui::Node> button = SkeinManager::FindNodeById(screen, "/open");
    // The handler makes the button open a window, which then lies over the screen that holds the
    // button.
    button->onClick.Add(&*guide, [](ui::Event&) { UIManager::Instance()->ShowTextDialog("Be brave."); });
    guide->InitMissionGuide(1);
    Settle();
    TapThrough(button);
    Pass(0.5);
    EXPECT_TRUE(IsOpen<PanelTextDialog>());
    // The first tap is done, yet a hand is on the screen again, now that the window is open.
    EXPECT_TRUE(Shown<PanelGuide>());
    screen->Owner().DestroyNow();
}

TEST_F(GuideTest, ATapBesideTheHandIsForWhatLiesThere)
{
    ShowTechniques({.id = 1, .type = 9});
    guide->InitMissionGuide(1);
    Settle();
    const Ref<ui::Node> other = SkeinManager::FindNodeById(screen, "/n11_mmf7/n4_gzvr");
    // The battle map is one node, and a tap on it means what stands at that place.
    std::vector<Vector2> taps;
    other->onClick.Add(&*guide, [&taps](ui::Event& event) { taps.push_back(event.place); });
    // A quarter and not the middle, so that a hand which passed on the centre of the node instead
    // of the tapped place would be noticed.
    TapThrough(other, 0.25f);
    EXPECT_THAT(taps, testing::ElementsAre(other->ToStage(other->GetSize() * 0.25f)));
    EXPECT_TRUE(Shown<PanelGuide>()) << "it still points at its target";
    screen->Owner().DestroyNow();
}

// A card that trains infantry has a button that only tells about them.
TEST_F(GuideTest, AButtonOnWhatTheHandPointsAtIsMeantItself)
{
    ShowTechniques({.id = 1, .type = 9});
    const Ref<ui::Container> target = SkeinManager::FindNodeById(screen, "/open").As<ui::Container>();
    const auto info = ui::Node::Make<ui::Button>("info");
    // Small enough to cover only a part of the target. TapThrough hits its middle, which is 10, 10
    // in the button's own measure.
    info->SetSize({20, 20});
    target->AddChild(info);
    std::string taps;
    // A click on the inner button also reaches the target around it, and then the origin is the
    // button and nothing is added. "target " would appear only if the hand had sent the click to
    // the target itself.
    target->onClick.Add(&*guide, [&](ui::Event& event) { taps += event.origin == info ? "" : "target "; });
    info->onClick.Add(&*guide, [&](ui::Event&) { taps += "info "; });
    guide->InitMissionGuide(1);
    Settle();
    TapThrough(info);
    EXPECT_EQ(taps, "info ");
    // A tap within the target finishes the step, even though a button on it took the click. A tap
    // beside the target leaves the hand where it is.
    EXPECT_FALSE(Shown<PanelGuide>());
    screen->Owner().DestroyNow();
}

TEST_F(GuideTest, TheHandWaitsForThePartOfAWindowThatItMeans)
{
    ShowTechniques({.id = 1, .type = 10});
    guide->InitMissionGuide(1);
    Settle();
    // The screen is there but the button "late" is not, so the hand must not come up yet. It
    // appears without a new trigger once the button has been added.
    EXPECT_FALSE(Shown<PanelGuide>());
    SkeinManager::FindNodeById(screen, "/open")
        .As<ui::Container>()
        ->AddChild(ui::Builder::Build(R"(<button id="late" size="80 80"/>)"));
    Settle();
    EXPECT_TRUE(Shown<PanelGuide>());
    screen->Owner().DestroyNow();
}

// The third technique of the second kind: its window opens on the first one.
TEST_F(GuideTest, AMissionTurnsToThePageOfItsTechnique)
{
    // The mission's value2 of 30 leads to this row. Its branch 3 is counted from one, while
    // @Index2 in the last path below is counted from zero, so both mean the third entry.
    Content::SetRows<TBattleTechTreesInfo>({{.id = 30, .type = 2, .branch = 3}});
    ShowTechniques({.id = 1, .type = 14, .value2 = 30});
    guide->InitMissionGuide(1);
    Settle();
    // The hand goes through the three targets in this order, and each tap must have moved it on
    // before the next. The count of 1 shows that a tap reached its node once, neither swallowed
    // nor doubled.
    for (const char* path : {"/open", "/n11_mmf7/n4_gzvr", "/choices/@Index2/n91_rhu1"}) {
        const Ref<ui::Node> target = SkeinManager::FindNodeById(screen, path);
        int taps = 0;
        target->onClick.Add(&*guide, [&taps](ui::Event&) { taps++; });
        TapThrough(target);
        EXPECT_EQ(taps, 1) << path;
    }
    EXPECT_FALSE(Shown<PanelGuide>());
    screen->Owner().DestroyNow();
}

TEST_F(GuideTest, TheHandWaitsUntilTheTutorialHasSpoken)
{
    Content::Add(InSource("tests/session/content"));
    Steps({{.stepId = 5, .conditionId = 1, ._conditionValue = "4", .effectType = 2, ._effectId = "1"},
           {.stepId = 6, .conditionId = 2, ._conditionValue = "1", .effectType = 2, ._effectId = "1"}});
    Content::SetRows<TMissionguideConfig>({{.id = 1, .type = 14, .value2 = 30}});
    Content::SetRows<TBattleTechTreesInfo>({{.id = 30, .type = 2, .branch = 3}});
    Session::Battle = Object::Make("Battle")->Add<BattleRoot>();
    screen = ui::Builder::CreateFrom("ui://样例3/战场科技_主界面");
    ui::Stage::GetRoot()->AddChild(screen);
    // The tutorial begins before the mission does. Both want the screen, and the hand has to give
    // way until the dialogue is over.
    guide->CheckEnterBattleGuide();
    guide->InitMissionGuide(1);
    Settle();
    EXPECT_FALSE(Shown<PanelGuide>());
    // Two clicks, because the rows of the fixture hold two sentences for this dialogue.
    for (int sentence = 0; sentence < 2; sentence++)
        Click(Shown<PanelStoryDialogueMain>(), "OnNextClick");
    Settle();
    EXPECT_TRUE(Shown<PanelGuide>());

    // So it does when its own tap makes the tutorial speak.
    const Ref<ui::Node> button = SkeinManager::FindNodeById(screen, "/open");
    button->onClick.Add(&*guide, [this](ui::Event&) { guide->CheckCommandGuide(1); });
    // The tap triggers step 6 through the handler. The hand would now move on to its next target,
    // but it stays away while the dialogue is up.
    TapThrough(button);
    EXPECT_TRUE(Shown<PanelStoryDialogueMain>());
    EXPECT_FALSE(Shown<PanelGuide>());
    screen->Owner().DestroyNow();
}

// With the rows of content/.
TEST_F(ClientTest, OurOwnTutorialExplainsTheFirstCity)
{
    // This test does without the fixture above, its battlefield and its rows, so it has to say for
    // itself who plays and in which battle.
    Session::RoleData = Share(LobbyLoginRep::Data{.registerTime = 1767254400000});
    Session::EnterBattleData = Share(EnterBattleFromLobbyReq::Data{.roleId = 7, .battleId = 1});
    EXPECT_EQ(GuideManager::Instance()->CheckSelectBuildingGuide(2005), 1);
    Settle();
    const auto dialogue = Scene::Get<PanelStoryDialogueMain>();
    ASSERT_TRUE(dialogue);
    EXPECT_THAT(Text(dialogue->Panel), testing::HasSubstr("Captain Ada Berg  This is a city"));
    Picture("tutorial.png");
    Click(dialogue, "OnNextClick");
    Click(dialogue, "OnNextClick");
    EXPECT_FALSE(UIManager::Instance()->IsShowGuidePanel());
}
