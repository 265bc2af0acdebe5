/*
 * Drives the window manager from the player's side and from the server's: popups and their order,
 * overlays, waiting, connection errors, boxes and notices. The fixture puts a recording
 * SessionActions in place of the real one, so logins, reloads and returns to the lobby become
 * counters and texts. The tests open something, let frames or seconds pass with Settle or Pass,
 * answer with Agree or Refuse, and then check orders, box texts or those counters. Session holds
 * static state, so tests about a battle set it up first.
 */
#include "client/ui/panels/UIManager.h"

#include "client/core/Session.h"
#include "client/core/texts/Localization.h"
#include "client/ui/SessionActions.h"
#include "client/ui/boxes/PanelConsumeDialog.h"
#include "client/ui/boxes/PanelErrMsgZone.h"
#include "client/ui/waiting/ErrCodeManager.h"
#include "client/ui/waiting/PanelResourceLoading.h"
#include "client/ui/waiting/Waiting.h"
#include "protocol/messages/lobby/policy_notice.h"
#include "protocol/messages/ls/army_formation.h"
#include "tests/fixtures/ClientTest.h"

namespace {

struct BattleRoot : Component {};

// Registers itself for as long as it lives and takes the registration back at the end, so that no
// pointer to a dead object remains.
struct Actions : SessionActions {
    Actions() { Set(this); }
    ~Actions() override { Set(nullptr); }
    void Reload() override { reloads++; }
    // Keeps only the middle text, which the tests compare. It doesn't raise the reloads counter,
    // so the two forms can be told apart.
    void Reload(const std::string&, const std::string& text, const std::string&) override { told = text; }
    // The co_return makes this a coroutine although it waits for nothing, so the login is over as
    // soon as its body has run.
    Routine ReLogin() override
    {
        reLogins++;
        co_return;
    }
    void ReturnLobby() override { returns++; }
    bool HasContactUs() override { return hasHelpDesk; }
    void ShowContactUs() override { helped++; }

    int reloads = 0, reLogins = 0, returns = 0, helped = 0;
    bool hasHelpDesk = false;
    std::string told;
};

}

class UIManagerTest : public ClientTest {
protected:
    // The loading background is taken away so that tests begin with a free screen; those that need
    // it show it themselves.
    UIManagerTest()
    {
        manager->Init();
        manager->HideLoadingBkg();
    }

    // Joins the texts of the open box with two spaces, as in "Title  Text  Leave it  Do it". It is
    // empty when no box is open, so a test can also check that the box has gone.
    std::string Box() const
    {
        const Ref<PanelConsumeDialog> box = Opened<PanelConsumeDialog>();
        return box ? Text(box->Panel) : "";
    }
    // Sets both the battle and the request that led to it. Tests of a battle that isn't reached
    // yet clear Session::Battle again and keep the request, whose id 12 comes back in the messages
    // to the server.
    void EnterBattle()
    {
        Session::Battle = Object::Make("Battle")->Add<BattleRoot>();
        Session::EnterBattleData = Share(EnterBattleFromLobbyReq::Data{.roleId = 7, .id = 12, ._ip = "there:1"});
    }

    // Members are built before the constructor's body runs, so the actions are already registered
    // when Init is called.
    Ref<UIManager> manager = UIManager::Instance();
    Actions actions;
};

TEST_F(UIManagerTest, WindowsStandOverEachOther)
{
    const Ref<Component> first = manager->AddPopupPanel("PanelConsumeDialog");
    const Ref<Component> second = manager->AddPopupPanel("PanelConsumeDialog");
    const auto order = [](const Ref<Component>& panel) { return panel->Owner().Get<ui::Host>()->GetOrder(); };
    EXPECT_EQ(order(first), 11);
    EXPECT_EQ(order(second), 12);
    // A new window takes its order from what is open, not from a count: over a window raised to 40
    // the third one gets 41, not 13.
    second->Owner().Get<ui::Host>()->SetOrder(40);
    EXPECT_EQ(order(manager->AddPopupPanel("PanelConsumeDialog")), 41);

    // A window destroyed past the manager no longer counts either: two of the three are left.
    second->Owner().Destroy();
    EXPECT_EQ(manager->PopupNum(), 2);
    manager->RemoveAllPopPanel();
    EXPECT_FALSE(manager->Popuping());
    EXPECT_FALSE(first);
}

TEST_F(UIManagerTest, OnlyTheTopWindowDarkensWhatIsBehind)
{
    const auto backdrop = [] { return Scene::Find("Backdrop"); };
    const auto orderOf = [](const Ref<Object>& object) { return object->Get<ui::Host>()->GetOrder(); };
    EXPECT_FALSE(backdrop()->IsActive());
    manager->AddPopupPanel("PanelConsumeDialog");
    const Ref<Component> upper = manager->AddPopupPanel("PanelConsumeDialog");
    // The backdrop lies one order below the top window: 11 under the window at 12, and 10 once the
    // one at 11 is on top again.
    EXPECT_EQ(orderOf(backdrop()), 11);
    // The window is destroyed past the manager, so frames pass before the backdrop is looked at.
    // After RemovePopupPanel below it is looked at immediately.
    upper->Owner().Destroy();
    Settle();
    EXPECT_EQ(orderOf(backdrop()), 10);
    manager->RemovePopupPanel();
    EXPECT_FALSE(backdrop()->IsActive());
}

TEST_F(UIManagerTest, AMenuLeavesTheScreenAsBrightAsItIs)
{
    manager->ShowCommonPopUpMenu({300, 300}, {"SQUAD"}, {});
    Settle();
    EXPECT_FALSE(Scene::Find("Backdrop")->IsActive());
}

// One that waits for its data is open, and can be left.
TEST_F(UIManagerTest, AWindowThatWaitsForItsTurnIsNotOpen)
{
    int left = 0;
    manager->ShowCommonPopUpMenu({300, 300}, {"SQUAD"}, [&left](int32_t, const std::string&) { left++; });
    const Ref<Component> turn = manager->AddPopupPanel("PanelTextDialog");
    const Ref<Component> data = manager->AddPopupPanel("PanelTextDialog");
    // An inactive window is still waiting for its turn and doesn't count, while one whose root is
    // merely invisible does. Of the three, the menu and the second dialog make 2.
    turn->Owner().SetActive(false);
    data->Owner().Get<ui::Host>()->GetRoot()->SetVisible(false);
    EXPECT_EQ(manager->PopupNum(), 2);
    // Each call takes the top window that counts: first the invisible dialog, then the menu, whose
    // callback runs although nothing was chosen. The third call finds none and must leave the
    // inactive window alone.
    manager->RemovePopupPanel();
    EXPECT_FALSE(data);
    EXPECT_EQ(manager->GetTopPanel()->GetResourceName(), "PanelCommonMenuDialog");
    manager->RemovePopupPanel();
    EXPECT_EQ(left, 1) << "whoever opened it is told";
    manager->RemovePopupPanel();
    EXPECT_FALSE(manager->Popuping());
    EXPECT_TRUE(turn);
}

TEST_F(UIManagerTest, WhatOpensByItselfWaitsForAFreeScreen)
{
    std::string shown;
    manager->AddPopupPanel("PanelConsumeDialog");
    manager->SetIsShowGuidePanel(true);
    // Both callbacks use the key "level", so the newer takes the place of the older and only "new"
    // is ever shown.
    for (const char* text : {"old", "new"})
        manager->WhenFree("level", [&shown, text] { shown += text; });
    manager->RemoveAllPopPanel();
    Settle();
    // The window has gone, but the guide still holds the screen.
    EXPECT_EQ(shown, "");
    manager->SetIsShowGuidePanel(false);
    Settle();
    EXPECT_EQ(shown, "new");
}

TEST_F(UIManagerTest, WhatStandsInFrontCoversWhatIsBehind)
{
    // Puts an overlay on a unit at the given z and returns its order. The one at 10 stands in
    // front of the one at 20 and so needs the higher order.
    const auto orderAt = [&](float north) {
        const Ref<Object> unit = Object::Make("Unit");
        unit->SetPosition({0, 0, north});
        return manager->AddSceneUI<PanelResourceLoading>(unit)->Owner().Get<ui::Host>()->GetOrder();
    };
    EXPECT_GT(orderAt(10), orderAt(20));
}

TEST_F(UIManagerTest, AnOverlayIsUsedAgain)
{
    const Ref<Object> unit = Object::Make("Unit");
    const Ref<PanelResourceLoading> first = manager->AddSceneUIWithCache<PanelResourceLoading>(unit);
    // A closed overlay is kept and handed out at the next request. Once it is in use again, a
    // further request has to get another object.
    manager->CloseSceneUIWithCache(first);
    EXPECT_EQ(manager->AddSceneUIWithCache<PanelResourceLoading>(unit), first);
    EXPECT_NE(manager->AddSceneUIWithCache<PanelResourceLoading>(unit), first);
    EXPECT_EQ(first->Owner().Parent(), unit);

    manager->CloseSceneUIWithCache(first);
    // The overlay was closed just before, so it is only kept in the cache, and clearing that
    // destroys it. The Ref then turns false.
    manager->ClearCache();
    EXPECT_FALSE(first);
}

TEST_F(UIManagerTest, ARequestWithoutAnswerEndsAfterHalfAMinute)
{
    const Ref<PanelResourceLoading> screen = manager->GetPanelResourceLoading();
    const struct {
        UIWaitingEndType type;
        bool busyBox;
        std::string told;
    } cases[] = {
        {UIWaitingEndType::Never, false, ""},
        {UIWaitingEndType::Close, true, ""},
        {UIWaitingEndType::Login, false, "The login failed."},
    };
    for (const auto& each : cases) {
        actions.told.clear();
        // The wait runs for as long as this object lives, and its type decides what follows the 30
        // seconds: Never just hides the screen, Close opens a box, and Login hands the text of the
        // key to the session's actions. The checks at 29 and 31 seconds lie on either side of the
        // limit.
        const Waiting waiting(each.type, "ConnectError_RequestLogin");
        Pass(29);
        EXPECT_TRUE(screen->IsShow());
        EXPECT_FALSE(manager->Popuping());
        Pass(2);
        EXPECT_FALSE(screen->IsShow());
        EXPECT_EQ(manager->Popuping(), each.busyBox);
        EXPECT_EQ(actions.told, each.told);
        // Otherwise the box of the Close case would still be open when the next case checks
        // Popuping.
        manager->RemoveAllPopPanel();
    }
    Waiting waiting(UIWaitingEndType::Close);
    Pass(20);
    // Assigning an empty Waiting ends the first one, so no box comes although 40 seconds pass in
    // all.
    waiting = {};
    Pass(20);
    EXPECT_FALSE(manager->Popuping());
}

TEST_F(UIManagerTest, RepeatedErrorsInABattleOfferTheLogin)
{
    EnterBattle();
    // The two errors of a round share one box and count once: the offer comes in the fourth round,
    // not in the second. The fifth round has the plain box again.
    for (const bool offersLogin : {false, false, false, true, false}) {
        manager->ShowConnectionError("ConnectError_NoConnection");
        manager->ShowConnectionError("ConnectError_NoConnection");
        EXPECT_EQ(manager->PopupNum(), 1);
        Settle();
        EXPECT_EQ(Box().find("Log in again") != std::string::npos, offersLogin) << Box();
        Agree();
        Pass(5);
    }
    // Agreeing logs in again whether or not the box offered it in words, hence one login for each
    // of the five rounds.
    EXPECT_EQ(actions.reLogins, 5);
}

// Whatever else is asked for meanwhile.
TEST_F(UIManagerTest, NothingCoversTheWayBackIntoABattle)
{
    EnterBattle();
    manager->ShowConnectionError("ConnectError_NoConnection");
    const Waiting waiting(UIWaitingEndType::Close);
    // This window is asked for after the box, yet Agree has to reach the box, which the one login
    // proves.
    manager->AddPopupPanel("PanelTextDialog");
    Pass(1);
    Picture("connection_lost.png");
    Agree();
    EXPECT_EQ(actions.reLogins, 1);
}

TEST_F(UIManagerTest, ABattleThatCantBeReachedCanBeReported)
{
    EnterBattle();
    Session::Battle = nullptr;
    // With timeoutRetrys at 2 the first silent wait only tells that the login failed. The second
    // opens a box, and agreeing to it reports scene 12 to the server and reloads.
    Session::RoleData = Share(LobbyLoginRep::Data{.isRestart = 1, .timeoutRetrys = 2});
    Waiting entry(UIWaitingEndType::EnterBattle, "ConnectError_RequestLogin");
    Pass(31);
    EXPECT_EQ(actions.told, "The login failed.");
    // The new Waiting starts its own half minute, so another 31 seconds make the second timeout.
    entry = Waiting(UIWaitingEndType::EnterBattle);
    Pass(31);
    Agree();
    EXPECT_EQ(server.Last<EnterBattleTimeoutReq>()->sceneId, 12);
    EXPECT_EQ(actions.reloads, 1);
}

TEST_F(UIManagerTest, OnlySilenceCountsAsATryToReachABattle)
{
    EnterBattle();
    Session::Battle = nullptr;
    Session::RoleData = Share(LobbyLoginRep::Data{.isRestart = 1, .timeoutRetrys = 1});
    const Waiting entry(UIWaitingEndType::EnterBattle);
    // One counted try would be enough here, since timeoutRetrys is 1. The connection error must
    // not use it up, so its own text is told instead.
    manager->ShowConnectionError("ConnectError_NoConnection");
    EXPECT_EQ(actions.told, Localization::Get("ConnectError_NoConnection"));
}

// The action closes all windows, this one too: that is no second answer.
TEST_F(UIManagerTest, AConfirmationIsAnsweredOnce)
{
    int yes = 0, no = 0;
    const auto ask = [&] {
        manager->ShowConsumeDialog(
            "Title", "Text", {}, EShowStyle::e_confirmAndCancel, "Do it", "Leave it",
            [&] { yes++, manager->RemoveAllPopPanel(); }, [&] { no++; });
        Settle();
        // The refusing button stands before the confirming one, although its text is passed after
        // it.
        EXPECT_EQ(Box(), "Title  Text  Leave it  Do it");
    };
    ask();
    Agree();
    EXPECT_EQ(std::pair(yes, no), std::pair(1, 0));
    ask();
    Refuse();
    EXPECT_EQ(std::pair(yes, no), std::pair(1, 1));
    ask();
    // Closing the box without an answer counts as a refusal, so no goes from 1 to 2 and whoever
    // asked isn't left waiting.
    manager->RemoveAllPopPanel();
    EXPECT_EQ(std::pair(yes, no), std::pair(1, 2));
}

// The start waits for it: without the box nothing would lead on.
TEST_F(UIManagerTest, WhoeverAsksTheHelpDeskStillHasHisAnswerToGive)
{
    SocketWorker::_ServerIP = "there";
    actions.hasHelpDesk = true;
    int read = 0;
    manager->ShowMessageBox("Error", "The login failed.", "Reconnect", {}, [&read](int32_t) { read++; });
    Settle();
    // Here the refusing button is "Contact us": it opens the help and leaves the box standing.
    // Only Agree runs the callback and closes it.
    Refuse();
    EXPECT_EQ(Box(), "Error  The login failed.  Contact us  Reconnect");
    Agree();
    EXPECT_EQ(Box(), "");
    EXPECT_EQ(std::pair(read, actions.helped), std::pair(1, 1));
    // The address is static and would stay set for the tests that follow.
    SocketWorker::_ServerIP.clear();
}

TEST_F(UIManagerTest, ServerErrorsAreTold)
{
    Settle();
    // Code 0 is a success and must not bring a notice.
    server.Send(CreateArmyRes::Data{.retCode = 0}, NetChannelType::Battle);
    EXPECT_EQ(TakeNotice(), "");
    server.Send(CreateArmyRes::Data{.retCode = 292}, NetChannelType::Battle);
    EXPECT_EQ(TakeNotice(), "This battle is over.");
    // The 0 in the list is passed over, and 5 and 7 are shown as 100005 and 100007. The 7 of the
    // next message adds no third line.
    server.Send(RequestPosResBatch::Data{.retList = {0, 5, 7}}, NetChannelType::Battle);
    server.Send(CreateArmyRes::Data{.retCode = 7}, NetChannelType::Battle);
    EXPECT_EQ(TakeNotice(), "100005\n100007");

    server.Send(LobbyRequestRes::Data{.ret = 168});
    Settle();
    // Agreeing leads on to the shop, whose panel has no class here, so the message is expected and
    // doesn't fail the test.
    Expect("there is no panel class PanelShopMain"); // the shop stands higher
    Agree();

    server.Send(LobbyRequestRes::Data{.ret = 154});
    // This code goes to the session's actions with its text instead of becoming a notice.
    EXPECT_EQ(TakeNotice(), "");
    EXPECT_EQ(actions.told, "Your session has ended. You were away for too long, or your account is being played on "
                            "another device.");
}

TEST_F(UIManagerTest, NoticesStandTogetherAndGoTogether)
{
    const auto shown = [] { return Text(Scene::Get<PanelErrMsgZone>()->Panel); };
    // Three equal texts in a row make one line. Further down the same text comes after "Sold" and
    // gets a line of its own.
    for (int orders = 0; orders < 3; orders++)
        manager->ShowErrorMessage("Not enough steel"); // for each of several troops
    Pass(3);
    EXPECT_EQ(shown(), "Not enough steel");
    for (const char* text : {"Sold", "Not enough steel"})
        manager->ShowErrorMessage(text);
    Pass(3);
    // The first notice is six seconds old by now and still stands, because later ones keep the
    // older ones up. Six seconds after the last, all have gone.
    EXPECT_EQ(shown(), "Not enough steel\nSold\nNot enough steel");
    Pass(3);
    EXPECT_FALSE(Scene::Get<PanelErrMsgZone>());
}

// Otherwise the lobby would send the player back into it.
TEST_F(UIManagerTest, TheLobbyForgetsABattleThatIsOver)
{
    EnterBattle();
    Settle();
    server.Send(EnterBattleFromLobbyRep::Data{.retCode = 292}, NetChannelType::Battle);
    Settle();
    EXPECT_EQ(Box(), "Error  This battle is over.  Leave the battle");
    Agree();
    // The server is told first and the lobby follows about a second later, so returns is still 0
    // here and 1 after 1.1 seconds.
    EXPECT_EQ(server.Last<DeleteRoleDirtyDoingBattleReq>()->sceneId, 12);
    EXPECT_EQ(actions.returns, 0);
    Pass(1.1);
    EXPECT_EQ(actions.returns, 1);
}

// It outlives the new start that another language asks for.
TEST_F(UIManagerTest, TheLoadingScreenFollowsTheLanguage)
{
    const Ref<PanelResourceLoading> loading = manager->GetPanelResourceLoading();
    Localization::SetCurLanguage(Language::cn);
    Localization::Instance()->DoBeforeRelogin();
    // The screen was made before the language changed, so its motto has to be fetched anew here.
    loading->ShowLogo();
    EXPECT_EQ(loading->_motto->GetText(), "守住这条防线，再夺下一条。");
}

// Also when somebody had been waiting before the background came.
TEST_F(UIManagerTest, BoxesLieOverTheLoadingScreen)
{
    manager->HideLoadingBkg();
    Settle();
    // Waiting and the background share one PanelResourceLoading. The wait begins first so that the
    // background comes to a screen already in use, which must still end up below the box.
    const Waiting entry(UIWaitingEndType::EnterBattle);
    manager->ShowLoadingBkg();
    manager->ShowMessageBox("Error", "The map can't be loaded.", "Reconnect");
    Settle();
    const auto depth = [](const Component& panel) { return panel.Owner().Get<ui::Host>()->GetDepth(); };
    EXPECT_GT(depth(*Opened<PanelConsumeDialog>()), depth(*manager->GetPanelResourceLoading()));
}

TEST_F(UIManagerTest, Pictures)
{
    manager->ShowLoadingBkg();
    auto& loading = static_cast<ILoadingProgressBar&>(*manager->GetPanelResourceLoading());
    loading.ShowLogo();
    loading.ShowProgress();
    loading.SetPercentLimit(0.4f);
    loading.Label("Updating the game data");
    manager->GetPanelResourceLoading()->_context->SetText("Artillery outranges tanks, but not for long.");
    Settle();
    Picture("loading.png");
    manager->ShowMessageBox("Warning", "The server is busy. Please try again in a moment.", "OK");
    Settle();
    Picture("box_on_loading.png");
    loading.HideProgress();
    manager->HideLoadingBkg();
    Picture("box.png");
    manager->RemoveAllPopPanel();
    manager->ShowConsumeDialog("Speed up", "Finish the tank factory now?", {{12, 40, 35}, {24, 5, 9}, {0, 5400, -1}},
                               EShowStyle::e_buy, "Finish", "", [] {});
    Settle();
    // With id 0 the amount is a time in seconds, so 5400 reads 1H30M. The other two entries show
    // their second number.
    EXPECT_EQ(Texts(Opened<PanelConsumeDialog>()->GConsumeList), (Lines{"40", "5", "1H30M"}));
    Picture("price.png");
    manager->RemoveAllPopPanel();
    std::vector<ConsumeData> parts{{0, 5400, -1}};
    // With the time in front these seven make eight entries, so the last one is at index 7. The
    // long amounts test the width as well.
    for (int32_t goods = 1; goods <= 7; goods++)
        parts.push_back({goods, 1234567, 2000000});
    manager->ShowConsumeDialog("Build", "The largest factory of all needs whatever the city has. Begin now?", parts,
                               EShowStyle::e_buy, "Build", "", [] {});
    Settle();
    Picture("price_of_eight.png");
    const auto box = Opened<PanelConsumeDialog>();
    EXPECT_EQ(Texts(box->GConsumeList).back(), "1234567");
    const Rect last = box->GConsumeList->GetChild(7)->OnStage();
    // However many rows the list needs, its last entry must end above the button and within the
    // panel's right edge.
    EXPECT_LE(last.Bottom(), box->ConfirmBtn->OnStage().y);
    EXPECT_LE(last.Right(), box->Panel->OnStage().Right());
    manager->RemoveAllPopPanel();
    manager->ShowErrorMessage("Not enough steel");
    Pass(0.5);
    Picture("notice.png");
    const Waiting waiting(UIWaitingEndType::Close);
    Pass(1);
    Picture("waiting.png");
}
