/*
 * Opens the settings panels one by one and checks what each changes at once, what it sends to the
 * lobby and when, and what the player sees if the lobby refuses. Answers are laid down before the
 * click that asks for them, and a later one for the same request takes the place of the earlier.
 * Many settings live in static places or in the preferences, so tests compare with the state
 * before or put back what they set. The later parts bind accounts of other services and show pages
 * of videos.
 */
#include "config/tables/settings.h"
#include "client/core/CommonConfig.h"
#include "client/core/GameSwitches.h"
#include "client/core/Session.h"
#include "client/core/loading/ResourceLoader.h"
#include "client/core/texts/Localization.h"
#include "client/session/battlefield/MapSwitch.h"
#include "client/session/login/AccountManager.h"
#include "client/session/login/HelpManager.h"
#include "client/session/login/PanelBindAccount.h"
#include "client/session/player/PanelBattleSettingManager.h"
#include "client/session/player/RemindType.h"
#include "client/session/player/Reminders.h"
#include "client/settings/PanelBindAccountSetting.h"
#include "client/settings/PanelDeleteAccount.h"
#include "client/settings/PanelGeneralSetting.h"
#include "client/settings/PanelGiftCodeMain.h"
#include "client/settings/PanelLanguageSetting.h"
#include "client/settings/PanelPushSetting.h"
#include "client/settings/PanelSettingMain.h"
#include "client/settings/PanelVideoAlbumMain.h"
#include "client/ui/AudioManager.h"
#include "client/ui/boxes/PanelConsumeDialog.h"
#include "client/ui/waiting/Ask.h"
#include "engine/Scene.h"
#include "engine/device/Device.h"
#include "engine/device/Preferences.h"
#include "protocol/messages/lobby/shop.h"
#include "tests/fixtures/Content.h"
#include "tests/fixtures/LoggedIn.h"

#include <gmock/gmock.h>

using testing::HasSubstr;

class SettingsTest : public LoggedIn {
protected:
    SettingsTest() { Session::EnterBattleData->userId = 4; }
    // The map is static, so a reminder set by one test would still be there in the next.
    ~SettingsTest() override { Reminders::RemindMap.clear(); }
};

TEST_F(SettingsTest, AVisitToTheGamesPageIsRewardedOnce)
{
    Content::SetRows<TClientConfig>({{._enumName = "eFacebookLikeURL", ._value = "http://127.0.0.1/"}});
    // The reminder makes the panel promise a reward for the visit. None is set for the other page,
    // whose text therefore stays empty.
    Reminders::Set(RemindType::FaceBookLike, true);
    const auto panel = Open<PanelSettingMain>();
    Picture("settings.png");
    EXPECT_THAT(Text(panel->DiamondText), HasSubstr("visit"));
    EXPECT_EQ(Text(panel->DiscordDiamondText), "");
    // Both clicks try to open the page, but only the first asks for the reward.
    for (int i = 0; i < 2; i++) {
        Click(panel, "OnFaceBookClick");
        UIManager::Instance()->RemovePopupPanel<PanelConsumeDialog>(); // on a machine without a browser
    }
    EXPECT_EQ(server.Count<LobbyAccountBindReq>(), 1);
}

TEST_F(SettingsTest, SwitchesWorkAtOnceAndAreRemembered)
{
    const auto panel = Open<PanelGeneralSetting>();
    Picture("general.png");
    // Each button is paired with a reading of what it switches, so the test sees the effect itself
    // and not just the look of the button.
    const std::pair<Ref<ui::Button>, std::function<bool()>> switches[] = {
        {panel->MusicOpen, [] { return AudioManager::Instance()->MusicOpen(); }},
        {panel->EffectOpen, [] { return AudioManager::Instance()->EffectOpen(); }},
        {panel->IsHD, ResourceLoader::IsHD},
        {panel->ShowVillage, [] { return MapSwitches::KeyPoint.IsOn(); }},
        {panel->ShowGangMarking, [] { return Preferences::GetInt("ShowGangMarking", 1) == 1; }}};
    for (const auto& [button, isOn] : switches) {
        // The state before is read rather than assumed, because the preferences may hold either.
        const bool before = isOn();
        EXPECT_EQ(button->IsSelected(), before);
        Click(button);
        EXPECT_NE(isOn(), before);
    }
    Click(panel->AutoLock);
    EXPECT_EQ(Preferences::GetInt("AutoLock"), -2);

    // Two clicks lead back to the state at the opening. The panel compares at closing, so nothing
    // is sent, whereas the single click further down is.
    Click(panel->GAutoRepairBtn);
    Click(panel->GAutoRepairBtn);
    Click(panel, "OnCloseClick");
    EXPECT_EQ(server.Count<LobbySaveSettingReq>(), 0) << "nothing has changed";
    const auto again = Open<PanelGeneralSetting>();
    EXPECT_EQ(again->ShowVillage->IsSelected(), MapSwitches::KeyPoint.IsOn());
    Click(again->GAutoRepairBtn);
    Click(again, "OnCloseClick");
    EXPECT_EQ(server.Last<LobbySaveSettingReq>()->saveMap.at(1), 1);
}

TEST_F(SettingsTest, TheAutomaticRepairIsAlsoSwitchedWhenABattleTakesTheWindowAway)
{
    Click(Open<PanelGeneralSetting>()->GAutoRepairBtn);
    // This closes the panel without its close button, so the sending must not hang on that button
    // alone.
    UIManager::Instance()->RemoveAllPopPanel();
    const auto sent = server.Last<LobbySaveSettingReq>();
    ASSERT_TRUE(sent);
    EXPECT_EQ(sent->saveMap.at(1), 1);
}

TEST_F(SettingsTest, GiftCodesAreRedeemedAsTheyWereTyped)
{
    server.AnswerFrom("PanelGiftCodeMain");
    server.Answer<LobbyUseCdkeyReq>(LobbyUseCdkeyRep::Data{.success = false, .code = 702});
    const auto panel = Open<PanelGiftCodeMain>();
    Picture("gift_code.png");
    // Nothing has been typed yet, so there is nothing to claim.
    EXPECT_FALSE(panel->ClaimBtn->IsEnabled());
    EXPECT_EQ(Text(panel->CodeText), "WOLF-2048");
    // The space at the end is dropped before sending, while the capital letter stays.
    Type(panel->CodeInput, "Unknown ");
    Click(panel->ClaimBtn);
    EXPECT_EQ(server.Last<LobbyUseCdkeyReq>()->_cdkey, "Unknown");
    EXPECT_EQ(TakeNotice(), "Nobody knows this code.");
    panel->CodeInput->SetText({});
    // A command for the client itself, which it answers with a notice and without asking the
    // lobby.
    Type(panel->CodeInput, "/DeviceId");
    Click(panel->ClaimBtn);
    EXPECT_THAT(TakeNotice(), HasSubstr(Device::Id()));
    EXPECT_EQ(server.Count<LobbyUseCdkeyReq>(), 1) << "that was no code";
}

TEST_F(SettingsTest, ALanguageCountsWhenTheLobbyHasKeptIt)
{
    // An answer with a code other than success, given to each attempt to save the language.
    server.Answer<LobbySaveLanguageReq>(
        LobbyRequestRes::Data{.reqType = LobbySaveLanguageReq::PROTOCOL_TYPE, .ret = 7});
    const auto panel = Open<PanelLanguageSetting>();
    Picture("languages.png");
    // The click only raises a question. Its answer decides whether the request goes out, so both
    // ways begin alike.
    const auto choose = [&](int index, bool isSure) {
        ClickItem(panel->LanguageList, index);
        isSure ? Agree() : Refuse();
    };
    constexpr int English = 0, German = 4;
    // Declining must take the mark in the list back to the language in use, since the click has
    // already moved it.
    choose(German, false);
    EXPECT_EQ(panel->LanguageList->GetSelectedIndex(), English);
    choose(German, true);
    EXPECT_EQ(server.Last<LobbySaveLanguageReq>()->_language, "ge");
    EXPECT_EQ(panel->LanguageList->GetSelectedIndex(), English) << "the lobby has refused";
    EXPECT_EQ(Localization::CurLanguage(), Language::en);
}

TEST_F(SettingsTest, NotificationsAreSentWholeWhenOneHasChanged)
{
    server.AnswerFrom("PanelPushSetting");
    // Opened and closed without a change, so nothing may be sent.
    Click(Open<PanelPushSetting>(), "OnCloseClick");
    Settle();
    EXPECT_EQ(server.Count<LobbyPushSettingChangeReq>(), 0);

    const auto panel = Open<PanelPushSetting>();
    Picture("push.png");
    // The switches lie in a list inside the first group, so indices count within that group.
    const auto battles = panel->PushList->GetChild(0).As<ui::Container>()->GetChild("List").As<ui::List>();
    ClickItem(battles, 1);
    ClickItem(battles, 0);
    AskAgain({}); // after silence
    Settle();
    Click(panel, "OnCloseClick");
    Settle();
    const auto sent = server.Last<LobbyPushSettingChangeReq>();
    ASSERT_TRUE(sent);
    // Two items were clicked, yet all 21 go out, so the lobby gets the full state and not a
    // difference.
    EXPECT_EQ(sent->innerChangeList.size(), 21);
    EXPECT_EQ(sent->innerChangeList[0]->type, 2);
    EXPECT_FALSE(sent->innerChangeList[0]->state);
    EXPECT_EQ(sent->outChangeList.size(), 1) << "those that the player doesn't see come back as they are";
}

TEST_F(SettingsTest, WhoeverWantsToCloseHisAccountIsLedWhereHeCan)
{
    const auto panel = Open<PanelSettingMain>();
    EXPECT_THAT(Text(panel->Panel), Not(HasSubstr("Write to us"))) << "there is no help desk";
    Click(panel, "OnLogoutClick");
    EXPECT_TRUE(IsOpen<PanelBindAccountSetting>());

    // A desk that reports itself ready is all the panel asks for; the rest of the base class stays
    // as it is.
    struct : HelpManager {
        bool IsInit() const override { return true; }
    } desk;
    HelpManager::Set(&desk);
    // The panel looks for the desk when it opens, so it must be opened anew.
    UIManager::Instance()->RemoveAllPopPanel();
    const auto again = Open<PanelSettingMain>();
    EXPECT_THAT(Text(again->Panel), HasSubstr("Write to us"));
    Click(again, "OnLogoutClick");
    EXPECT_THAT(Text(Opened<PanelConsumeDialog>()->Panel), HasSubstr("Write to us"));
    // The desk lives on the stack of this test, so the pointer to it must be gone before the test
    // returns.
    HelpManager::Set(nullptr);
}

TEST_F(SettingsTest, AnAccountIsDeletedAfterFourSteps)
{
    // Quitting can't be undone within a process, and the check for a refused deletion below needs
    // a client that isn't quitting yet.
    if (Device::IsQuitting()) GTEST_SKIP() << "a client ends once";
    server.Answer<LobbyCancellationReq>(LobbyCancellationRep::Data{});
    const auto panel = Open<PanelDeleteAccount>();
    Click(panel, "OnContinueClick");
    // Type 0 asks without deleting; the deletion itself goes out as type 1 with the last click.
    EXPECT_EQ(server.Last<LobbyCancellationReq>()->type, 0);
    Picture("delete_account.png");
    // Reading the terms and closing them leads back to the same panel, where the toggle must be
    // set before going on.
    Click(panel, "OnProtocolClick");
    Click(Opened<PanelDeleteAccountProtocol>(), "OnCloseClick");
    Click(panel, "OnToggleClick");
    for (int i = 0; i < 2; i++)
        Click(panel, "OnContinueClick");
    EXPECT_FALSE(panel->ContinueBtn->IsEnabled()) << "a hasty tap would delete it unread";

    // The button is locked for about a second on the last page. Without this wait the next click
    // would do nothing, and the refusal would go untested.
    Pass(1.1);
    server.Answer<LobbyCancellationReq>(LobbyCancellationRep::Data{.code = 7});
    Click(panel, "OnContinueClick");
    EXPECT_FALSE(Device::IsQuitting()) << "the lobby has refused";
    // Takes the notice of the refusal away, so that it isn't left over.
    TakeNotice();
    server.Answer<LobbyCancellationReq>(LobbyCancellationRep::Data{});
    Click(panel, "OnContinueClick");
    EXPECT_EQ(server.Last<LobbyCancellationReq>()->type, 1);
    EXPECT_TRUE(Device::IsQuitting());
}

// --- Accounts of other services

// In the place of the one that a build for a phone brings along.
class SignedIn : public Component, public IAccountChannel {
public:
    void Init(Done done) override { done(true, {}); }
    // An empty id stands for a login that failed or was given up, so a test chooses the outcome by
    // setting the id.
    void Login(LoggedIn done) override { done(!id.empty(), name, id); }
    void LoginOut(Done done) override { done(true, {}); }
    void ExitGame(Done done) override { done(true, {}); }
    static inline std::string name, id;
};

class BindingTest : public SettingsTest {
protected:
    BindingTest()
    {
        ComponentClass::Of<SignedIn>().Register("FacebookAccountChannel", {});
        SignedIn::name = "Ann";
        SignedIn::id = "FB@12";
        // The account in use before any binding. Afterwards it is either still this one or the id
        // from the service, which tells the two outcomes apart.
        AccountManager::SetCurrentAccount("D@1");
        server.AnswerFrom("PanelBindAccountSetting");
    }
};

TEST_F(BindingTest, AnAccountThatNobodyHasBecomesThePlayers)
{
    const auto panel = Open<PanelBindAccountSetting>();
    // The login fails on the phone's side, so the lobby isn't asked at all.
    SignedIn::id = "";
    Click(panel->FacebookBtn);
    EXPECT_EQ(server.Count<AccountBindAuthCheckReq>(), 0);
    EXPECT_FALSE(ResourceLoader::IsForceNoPause) << "also after a failure";

    SignedIn::id = "FB@12";
    Click(panel->FacebookBtn);
    Settle();
    Picture("accounts.png");
    // The holder is only looked up for an account that is taken, so no such question may appear
    // here.
    EXPECT_EQ(server.Count<LobbySelectAccountInfoReq>(), 0);
    EXPECT_THAT(Text(panel->FacebookBtn), HasSubstr("Ann"));
    EXPECT_EQ(Session::CurrentAccount(), "FB@12");
}

TEST_F(BindingTest, AnAccountOfAnotherRoleIsNotTakenFromIt)
{
    // The code carries the role that holds the account: the 9 returns as the userId of the next
    // request, which asks who that is.
    server.Answer<AccountBindAuthCheckReq>(AccountBindAuthCheckRep::Data{.statusCode = 9});
    server.Answer<LobbySelectAccountInfoReq>(
        LobbySelectAccountInfoRep::Data{.bindInfo = {._accountName = "Other", .accountTitle = 5, ._nickName = "Ann"}});
    const auto panel = Open<PanelBindAccountSetting>();
    Click(panel->FacebookBtn);
    Settle();
    EXPECT_EQ(server.Last<LobbySelectAccountInfoReq>()->userId, 9);
    const auto question = Opened<PanelBindAccount>();
    ASSERT_TRUE(question);
    EXPECT_THAT(Text(question->Panel), HasSubstr("Other"));
    // Keeping ends the matter: the old account stays, and no request to bind goes out.
    Click(question, "OnKeepClick");
    EXPECT_EQ(Session::CurrentAccount(), "D@1");
    EXPECT_EQ(server.Count<LobbyAccountBindReq>(), 0);
}

// --- Videos

struct FakeWebView : WebView {
    void Load(const std::string& page, const std::string&) override { address = page; }
    void Run(const std::string& script, std::function<void()> done) override
    {
        // Scripts are only recorded, in the order in which they come, and each counts as done at
        // once, so a chain of them runs through within one call.
        scripts.push_back(script);
        if (done) done();
    }
    void GoForward() override {}
    void GoBack() override {}
    void Close() override { onClosed(); }
    // Static, because the panel owns the view and destroys it, while the test still reads these
    // after the panel is closed.
    static inline std::string address;
    static inline Lines scripts;
};

TEST_F(SettingsTest, PagesOfVideosAreZoomedAndOpenOnTheirVideos)
{
    FakeWebView::scripts.clear();
    FakeWebView* view = nullptr;
    // The view goes to the panel, and the test keeps a bare pointer to play its events. It may be
    // used only while the panel holds the view.
    WebView::Maker = [&] {
        auto made = std::make_unique<FakeWebView>();
        view = made.get();
        return made;
    };
    // The name in video_jump contains a quotation mark once the JSON is read, and must be escaped
    // again when it is put into a script.
    GameSwitches::Set(R"({"video_scale": "0.5", "video_jump": "a\"b", "remove_divs": "advert"})");
    const auto panel = Open<PanelVideoAlbumMain>();
    Picture("videos.png");
    ClickItem(panel->GItemList, 1);
    ASSERT_TRUE(view);
    EXPECT_THAT(FakeWebView::address, HasSubstr("v=2"));
    // A finished page gets its scripts in a fixed order: the jump, the removal, then the zoom.
    view->onPageFinished("https://example.org/topic/1");
    ASSERT_EQ(FakeWebView::scripts.size(), 3);
    EXPECT_THAT(FakeWebView::scripts[0], HasSubstr(R"(ClassName("a\"b"))")) << "a name can't become a script";
    EXPECT_THAT(FakeWebView::scripts[1], HasSubstr("removeChild"));
    EXPECT_EQ(FakeWebView::scripts[2], "document.body.style.zoom=0.5;");
    Pass(1.5);
    // The factor is the inverse of the page's: 0.5 * 2 = 1.
    EXPECT_THAT(FakeWebView::scripts.back(), HasSubstr("zoom =\"2\"")) << "some things keep their size";
    Click(panel, "OnFinishClick");
    Settle();
    // Scripts are still sent from time to time while the page is open. After the closing, 4
    // seconds must bring none, for there is no view to take them.
    const size_t before = FakeWebView::scripts.size();
    Pass(4);
    EXPECT_EQ(FakeWebView::scripts.size(), before);
    // The maker refers to a local variable of this test, so it must not outlive it.
    WebView::Maker = {};
    GameSwitches::Set("{}");
}
