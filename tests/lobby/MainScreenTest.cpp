/*
 * Checks the lobby's main screen from outside: a test sets what the server answers, opens the
 * lobby, taps or lets time pass, and reads the texts, boxes and requests that follow. Answers have
 * to be in place before the tap, the call or the wait that asks for them. Battles reach an open
 * screen through a new request for the list, while news of the role and announcements are pushed
 * with server.Send. Further tests cover how the screen fits its display, the way into an assembly
 * battle and the first battle of a new role.
 */
#include "client/alliance/lobby/PanelLobbyManageGang.h"
#include "client/chat/ChatManager.h"
#include "client/core/SystemInfoConfig.h"
#include "client/core/loading/ResourceLoader.h"
#include "client/lobby/main/AutoEnterBattle.h"
#include "client/lobby/main/PanelAssemblyBattleList.h"
#include "client/lobby/main/PanelFailureCompensation.h"
#include "client/lobby/strip/PanelBattleMessageBox.h"
#include "client/lobby/strip/PanelGameLobbyGangBattleStateItem.h"
#include "client/profile/medals/PanelCharacterMedal.h"
#include "client/session/battlefield/BattlefieldSwitches.h"
#include "client/session/player/Membership.h"
#include "client/session/scenes/BattleEntry.h"
#include "client/technology/policies/GameLobbyPolicyManager.h"
#include "client/ui/boxes/PanelConsumeDialog.h"
#include "config/tables/policy.h"
#include "config/tables/season.h"
#include "config/tables/settings.h"
#include "engine/Clock.h"
#include "engine/Scene.h"
#include "protocol/messages/lobby/compress.h"
#include "protocol/messages/lobby/freefight.h"
#include "protocol/messages/lobby/policy_notice.h"
#include "tests/fixtures/InLobby.h"

using testing::HasSubstr;
using testing::Not;

class MainScreenTest : public InLobby {};

TEST_F(MainScreenTest, EachBattleButtonSaysWhatATapDoes)
{
    const auto lobby = OpenLobby();
    EXPECT_THAT(Text(lobby->BattleField), HasSubstr("Choose a battle"));
    // The last case is a battle whose room the role has left: it must read the same as having no
    // battle at all.
    const std::pair<int32_t, const char*> cases[] = {
        {State::Open, "To the front"},   {State::Playing, "Return to battle"}, {State::InRoom, "Back to your room"},
        {State::Queued, "In the queue"}, {State::Ended, "Claim the reward"},   {State::LeftRoom, "Choose a battle"}};
    for (const auto& [state, text] : cases) {
        // The ranked battle comes last in the list, so the check would fail if the button took the
        // last battle of whatever kind.
        Answer({Battle(state), Battle(0, Ranked)});
        lobby->RequestDoingBattleCopy();
        Settle();
        EXPECT_THAT(Text(lobby->BattleField), HasSubstr(text));
    }
}

TEST_F(MainScreenTest, BattlesStandOnTheButtonOfTheirKind)
{
    const auto lobby = OpenLobby({Battle(State::Playing, Assembly), Battle(State::Queued, League),
                                  Battle(State::InRoom, Ranked), Battle(State::Playing, League)});
    // None of the four battles is on River, so this button keeps the text it has without a battle.
    EXPECT_THAT(Text(lobby->BattleField), HasSubstr("Choose a battle"));
    EXPECT_THAT(Text(lobby->MatchMaking), HasSubstr("Back to your room"));
    EXPECT_THAT(Text(lobby->Tournament), HasSubstr("Return to battle")) << "the last one of a kind counts";
    Picture("lobby.png");
}

TEST_F(MainScreenTest, TimeGoesOnForQueuesAndTheLeague)
{
    const auto lobby = OpenLobby({Battle(State::Queued)});
    EXPECT_THAT(Text(lobby->Tournament), HasSubstr("Next fight in 2H0M"));
    // The queue counts up from 0 to 25 seconds, while the league counts down. Of its two hours
    // 1:59:35 are left, and the seconds are dropped, which gives 1H59M.
    Pass(25);
    EXPECT_THAT(Text(lobby->BattleField), HasSubstr("25S"));
    EXPECT_THAT(Text(lobby->Tournament), HasSubstr("Next fight in 1H59M"));
}

TEST_F(MainScreenTest, ATipSaysWhyTheLeagueRests)
{
    const auto lobby = OpenLobby();
    // The tip belongs to the component on the button's owner, not to the lobby panel, so it is
    // fetched from there.
    const Ref<ui::Button> tip = lobby->Tournament->Owner().Get<PanelGameLobbyGangBattleStateItem>()->Tip;
    EXPECT_FALSE(IsShown(tip));
    for (const auto& [season, text] : {std::pair{1, "The season is over."}, {2, "The next season hasn't begun yet."}}) {
        // This answer lists no battles and carries only the state of the season, so Answer() can't
        // be used for it.
        server.Answer<RoleDoingBattlecopyListReq>(RoleDoingBattlecopyListRep::Data{.state = season});
        lobby->RequestDoingBattleCopy();
        Settle();
        ASSERT_TRUE(IsShown(tip));
        EXPECT_EQ(tip->GetTooltip(), text);
        // A tap on the tip must stay with the tip and not go on to the button, which would open
        // the list of battles.
        Click(tip);
        EXPECT_FALSE(IsShown(lobby->BattleList));
    }
    Picture("lobby_season.png");
}

TEST_F(MainScreenTest, ABattleIsFoundAlsoWhenAnAnswerWasLost)
{
    server.Answer<LobbySynRoleInfoReq>(LobbySynRoleInfoRep::Data{.level = 6});
    const auto lobby = OpenLobby();
    // The request goes out while the server is silent, and the battle is set only afterwards. The
    // test doesn't ask again, so the text can change only if the client repeats its request within
    // the 40 seconds.
    server.Ignore<RoleDoingBattlecopyListReq>();
    lobby->RequestDoingBattleCopy();
    Answer({Battle(State::Playing)});
    Pass(40);
    EXPECT_THAT(Text(lobby->BattleField), HasSubstr("Return to battle"));
}

TEST_F(MainScreenTest, AQueueIsLeftOnlyWhenTheLobbyAgrees)
{
    const auto lobby = OpenLobby({Battle(State::Queued)});
    Click(lobby->BattleField);
    const auto box = Opened<PanelBattleMessageBox>();
    lobby->RequestDoingBattleCopy();
    // The half second keeps the check away from the moment when the label changes from one second
    // to the next.
    Pass(5.5);
    EXPECT_EQ(Text(box->MyTimeLabel), "5S") << "it goes on when the lobby lists the battles anew";
    Click(box, "OnCloseClick");

    // The first round is a refusal, with ret 5, and the role stays in the queue. The second has
    // ret 0 and frees the button. The box closes in both, so only the button tells the outcome.
    LobbyRequestRes::Data result{.reqType = LobbyRoleCancelQueueReq::PROTOCOL_TYPE, .ret = 5};
    for (const char* text : {"In the queue", "Choose a battle"}) {
        server.Answer<LobbyRoleCancelQueueReq>(result);
        Click(lobby->BattleField);
        Click(Opened<PanelBattleMessageBox>(), "OnConfirmClick");
        EXPECT_FALSE(IsOpen<PanelBattleMessageBox>());
        EXPECT_THAT(Text(lobby->BattleField), HasSubstr(text));
        result.ret = 0;
    }
    // The request names the battlefield, here 1, and not the id of the battle, which is 55.
    EXPECT_EQ(server.Last<LobbyRoleCancelQueueReq>()->battlefieldPrototypeId, River);
}

TEST_F(MainScreenTest, WhoHearsNothingCanLeaveAQueueOnceMore)
{
    const auto lobby = OpenLobby({Battle(State::Queued)});
    Click(lobby->BattleField);
    server.Ignore<LobbyRoleCancelQueueReq>();
    Click(Opened<PanelBattleMessageBox>(), "OnConfirmClick");
    // Any answer closes the box, even a refusal. Without one it has to be open after 35 seconds,
    // or the player could not try again.
    Pass(35);
    EXPECT_TRUE(IsOpen<PanelBattleMessageBox>());
}

TEST_F(MainScreenTest, LeavingAQueueSaysWhomItConcerns)
{
    const auto lobby = OpenLobby({Battle(State::Queued), Battle(State::Queued, League)});
    Click(lobby->BattleField);
    EXPECT_THAT(Text(Opened<PanelBattleMessageBox>()->Panel), HasSubstr("Leave the queue"));
    // The first box has to go before the second tap, so that the next text is read from the
    // league's box.
    Click(Opened<PanelBattleMessageBox>(), "OnCloseClick");
    Click(lobby->Tournament);
    EXPECT_THAT(Text(Opened<PanelBattleMessageBox>()->Panel), HasSubstr("Whoever waits with you"));
    Picture("queue_of_all.png");
}

TEST_F(MainScreenTest, ThePlayerReturnsToABattleByChoice)
{
    const auto battle = Battle(State::Playing);
    // Battle() sets no address, so a battle that the role is to enter gets one here.
    battle->_ip = "127.0.0.1", battle->_port = "9";
    const auto lobby = OpenLobby({battle});
    Click(lobby->BattleField);
    Click(Opened<PanelConsumeDialog>()->CancelBtn);
    // The id stays 0 until the player confirms. The tap alone must not choose the battle, and
    // refusing must leave the button ready for another tap.
    EXPECT_EQ(Session::EnterBattleData->id, 0);
    Click(lobby->BattleField);
    Click(Opened<PanelConsumeDialog>()->ConfirmBtn);
    EXPECT_EQ(Session::EnterBattleData->id, battle->id);
}

TEST_F(MainScreenTest, NobodyIsAskedWhetherHeWaitsForABattleThatHasBegun)
{
    const auto lobby = OpenLobby({Battle(State::Queued)});
    Click(lobby->BattleField);
    ASSERT_TRUE(IsOpen<PanelBattleMessageBox>());
    // The battle changes from queued to open while the box is still asking. The new list has to
    // close the box without a tap, as the question no longer applies.
    Answer({Battle(State::Open)});
    lobby->RequestDoingBattleCopy();
    Settle();
    EXPECT_FALSE(UIManager::Instance()->Popuping());
    EXPECT_THAT(Text(lobby->BattleField), HasSubstr("To the front"));
}

TEST_F(MainScreenTest, NewsLeadBackIntoEachBattleOfTheRole)
{
    const auto assembly = Battle(State::Playing, Assembly), war = Battle(State::Playing, League);
    // The third battle keeps id 55. Two of the three are on the league's button, which shows just
    // the last of them, so finding 57 proves that the search covers the whole list and not only
    // what the buttons show.
    assembly->id = 56, war->id = 57;
    const auto lobby = OpenLobby({assembly, war, Battle(State::Playing, League)});
    for (const int32_t id : {55, 56, 57}) {
        ASSERT_TRUE(lobby->ReturnBattleByInstanceID(id)) << id << " is called over";
        // Refusing closes the question, so the next id starts with no box open.
        Click(Opened<PanelConsumeDialog>()->CancelBtn);
    }
    EXPECT_FALSE(lobby->ReturnBattleByInstanceID(58));
}

TEST_F(MainScreenTest, PoliciesOfANewLevelShowUntilThePlayerHasLooked)
{
    // The role starts at level 6, so policies 1 and 2 are within its reach and the third follows
    // at level 8. Level 7 brings nothing new.
    Content::SetRows<TPolicy>({{.id = 1, .level = 1}, {.id = 2, .level = 6}, {.id = 3, .level = 8}});
    const auto lobby = OpenLobby();
    const auto point = [&] { return lobby->PolicyBtn->GetController("red")->GetSelectedPage(); };
    const auto reach = [&](int32_t level) {
        server.Send(LobbySynRoleInfoRep::Data{.level = level});
        Settle();
    };
    EXPECT_EQ(point(), "on");
    Click(lobby, "OnPolicyClick");
    UIManager::Instance()->RemovePopupPanel();
    // The player has looked at level 6, and 7 adds no policy, so the point stays off. It comes
    // back with the third policy at 8.
    reach(7);
    EXPECT_EQ(point(), "off");
    reach(8);
    EXPECT_EQ(point(), "on");
    Click(lobby, "OnPolicyClick");
    EXPECT_EQ(point(), "off");
    GameLobbyPolicyManager::OnReset();
    EXPECT_EQ(point(), "on") << "all can be learned anew";
}

// The cut is taken from both sides: with a width of 2400 and a cut of 90, buttons must lie between
// 90 and 2310.
struct Shape {
    int width, cut;
};
class ScreenShapeTest : public InLobby, public testing::WithParamInterface<Shape> {
protected:
    // The width is static and would otherwise carry over into the tests that run after this one.
    ~ScreenShapeTest() override { SystemInfoConfig::bandgWidthSize = 0; }
};
INSTANTIATE_TEST_SUITE_P(, ScreenShapeTest, testing::Values(Shape{1920, 0}, Shape{2400, 90}));

TEST_P(ScreenShapeTest, NothingIsCutOffOrCovered)
{
    const auto [width, cut] = GetParam();
    // Size and cut are set before the lobby opens, so that it is laid out for this shape from the
    // start.
    Screen::SetSize({width, 1080});
    SystemInfoConfig::bandgWidthSize = cut;
    const auto lobby = OpenLobby({Battle(State::Queued)});
    std::vector<std::pair<std::string, Rect>> buttons;
    // Looks only at buttons that are direct children of the panel and shown. Hidden ones may lie
    // anywhere.
    for (int i = 0; i < lobby->Panel->CountChildren(); i++)
        if (const auto button = lobby->Panel->GetChild(i).As<ui::Button>(); button && button->IsShown())
            buttons.emplace_back(Text(button), button->OnStage());
    // Without this check the loops below would pass with nothing to look at.
    ASSERT_FALSE(buttons.empty());
    for (const auto& [name, place] : buttons) {
        EXPECT_GE(place.x, cut) << name;
        EXPECT_LE(place.Right(), width - cut) << name;
        EXPECT_GE(std::min(place.width, place.height), 88) << name << " is too small for a thumb";
        // Two buttons are apart if one ends where the other begins, or before, on either axis.
        // Sharing an edge is allowed: one that ends at 500 and one that starts at 500 pass. The
        // comparison of names lets a button pass against itself.
        for (const auto& [other, there] : buttons)
            EXPECT_TRUE(name == other || place.x >= there.Right() || there.x >= place.Right() ||
                        place.y >= there.Bottom() || there.y >= place.Bottom())
                << name << " overlaps " << other;
    }
    Picture(cut > 0 ? "lobby_wide.png" : "lobby_queue.png");
}

TEST_F(MainScreenTest, TheRoleIsShownAsTheLobbyTellsIt)
{
    const auto lobby = OpenLobby();
    // Only the level is sent, yet the session's rankLevel has to follow it from 6 to 7.
    LobbySynRoleInfoRep::Data news{.state = 1, .gangId = 12, .gem = 9, .money = 1234567, .level = 7};
    server.Send(news);
    Settle();
    EXPECT_EQ(Text(lobby->LbLevel), "Major");
    EXPECT_EQ(Text(lobby->LbRank), "7");
    EXPECT_EQ(Session::RoleData->rankLevel, 7) << "what needs this rank is open to him";
    // The amount is cut and not rounded: 1234567 would otherwise read 1.235M.
    EXPECT_THAT(Text(lobby->TitleResourceCom), HasSubstr("1.234M"));
    EXPECT_EQ(UIManager::Instance()->PopupNum(), 1) << "the player is told of the new alliance";
    // The same news again names an alliance that the role is already in, so no second box may
    // open.
    server.Send(news);
    Settle();
    EXPECT_EQ(UIManager::Instance()->PopupNum(), 1);
    Click(Opened<PanelConsumeDialog>()->ConfirmBtn);
    EXPECT_TRUE(IsOpen<PanelLobbyManageGang>());
}

TEST_F(MainScreenTest, AMessageThatWaitsIsMarkedFromTheBeginning)
{
    constexpr int64_t Bo = 9;
    ChatManager::Channels().AddPrivateChat(Bo, "Bo");
    // The message is there before the lobby opens, so the mark can't depend on hearing of its
    // arrival.
    ChatManager::Channels().SetUnreadMsg(Bo);
    EXPECT_EQ(OpenLobby()->Chat->GetController("red")->GetSelectedIndex(), 1);
}

TEST_F(MainScreenTest, MedalsAreThoseOfThePlayersLatestProfile)
{
    const auto lobby = OpenLobby();
    // Counts by the page of each slot, since the list may also hold slots without a medal.
    const auto worn = [&] {
        int count = 0;
        for (int i = 0; i < lobby->MedalList->CountChildren(); i++)
            count +=
                lobby->MedalList->GetChild(i).As<ui::Button>()->GetController("isEmpty")->GetSelectedPage() == "worn";
        return count;
    };
    // Gives the role medals 1 to the given number. Apart from that the profile holds only a name,
    // which is what tells the player's own from another's.
    const auto profile = [](const std::string& name, int32_t medals) {
        LobbyRoleInfoRep::Data role{._roleName = name};
        for (int32_t medal = 1; medal <= medals; medal++)
            role.activeMedalList[medal] = medal;
        return role;
    };
    server.Answer<LobbyRoleInfoReq>(profile("Ann Morgan", 1));
    Click(lobby, "OnMedalClick");
    EXPECT_EQ(worn(), 1);
    // The second medal is known only to the server until the panel closes, so closing it has to
    // fetch the profile anew.
    server.Answer<LobbyRoleInfoReq>(profile("Ann Morgan", 2));
    Click(Opened<PanelCharacterMedal>(), "OnCloseClick");
    EXPECT_EQ(worn(), 2);
    // Somebody else's profile arrives with three medals, and the player's own two must stay.
    server.Send(profile("Bo", 3));
    Settle();
    EXPECT_EQ(worn(), 2);
}

TEST_F(MainScreenTest, WhoJoinedByHimselfHearsWhenHeIsSentAway)
{
    OpenLobby();
    // The role has to be in an alliance first, since it is the change from 12 to 0 that brings the
    // message.
    Membership::Set(12);
    server.Send(LobbySynRoleInfoRep::Data{.state = 1, .gangId = 0, .level = 6});
    Settle();
    EXPECT_THAT(Text(Opened<PanelConsumeDialog>()->Panel), HasSubstr("no longer"));
}

TEST_F(MainScreenTest, ATapBesideTheFriendsHidesThem)
{
    const auto lobby = OpenLobby();
    Click(lobby, "OnFriendsClick");
    EXPECT_TRUE(IsShown(lobby->FriendCom));
    // The tap lands on another part of the lobby, not on the button that opened the friends.
    Click(lobby->Effect);
    EXPECT_FALSE(IsShown(lobby->FriendCom));
}

TEST_F(MainScreenTest, AnnouncementsPlayOneAfterTheOther)
{
    const auto lobby = OpenLobby();
    LobbyMarqueeRes::Data held;
    held.marquee[1] = Share(MarqueeInfo{.id = 1, ._content = "for all"});
    // This one is meant for the scenes 3 and 8, so it must not appear in the lobby.
    held.marquee[2] =
        Share(MarqueeInfo{.id = 2, ._sceneIds = "3;8", ._content = "for other battles", .effectiveTime = 5});
    server.Answer<LobbyMarqueeReq>(held);
    Content::SetRows<TMarquee>({{.id = 7, .repeat = 1, .intervalTime = 60}});
    LobbySynPoolRep::Data poll{._sessionId = "S"};
    // The part before the bar is a number and the rest is the text. The first entry has no number
    // and the second no text, so both are passed over and "news" comes first.
    poll.marquees = {"no number|x", "7", "7|news"};
    poll.remindMap[39] = true;
    server.Send(poll);
    Settle();
    EXPECT_EQ(Text(lobby->MarqueeCom), "news");
    Pass(7);
    EXPECT_EQ(Text(lobby->MarqueeCom), "for all");
    // Its id is the one already on the screen, so it must not be queued a second time: seven
    // seconds later nothing is left to play.
    server.Send(held); // again, while it runs
    Pass(7);
    EXPECT_FALSE(IsShown(lobby->MarqueeCom));
    // By now 7 + 7 + 47 = 61 seconds have passed, just over the interval of 60 in row 7, so "news"
    // is due again.
    Pass(47);
    EXPECT_EQ(Text(lobby->MarqueeCom), "news") << "its row says that it comes again";
    Pass(7);
    // The table has no row 8, and the announcement still plays. Its text is a key with parameters,
    // and a name that looks like markup has to come out as plain characters.
    poll.marquees = {R"(8|@@{"mainKey":"##LOBBY_LEAGUE_NEXT","parameters":["[i]Bo"]})"};
    poll.remindMap.clear();
    server.Send(poll);
    Settle();
    EXPECT_THAT(Text(lobby->MarqueeCom), HasSubstr(ui::RichText::Escape("[i]Bo"))) << "a name is no mark";
}

TEST_F(MainScreenTest, TheRoadIntoAnAssemblyBattle)
{
    // Registration for both matches ends at 8:01, a minute after the lobby opens. The end is
    // written in a different form from the other times, and both forms must be read.
    Content::SetRows<TLeagueMatchTime>({{.id = 4,
                                         ._registerStartTime = "2026-01-01 06:00:00",
                                         ._registerEndTime = "2026/1/1 8:01:00",
                                         ._startBattleTime = "2026-01-01 10:00:00",
                                         .battleId = Assembly},
                                        {.id = 5,
                                         ._registerStartTime = "2026-01-01 06:00:00",
                                         ._registerEndTime = "2026/1/1 8:01:00",
                                         ._startBattleTime = "2026-01-01 11:00:00",
                                         .battleId = Assembly}});
    // At first the role is registered for no match.
    server.Answer<LobbyFreeFightSelectReq>(LobbyFreeFightRegisterRes::Data());
    const auto lobby = OpenLobby();
    // The device runs five hours ahead. By its clock registration would be long over, so the steps
    // below work only if the screen goes by the lobby's time.
    engine::Clock::SetDeviceTime(engine::Clock::DeviceTime() + 5 * 3600000);
    const auto entry = lobby->GAssemblyEntry;
    server.Answer<LobbyFreeFightRegisterReq>(LobbyFreeFightRegisterRes::Data{.battleList = {4}});
    Click(entry);
    Picture("assembly.png");
    const auto list = Opened<PanelAssemblyBattleList>();
    Click(list->GItemList->GetChild(0)->Owner().Get<SkeinPanel>(), "OnRegisterClick");
    EXPECT_FALSE(IsOpen<PanelAssemblyBattleList>());
    EXPECT_THAT(Text(entry), HasSubstr("Registered"));
    // A later question must get the same registration, or the entry would lose it during the wait.
    server.Answer<LobbyFreeFightSelectReq>(LobbyFreeFightRegisterRes::Data{.battleList = {4}});
    // This leads to 8:01:05, past the end of registration but well before the start at 10:00.
    Pass(65);
    EXPECT_THAT(Text(entry), HasSubstr("It begins soon"));
    Answer({Battle(State::Playing, Assembly)});
    lobby->RequestDoingBattleCopy();
    Settle();
    EXPECT_THAT(Text(entry), HasSubstr("The battle is on!"));
    GameUtils::IsFirstEnterBattle(Assembly, false);
    Answer({Battle(State::Ended, Assembly)});
    lobby->RequestDoingBattleCopy();
    Settle();
    Click(entry);
    EXPECT_FALSE(GameUtils::IsFirstEnterBattle(Assembly, false)) << "its introduction was read";
    // Clears what the tap on the ended battle opened, so that the next tap starts from the bare
    // lobby.
    UIManager::Instance()->RemoveAllPopPanel();

    Answer({});
    lobby->RequestDoingBattleCopy();
    // The battle is off the list and match 4 is among the defeats, so a tap on the entry now leads
    // to the compensation.
    server.Send(LobbyFreeFightRegisterRes::Data{.defeatList = {4}});
    Settle();
    LobbyFreeFightFailRewardRes::Data reward;
    reward.rewardMap[13] = 50;
    server.Answer<LobbyFreeFightFailRewardReq>(reward);
    Click(entry);
    Click(Opened<PanelFailureCompensation>(), "OnGetRewardClick");
    EXPECT_FALSE(IsShown(entry)) << "no match takes registrations any more";
}

TEST_F(MainScreenTest, WhoWaitsInVainForAnAssemblyBattleIsToldThatNoPlaceWasLeft)
{
    // Registration is over and the match starts 20 seconds after the lobby opens.
    Content::SetRows<TLeagueMatchTime>({{.id = 4,
                                         ._registerStartTime = "2026-01-01 06:00:00",
                                         ._registerEndTime = "2026-01-01 07:00:00",
                                         ._startBattleTime = "2026-01-01 08:00:20",
                                         .battleId = Assembly}});
    server.Answer<LobbyFreeFightSelectReq>(LobbyFreeFightRegisterRes::Data{.battleList = {4}});
    const auto lobby = OpenLobby();
    // Set after the lobby has asked once, so the screen still believes in the registration until
    // it asks again.
    server.Answer<LobbyFreeFightSelectReq>(LobbyFreeFightRegisterRes::Data{.defeatList = {4}});
    // At 15 seconds the match has not started and there must be no second question. At 25 it has,
    // and the new answer turns the registration into a defeat.
    Pass(15);
    EXPECT_EQ(server.Count<LobbyFreeFightSelectReq>(), 1);
    Pass(10);
    Click(lobby->GAssemblyEntry);
    EXPECT_TRUE(IsOpen<PanelFailureCompensation>());
}

TEST_F(MainScreenTest, ANewRoleIsTakenIntoItsFirstBattle)
{
    // Has to be set before OpenLobby, which sends the role.
    role.teachBattle.battleId = River;
    OpenLobby({Battle(State::Queued)});
    server.Answer<LobbySingleRoleIntoQueue>(LobbyRequestRes::Data{.reqType = LobbySingleRoleIntoQueue::PROTOCOL_TYPE});
    Object::Make("AutoEnterBattle")->Add<AutoEnterBattle>();
    Settle();
    EXPECT_EQ(server.Last<LobbySingleRoleIntoQueue>()->battlefieldPrototypeId, River);
    // The list still holds the queued battle without an address, so the role must keep waiting.
    Pass(6);
    EXPECT_EQ(Session::EnterBattleData->id, 0) << "the battle has no server yet";
    const auto battle = Battle(State::Open);
    battle->_ip = "127.0.0.1", battle->_port = "9";
    Answer({battle});
    // Nothing here asks for the list, so the client must do so by itself within six seconds to
    // find the battle and enter it.
    Pass(6);
    EXPECT_EQ(Session::EnterBattleData->id, battle->id);
}

TEST_F(MainScreenTest, ANewRoleIsQueuedAgainWhenTheLobbyDidNotHear)
{
    role.teachBattle.battleId = River;
    OpenLobby();
    server.Ignore<LobbySingleRoleIntoQueue>();
    Object::Make("AutoEnterBattle")->Add<AutoEnterBattle>();
    Pass(31);
    // One request at the start and one repeat within 31 seconds. A higher count would mean that
    // the client presses the server too often.
    EXPECT_EQ(server.Count<LobbySingleRoleIntoQueue>(), 2);
}

// The lobby still counts the role among the players of that one.
TEST_F(MainScreenTest, ABattleThatIsOverIsLeft)
{
    Expect("there is no scene logo");
    const auto own = Battle(State::Ended);
    OpenLobby({own});
    // The list alone doesn't settle the matter: the client asks to enter, gets this error, and
    // after the player agrees it must ask exactly once to have the battle removed.
    server.Answer<EnterBattlecopyReq>(EnterBattlecopyRep::Data{.errCode = 292});
    BattleEntry::Instance()->RequestEnterBattle(own->id);
    Settle();
    Agree();
    EXPECT_EQ(server.Count<DeleteRoleDirtyDoingBattleReq>(), 1);
}
