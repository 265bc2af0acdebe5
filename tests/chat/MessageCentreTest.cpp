/*
 * Covers the tabs of the message centre: messages from the lobby with their counts and red points,
 * the notices that pop up, the alliance's enemies, past battles, and the logs of a battle.
 * MessageCentreTest builds messages, opens the centre at a tab and can lay the words of a map on
 * the device; LogTest adds what a battle needs. Lobby data comes as prepared answers or is pushed
 * with Send, while logs go over the battle channel and reach the page through LogManager. The
 * centre and its pages share one set of messages, so what is read in one place changes the numbers
 * and points in another.
 */
#include "client/chat/logs/LogManager.h"
#include "client/chat/logs/PanelLogMain.h"
#include "client/chat/messages/PanelBattlefieldHistoryMain.h"
#include "client/chat/messages/PanelGangEnemyMain.h"
#include "client/chat/messages/PanelMessagesMain.h"
#include "client/chat/messages/PanelPushMessageItem.h"
#include "client/chat/messages/PanelPushMessageListMain.h"
#include "client/chat/messages/PanelPushNotifyMain.h"
#include "client/core/texts/Localization.h"
#include "client/session/player/PlayerManager.h"
#include "client/ui/boxes/PanelConsumeDialog.h"
#include "client/ui/waiting/Waiting.h"
#include "engine/assets/Download.h"
#include "engine/files/Files.h"
#include "protocol/messages/lobby/chat.h"
#include "protocol/messages/lobby/gang_join.h"
#include "protocol/messages/lobby/login.h"
#include "protocol/messages/lobby/social.h"
#include "tests/fixtures/InLobby.h"
#include "toolkit/stage/Stage.h"
#include "tools/content/Bundles.h"

using testing::ElementsAre;
using testing::HasSubstr;

class MessageCentreTest : public InLobby {
protected:
    // Each message gets the same time, so rows stand in the order of the answer: of the ids 2 and
    // 3, row 1 is 3. isNew keeps its default, which counts as new; a test that needs an older
    // message clears it through the shared pointer.
    static Shared<LobbyPushInfo> Push(int64_t id, PushMsgType type, const std::string& text = "",
                                      const std::string& params = "")
    {
        return Share(LobbyPushInfo{
            .id = id, .type = static_cast<int32_t>(type), .time = Morning, ._paramObj = params, ._content = text});
    }
    // Page has to be the one that belongs to the tab. Tests that start at the mail tab drop the
    // result and reach the messages by a click. centre is empty until this has run.
    template <class Page>
    Ref<Page> OpenAt(EMessageTab tab)
    {
        centre = InLobby::Open<PanelMessagesMain>(static_cast<int32_t>(tab));
        return Scene::Get<Page>();
    }
    // The words of the river's map.
    static void SetMapTexts()
    {
        Localization::Instance()->SetAllMapVersion({{River, Share(MapUrl{.version = MapVersion})}});
    }
    // They are on the device already.
    static void KeepMapTexts()
    {
        qvio::OctetsStream kept; // how many texts, in which language, and of which version
        kept.Marshal(0).Marshal(static_cast<int32_t>(Language::en)).Marshal(MapVersion);
        const auto bytes = kept.Written();
        // The version in this file is the one SetMapTexts announces at the end, so the texts
        // beside it count as current and need no download.
        Files::Write(Files::DataFolder() / "translate_map_1.dat",
                     {reinterpret_cast<const char*>(bytes.data()), bytes.size()});
        // A message refers to these words as ##PLACE_FORD, the key with two signs before it. Both
        // languages get the same words, so a test may expect the English ones.
        for (const char* texts : {"txt_river_en.csv", "txt_river_cn.csv"})
            Files::Write(Files::DataFolder() / "map_texts" / texts, "PLACE_FORD,The old ford");
        SetMapTexts();
    }
    static constexpr int64_t MapVersion = 5;
    // The buttons of a row of the list.
    void Press(const Ref<PanelPushMessageListMain>& page, int row, const char* button)
    {
        // The row is looked up at each press and counts in the list as it stands then: after a
        // change of tab, row 0 is another message.
        Click(page->GItemList->GetChild(row)->Owner().Get<PanelPushMessageItem>(), button);
    }

    Ref<PanelMessagesMain> centre;
};

TEST_F(MessageCentreTest, MessagesAreSortedAndCountedOnce)
{
    // One message belongs to the lobby's own part of the page and two to the players' part, so the
    // page opens on a single row while the other button shows 2.
    server.Answer<LobbyPushInfoReq>(LobbyPushInfoRep::Data{
        .lobbyPushInfoList = {Push(1, PushMsgType::BeInvitedToRoom), Push(2, PushMsgType::FriendRequest, "Bo asks"),
                              Push(3, PushMsgType::FriendRequest, "Ann asks")}});
    OpenLobby();
    OpenAt<PanelPushMessageListMain>(EMessageTab::e_mail);
    Click(centre->GPushMessagesBtn);
    const auto page = Scene::Get<PanelPushMessageListMain>();
    EXPECT_TRUE(IsShown(page->Panel));
    EXPECT_THAT(Texts(page->GItemList), ElementsAre(HasSubstr("Invitation to a room")));
    EXPECT_EQ(Text(page->GOtherBtn), "Players  2");
    // Leaving and coming back may bring the same three messages again. The number has to stay at 2
    // and not grow to 4, since a message is known by its id.
    Click(centre->GMailBtn);
    EXPECT_FALSE(IsShown(page->Panel));
    Click(centre->GPushMessagesBtn);
    EXPECT_TRUE(IsShown(page->Panel));
    EXPECT_EQ(Text(page->GOtherBtn), "Players  2");
    Click(page->GOtherBtn);
    EXPECT_EQ(Text(page->GOtherBtn), "Players");
    Picture("messages.png");

    // Row 1 of the players' part is message 3, the second of the two requests.
    Press(page, 1, "OnAcceptBtnClick");
    EXPECT_EQ(server.Last<LobbyHandleAddFriendReq>()->id, 3);
    const int before = server.Count<LobbyPushInfoReq>();
    // From here on requests for the list stay unanswered. That shows two things at once: exactly
    // one request follows the answer, and no waiting sign covers the screen while it is open.
    server.Ignore<LobbyPushInfoReq>();
    Pass(1.5);
    EXPECT_EQ(server.Count<LobbyPushInfoReq>(), before + 1) << "the list follows the answer";
    EXPECT_FALSE(Waiting::IsAny()) << "he goes on meanwhile";
}

// The regular poll tells of news; whoever has read them needs no further poll.
TEST_F(MessageCentreTest, PointsGoOnceTheNewsWereRead)
{
    // Index 0 of the controller is the state without a point.
    const auto isRed = [](const Ref<ui::Button>& button) {
        return button->GetController("red")->GetSelectedIndex() != 0;
    };
    server.Answer<LobbyPushInfoReq>(LobbyPushInfoRep::Data{.lobbyPushInfoList = {Push(1, PushMsgType::BattleClose)}});
    const auto lobby = OpenLobby();
    // The poll brings only a number, and that is enough for the lobby's button. The centre is then
    // opened at the mails, so that the message is still unread when the second button is looked
    // at.
    server.Send(LobbySynPoolRep::Data{.totalPushNum = 1, ._sessionId = "S"});
    Settle();
    EXPECT_TRUE(isRed(lobby->GMailBtn));
    OpenAt<PanelPushMessageListMain>(EMessageTab::e_mail);
    EXPECT_TRUE(isRed(centre->GPushMessagesBtn));
    Click(centre->GPushMessagesBtn);
    // No further poll is sent between the click and these checks, so both points have to go by
    // what the client itself knows.
    EXPECT_FALSE(isRed(centre->GPushMessagesBtn));
    EXPECT_FALSE(isRed(lobby->GMailBtn));
}

// The lobby calls a message new only in the first list that has it.
TEST_F(MessageCentreTest, NewsLeaveTheMarksOfWhatIsUnread)
{
    const auto invitation = Push(1, PushMsgType::GangRequest), question = Push(2, PushMsgType::FriendRequest);
    server.Answer<LobbyPushInfoReq>(LobbyPushInfoRep::Data{.lobbyPushInfoList = {invitation, question}});
    OpenLobby();
    const auto page = OpenAt<PanelPushMessageListMain>(EMessageTab::e_pushMessages);
    // Going to the players' part and back marks message 2 as read. The alliance's part is not
    // visited, so message 1 stays unread.
    Click(page->GOtherBtn);
    Click(page->GLobbyBtn);
    // The pointers are kept so that the same messages can come a second time as old ones. Without
    // that, the marks could simply be counted anew from the list.
    invitation->isNew = question->isNew = false;
    server.Answer<LobbyPushInfoReq>(
        LobbyPushInfoRep::Data{.lobbyPushInfoList = {invitation, question, Push(3, PushMsgType::FriendRequest)}});
    Click(centre->GMailBtn);
    Click(centre->GPushMessagesBtn);
    // Message 1 is no longer new but was not read, so it still counts. Among the players' messages
    // 2 was read and 3 is new, which makes 1.
    EXPECT_EQ(Text(page->GGangBtn), "Alliance  1");
    EXPECT_EQ(Text(page->GOtherBtn), "Players  1");

    // That list may go to the page of the alliance's enemies.
    const auto late = Push(4, PushMsgType::FriendRequest);
    server.Answer<LobbyPushInfoReq>(LobbyPushInfoRep::Data{.lobbyPushInfoList = {late}});
    // The enemies' page asks for the list and so gets message 4 while it is new. The next list
    // calls it old, yet it has to be counted: with message 3, still unread, that makes 2.
    centre->ToChangeTab(EMessageTab::e_gangEnemy);
    Settle();
    late->isNew = false;
    server.Answer<LobbyPushInfoReq>(LobbyPushInfoRep::Data{.lobbyPushInfoList = {late}});
    Click(centre->GPushMessagesBtn);
    EXPECT_EQ(Text(page->GOtherBtn), "Players  2");
}

// A page that stays empty for a while would say that there is nothing.
TEST_F(MessageCentreTest, ThePlayerWaitsForTheWordsOfAMap)
{
    std::shared_ptr<Download> words;
    // Catches the download instead of letting it run, so the test decides when it ends.
    // SetMapTexts names a version without any files on the device, so the words have to be
    // fetched.
    Download::Take([&](const auto& asked) { words = asked; });
    SetMapTexts();
    const auto attack = Push(1, PushMsgType::BuildUnderAttack, "##PLACE_FORD");
    attack->battleId = River;
    server.Answer<LobbyPushInfoReq>(LobbyPushInfoRep::Data{.lobbyPushInfoList = {attack}});
    OpenLobby();
    OpenAt<PanelPushMessageListMain>(EMessageTab::e_pushMessages);
    ASSERT_TRUE(words);
    // The message can't be shown without its words, so the waiting sign stays until the download
    // has been answered and unpacked.
    EXPECT_TRUE(Waiting::IsAny());
    words->Answer(200, content::Zip({{"txt_river_en.csv", "PLACE_FORD,The old ford"}}));
    Settle();
    EXPECT_FALSE(Waiting::IsAny());
    Download::Take({});
}

// Each question goes back to whoever waits for the answer, once.
TEST_F(MessageCentreTest, QuestionsAreAnswered)
{
    const char* params = R"({"battlePrototypeId":1,"battleInstanceId":77,"personalRelationType":3})";
    // The messages fall into three parts of the page: 2 and 4 are invitations to a room, 1 is the
    // alliance's, and 3 is a player's. The parameters of message 3 can't be parsed, and it has to
    // be answerable even so.
    server.Answer<LobbyPushInfoReq>(
        LobbyPushInfoRep::Data{.lobbyPushInfoList = {Push(1, PushMsgType::GangRequest, "", params),
                                                     Push(2, PushMsgType::BeInvitedToRoom, "", params),
                                                     Push(3, PushMsgType::SendBirdInviteIntoGroup, "", "no JSON"),
                                                     Push(4, PushMsgType::BeInvitedToRoom, "", params)}});
    OpenLobby();
    const auto page = OpenAt<PanelPushMessageListMain>(EMessageTab::e_pushMessages);
    Press(page, 0, "OnAcceptBtnClick");
    // Accepting sends two things: the wish to join, with the number read from the JSON, and the
    // reply to message 2, which is row 0 here.
    EXPECT_EQ(server.Last<LobbyJoinRoomReq>()->battlePrototypeId, 1);
    EXPECT_EQ(server.Last<LobbyPushReplyReq>()->id, 2);
    Press(page, 1, "OnRefuseBtnClick");
    const auto signOf = [&](int row) {
        return page->GItemList->GetChild(row).As<ui::Container>()->GetController("relationship")->GetSelectedPage();
    };
    // An invitation to a room stays in the list and shows that it was answered. The alliance's
    // request below leaves the list, and the player's stays but loses its button.
    EXPECT_EQ(signOf(0), "answered");
    EXPECT_EQ(signOf(1), "answered");
    Picture("answers.png");
    Click(page->GGangBtn);
    Press(page, 0, "OnRefuseBtnClick");
    EXPECT_FALSE(server.Last<LobbyHandleGangInviteReq>()->agree);
    EXPECT_EQ(page->GItemList->CountChildren(), 0);
    Click(page->GOtherBtn);
    Press(page, 0, "OnAcceptBtnClick");
    EXPECT_EQ(server.Last<LobbySendBirdHandleInviteReq>()->id, 3);
    EXPECT_FALSE(Text(page->GItemList->GetChild(0)).find("Accept") != std::string::npos);
}

TEST_F(MessageCentreTest, NewMessagesPopUpOneAfterTheOther)
{
    OpenLobby();
    // The poll below tells only how many messages are new. The client then asks for that many, so
    // this answer has to be ready before the poll is sent.
    server.Answer<LobbyNewPushInfoReq>(
        LobbyNewPushInfoRep::Data{.lobbyPushInfoList = {Push(1, PushMsgType::GangGift, "second"),
                                                        Push(2, PushMsgType::BuildComplete, "[size=400]first")}});
    server.Send(LobbySynPoolRep::Data{.newPushNum = 2, ._sessionId = "S"});
    Pass(0.5);
    EXPECT_EQ(server.Last<LobbyNewPushInfoReq>()->count, 2);
    // The last message of the list pops up first. Its text is shown as it was sent: the size mark
    // must not take effect.
    const auto first = Scene::Get<PanelPushNotifyMain>();
    EXPECT_THAT(Text(first->Panel), HasSubstr(ui::RichText::Escape("[size=400]first")));
    Picture("push.png");
    // Together with the half second above this makes 6 seconds, by which time the first notice has
    // given way to the second.
    Pass(5.5);
    const auto second = Scene::Get<PanelPushNotifyMain>();
    EXPECT_THAT(Text(second->Panel), HasSubstr("second"));
    Click(second, "OnJumpClick");
    EXPECT_TRUE(IsOpen<PanelMessagesMain>()) << "the gift lies in a mail";
    Pass(6);
    EXPECT_FALSE(Scene::Get<PanelPushNotifyMain>());
}

TEST_F(MessageCentreTest, WhatPopsUpIsReadBeforeTheNewsOfABattle)
{
    KeepMapTexts();
    OpenLobby();
    const auto attack = Push(2, PushMsgType::BuildUnderAttack, "##PLACE_FORD");
    attack->battleId = River;
    // The attack comes one second after the gift, while the gift's notice is still up. It must
    // wait for its turn and not push the other aside.
    for (const auto& message : {Push(1, PushMsgType::GangGift, "first"), attack}) {
        server.Send(LobbyNewPushInfoRep::Data{.lobbyPushInfoList = {message}});
        Pass(1);
    }
    const auto shown = [] { return Text(Scene::Get<PanelPushNotifyMain>()->Panel); };
    EXPECT_THAT(shown(), HasSubstr("first"));
    // Now 6.5 seconds have passed since the first message, and the attack is shown, with its key
    // replaced by the words of its map.
    Pass(4.5);
    EXPECT_THAT(shown(), HasSubstr("The old ford"));
}

TEST_F(MessageCentreTest, EnemiesAndPastBattlesAreListed)
{
    server.AnswerFrom("PanelMessagesMain");
    LobbyEnemyRanklistRep::Data attackers;
    // Rank 4 goes in before rank 1, yet rank 1 has to stand on top. The counts are whole numbers:
    // 1204567 for rank 1 and 301141 for rank 4.
    for (const auto& [rank, name] : {std::pair(4, "Dust"), {1, "Iron Legion"}})
        attackers.gangRankListMap[rank] =
            Share(EnemyRankListBean{._gangName = name, ._leaderName = "Dirk", .count = 1204567 / rank});
    server.Answer<LobbyEnemyRanklistReq>(attackers);
    // Only the first message is about enemies, so the log on that page gets one row.
    server.Answer<LobbyPushInfoReq>(LobbyPushInfoRep::Data{
        .lobbyPushInfoList = {Push(1, PushMsgType::GangEnemyLog), Push(2, PushMsgType::GangGift)}});
    // The role has to belong to an alliance before the lobby opens, as the page is about that
    // alliance's enemies.
    role.gangId = 5;
    OpenLobby();
    const auto enemies = OpenAt<PanelGangEnemyMain>(EMessageTab::e_gangEnemy);
    EXPECT_THAT(Texts(enemies->GEnemyList)[0], HasSubstr("Iron Legion  Dirk"));
    Picture("enemies.png");
    EXPECT_EQ(enemies->GEnemyLogList->CountChildren(), 1);
    // Changing to the mails and back makes the page ask again, this time for an empty list.
    server.Answer<LobbyPushInfoReq>(LobbyPushInfoRep::Data{});
    centre->ToChangeTab(EMessageTab::e_mail);
    Settle();
    centre->ToChangeTab(EMessageTab::e_gangEnemy);
    Settle();
    Click(enemies->GTabCom->GetChild(1));
    Picture("enemies_none.png");

    centre->ToChangeTab(EMessageTab::e_battlefieldRecord);
    Settle();
    const auto history = Scene::Get<PanelBattlefieldHistoryMain>();
    // The battles are not sorted by their numbers: 45 stands last, behind 40.
    EXPECT_THAT(Texts(history->GItemList), ElementsAre(HasSubstr("ID:41"), HasSubstr("ID:40"), HasSubstr("ID:45")));
    Picture("history.png");
}

// Also for whoever hasn't been in that battle since the client began.
TEST_F(MessageCentreTest, WhatEnemiesDidIsToldInTheWordsOfItsMap)
{
    // No battle is set up here, so the words can come only from the files on the device.
    KeepMapTexts();
    const auto deed = Push(1, PushMsgType::GangEnemyLog, "##PLACE_FORD");
    deed->battleId = River;
    server.Answer<LobbyPushInfoReq>(LobbyPushInfoRep::Data{.lobbyPushInfoList = {deed}});
    role.gangId = 5;
    OpenLobby();
    const auto enemies = OpenAt<PanelGangEnemyMain>(EMessageTab::e_gangEnemy);
    Click(enemies->GTabCom->GetChild(1));
    EXPECT_THAT(Texts(enemies->GEnemyLogList), ElementsAre(HasSubstr("The old ford")));
}

class LogTest : public MessageCentreTest {
protected:
    // x and y are stored without braces, {beaten} with them. Its value has three cells divided by
    // bars, and the middle one holds a mark, which shows whether names are escaped in a table.
    static qv::Log Event(int32_t id, const std::string& title, bool isRead = false)
    {
        return {.id = id,
                ._time = "08:15",
                ._title = title,
                .isRead = isRead,
                .template_ = 2,
                .paramMap = {Share(LogProperty{"x", "120"}), Share(LogProperty{"y", "80"}),
                             Share(LogProperty{"{beaten}", "Tank|[b]Ann|X1 Y0"})}};
    }
    // LogManager has to exist before logs are sent over the battle channel. The player's id is set
    // as well, because single events carry the role they belong to.
    void OpenBattle()
    {
        OpenLobby();
        Object::Make("Battle")->Add<LogManager>();
        PlayerManager::MainPlayer()._id = Role;
    }
};

TEST_F(LogTest, EventsAreReadAndDeleted)
{
    OpenBattle();
    // The first message brings whole lists, one for each type; the updates after it bring one
    // event each. The event for Role + 1 must be dropped, so two rows and one unread event remain.
    SynRoleLog::Data all;
    all.logListMap.insert(1, Share(LogList{.logs = {Share(Event(1, "Old", true))}}));
    server.Send(all, NetChannelType::Battle);
    server.Send(UpdateRoleLog::Data{.roleId = Role, .type = 1, .log = Event(2, "New")}, NetChannelType::Battle);
    server.Send(UpdateRoleLog::Data{.roleId = Role + 1, .type = 1, .log = Event(3, "Of another role")},
                NetChannelType::Battle);
    Settle();
    const auto page = OpenAt<PanelLogMain>(EMessageTab::e_personalLog);
    EXPECT_THAT(Texts(page->GItemList), ElementsAre(HasSubstr("New"), HasSubstr("Old")));
    EXPECT_EQ(Text(page->GPersonalBattleBtn), "Battle  1");
    Picture("log.png");

    ClickItem(page->GItemList, 0);
    // Opening an event tells the server that it was read. Event 2 is row 0, since the later one
    // stands first.
    EXPECT_EQ(server.Last<ReadRoleLog>()->id, 2);
    Picture("log_detail.png");
    EXPECT_THAT(Text(page->LogDetail), HasSubstr(ui::RichText::Escape("[b]Ann"))) << "names stay whole in tables";
    // The button has no text while the details are open. Once they are closed it has its name
    // back, without the number.
    EXPECT_EQ(Text(page->GPersonalBattleBtn), "");
    Click(page->LogDetail->Owner().Get<PanelLogDetail>(), "OnCloseDetailClick");
    EXPECT_EQ(Text(page->GPersonalBattleBtn), "Battle");
    // A value may be a key itself: ##WEAPON_1003 is looked up once more and gives the weapon's
    // name.
    const qv::Log loss{.paramMap = {Share(LogProperty{"{troop}", "##WEAPON_1003"})}};
    EXPECT_EQ(LogText(loss).Resolve("{troop}"), "Tank");

    server.Answer<DelRoleLogReq>(DelRoleLogRes::Data{.ids = {1, 2}});
    Click(page, "OnBtSelectAllClick");
    Click(page, "OnBtDeleteSelectClick");
    // The ids go out in the order of the rows, the later event first.
    EXPECT_EQ(server.Last<DelRoleLogReq>()->ids, (std::vector<int32_t>{2, 1}));
    EXPECT_EQ(page->GItemList->CountChildren(), 0);
}

TEST_F(LogTest, EachKindBeginsWithItsLatest)
{
    OpenBattle();
    SynRoleLog::Data all;
    LobbyPushInfoRep::Data messages;
    // Fifty rows for each of two kinds make both lists long enough to scroll. The ids 1 to 50
    // occur in both kinds of events and again in both kinds of messages.
    for (const int32_t type : {1, 2}) {
        all.logListMap.insert(type, Share(LogList{}));
        for (int32_t id = 1; id <= 50; id++) {
            all.logListMap.Get(type)->get()->logs.push_back(Share(Event(id, "Long ago")));
            messages.lobbyPushInfoList.push_back(
                Push(id, type == 1 ? PushMsgType::BeInvitedToRoom : PushMsgType::FriendRequest));
        }
    }
    server.Send(all, NetChannelType::Battle);
    server.Answer<LobbyPushInfoReq>(messages);
    Settle();
    // The second argument changes what the list shows. The place the list was scrolled to must not
    // carry over to the other kind.
    const auto expectTop = [this](const Ref<ui::List>& list, const Ref<ui::Button>& tab) {
        ExpectFromTop(list, [&] { Click(tab); });
    };
    const auto log = OpenAt<PanelLogMain>(EMessageTab::e_personalLog);
    expectTop(log->GItemList, log->GPersonalTransportBtn);
    Click(centre->GPushMessagesBtn);
    const auto page = Scene::Get<PanelPushMessageListMain>();
    expectTop(page->GItemList, page->GOtherBtn);
}

TEST_F(LogTest, EachEventIsReadFromItsBeginning)
{
    OpenBattle();
    // One entry and 40 more, divided by double bars, make 41, which is too long for one view.
    std::string losses = "Tank|Ann|X1 Y0";
    for (int i = 0; i < 40; i++)
        losses += "||Tank|Ann|X1 Y0";
    SynRoleLog::Data all;
    all.logListMap.insert(1, Share(LogList{.logs = {Share(Event(1, "Old")), Share(Event(2, "New"))}}));
    // {beaten} is the last property that Event writes, so back() reaches it. A change in the order
    // there would replace another value here.
    for (const auto& log : all.logListMap.Get(1)->get()->logs)
        log->paramMap.back() = Share(LogProperty{"{beaten}", losses});
    server.Send(all, NetChannelType::Battle);
    Settle();
    const auto page = OpenAt<PanelLogMain>(EMessageTab::e_personalLog);
    ClickItem(page->GItemList, 0);
    // The other event is shown in the same window, so its list could keep the place where the
    // first was left.
    ExpectFromTop(page->LogDetail->Owner().Get<PanelLogDetail>()->ItemList, [&] {
        Click(page->LogDetail->Owner().Get<PanelLogDetail>(), "OnCloseDetailClick");
        ClickItem(page->GItemList, 1);
    });
}

TEST_F(LogTest, AnAlliancesEventsAreNotMissingBeforeTheyHaveCome)
{
    OpenBattle();
    // The request stays open. Until an answer arrives the page must not claim that there is
    // nothing.
    server.Ignore<GangLogListReq>();
    const auto page = OpenAt<PanelLogMain>(EMessageTab::e_gangLog);
    const auto saysNone = HasSubstr("Nothing has happened yet.");
    EXPECT_THAT(Text(page->Panel), testing::Not(saysNone));
    // An answer without any logs is what allows the page to say so.
    server.Send(GangLogListRes::Data{.type = static_cast<int32_t>(LogType::GangResource)}, NetChannelType::Battle);
    Settle();
    EXPECT_THAT(Text(page->Panel), saysNone);
}

TEST(LogTextTest, ValuesTakeTheirPlaces)
{
    const qv::Log log{.paramMap = {Share(LogProperty{"x", "1"}), Share(LogProperty{"{who}", "[b]Ann"}),
                                   Share(LogProperty{"{what}", "5||x2"})}};
    const LogText text(log);
    // Only names in braces are replaced: the x between them stays, although there is a property x
    // with the value 1. The double bar of a value becomes a single one in running text.
    EXPECT_EQ(text.Resolve("{who} x {what}"), "[b]Ann x 5|x2");
    // The marks of the pattern stay marks, while those inside a value are escaped.
    EXPECT_EQ(text.ResolveMarked("[i]{who}[/i]").text, "[i]" + ui::RichText::Escape("[b]Ann") + "[/i]");
    const auto isText = [](const char* cell) { return testing::Field(&ui::Marked::text, cell); };
    // In a table the double bar of a value divides cells just as the single bar of the pattern
    // does, so two places give three cells.
    EXPECT_THAT(text.ResolveCells("{what}|3"), ElementsAre(isText("5"), isText("x2"), isText("3")));
    EXPECT_EQ(text.Resolve(""), "");
}
