/*
 * Plays the lists of battles in the lobby and the room in which players gather for one. A test
 * sets what the lobby answers, opens it, clicks one of its buttons and reads cards, windows and
 * sent requests. The room window depends on two answers: the members come from LobbyRoomInfoReq,
 * and whether the room is queued or its battle is open comes from the list of the role's battles.
 * RequestDoingBattleCopy asks for that list again, so a test changes the answers first and calls
 * it afterwards.
 */
#include "client/lobby/battles/PanelAvailableTroopDialog.h"
#include "client/lobby/battles/PanelBattleInfoMain.h"
#include "client/lobby/battles/PanelBattleList.h"
#include "client/lobby/battles/PanelBattleListBigItem.h"
#include "client/lobby/battles/PanelBattleListSmallItem.h"
#include "client/lobby/battles/PanelLobbyRoom.h"
#include "client/lobby/battles/PanelRewardDialog.h"
#include "client/lobby/strip/PanelBattleMessageBox.h"
#include "client/session/scenes/GameQuiteManager.h"
#include "client/ui/boxes/PanelCommonMenuDialog.h"
#include "client/ui/boxes/PanelConsumeDialog.h"
#include "client/ui/boxes/PanelTextDialog.h"
#include "config/tables/battlefield_reward.h"
#include "config/tables/season.h"
#include "engine/device/Device.h"
#include "tests/chat/ChatTest.h"

using testing::HasSubstr;
using testing::Not;

class BattleListTest : public InLobby {
protected:
    static LobbyBattles Offer(int32_t battlefield) { return {.battleId = battlefield, .roomMaxMemberCnt = 5}; }

    void OfferBattles(std::vector<LobbyBattles> battles)
    {
        ChooseBattleTypeRep::Data list;
        for (const LobbyBattles& battle : battles)
            list.battleList.push_back(Share(battle));
        server.Answer<ChooseBattleTypeReq>(list);
    }
    static Ref<PanelBattleList> ListOf(Ref<PanelGameLobby> lobby)
    {
        return lobby->BattleList->Owner().Get<PanelBattleList>();
    }
    // Card has to be the panel that the list uses for the kind of battle: the small item, or
    // PanelBattleListBigItem for an alliance battle.
    template <class Card = PanelBattleListSmallItem>
    static Ref<Card> CardOf(Ref<PanelGameLobby> lobby, int index = 0)
    {
        return ListOf(lobby)->ItemList->GetChild(index)->Owner().Get<Card>();
    }
    template <class Request>
    void Accept()
    {
        // ret isn't set, which stands for agreement; the refusals in these tests carry a value
        // such as 5.
        server.Answer<Request>(LobbyRequestRes::Data{.reqType = Request::PROTOCOL_TYPE});
    }

    // The room of the role and two others, which Bo leads.
    void OfferRoom(int64_t leader)
    {
        // When Ann leads, the room lists them in this order: index 1 is Bo and 2 is Cid.
        LobbyRoomInfoRep::Data room{.maxMemberCnt = 5, .leaderId = leader, .battlePrototypeId = League};
        for (const auto& [id, name] :
             {std::pair(Role, "Ann"), std::pair(int64_t(9), "Bo"), std::pair(int64_t(11), "Cid")})
            room.members.push_back(Share(RoomMemberBean{.roleId = id, ._name = name, .level = 4}));
        server.Answer<LobbyRoomInfoReq>(room);
    }
    // Of an alliance battle, which Bo leads.
    Ref<PanelGameLobby> OpenRoom()
    {
        // The role is in room 5 already, so the tournament button opens the room and not the list.
        const auto battle = Battle(State::InRoom, League);
        battle->roomId = 5;
        OfferRoom(9);
        const auto lobby = OpenLobby({battle});
        Click(lobby->Tournament);
        EXPECT_TRUE(IsOpen<PanelLobbyRoom>());
        return lobby;
    }
};

TEST_F(BattleListTest, ABattleIsFoundReadAboutAndQueuedFor)
{
    role.gangId = 3;
    Content::SetRows<TBattlefieldDayReward>({{.id = River, ._rank = "1,3", .gold = 1500}});
    // Three kinds are offered, and the list behind a button takes just its own, so River is the
    // one card.
    OfferBattles({Offer(River), Offer(Ranked), Offer(League)});
    const auto lobby = OpenLobby();
    Click(lobby->BattleField);
    EXPECT_EQ(ListOf(lobby)->ItemList->CountChildren(), 1) << "other kinds have buttons of their own";
    EXPECT_EQ(Text(CardOf(lobby)->RankIcon1), "Recruit");
    Picture("battles.png");

    Click(CardOf(lobby), "OnBattleInfoClick");
    const auto info = Opened<PanelBattleInfoMain>();
    EXPECT_EQ(Texts(info->GNormalRewardList).at(1), "5000  Gold");
    EXPECT_EQ(Text(info->GPlayerNumText), "1 place");
    EXPECT_TRUE(IsShown(info->DayRewardBtn)) << "it says for which ranks they are";
    Picture("info.png");
    Click(info, "OnShowDescClick");
    EXPECT_THAT(Text(Opened<PanelTextDialog>()->Panel), HasSubstr("Good to know"));
    UIManager::Instance()->RemovePopupPanel();
    Settle();
    Click(info, "OnOpenAvailableTroopClick");
    const auto troops = Opened<PanelAvailableTroopDialog>();
    EXPECT_EQ(Texts(troops->GItemList).front(), "Infantry");
    Picture("troops.png");
    Click(troops, "OnCloseClick");
    Click(info, "OnOpenNormalRewardClick");
    EXPECT_THAT(Texts(Opened<PanelRewardDialog>()->GItemList).at(2), HasSubstr("3-10"));
    Picture("rewards.png");
    UIManager::Instance()->RemoveAllPopPanel();

    Accept<LobbySingleRoleIntoQueue>();
    Click(CardOf(lobby), "OnQuickInClick");
    EXPECT_EQ(server.Last<LobbySingleRoleIntoQueue>()->battlefieldPrototypeId, River);
    EXPECT_FALSE(IsShown(lobby->BattleList));
    // A second tap at the same place falls on what the closed list covered, and it mustn't open
    // anything.
    TapAgain();
    EXPECT_FALSE(UIManager::Instance()->Popuping()) << "what lay below the list";
    // Counted beforehand, since the list may have been asked for already. While the role is
    // queued, the lobby has to ask again within 21 seconds.
    const int asked = server.Count<RoleDoingBattlecopyListReq>();
    Pass(21);
    EXPECT_GT(server.Count<RoleDoingBattlecopyListReq>(), asked) << "by then the battle may have begun";
}

TEST_F(BattleListTest, OffersWhatTheStandInWrites)
{
    server.AnswerFrom("PanelBattleList");
    const auto lobby = OpenLobby();
    Click(lobby->BattleField);
    EXPECT_GT(ListOf(lobby)->ItemList->CountChildren(), 0);
}

// The list is opened twice, by two buttons. The note about an empty kind has to vanish when it
// opens again for a kind with battles.
TEST_F(BattleListTest, AKindWithoutBattlesSaysSo)
{
    OfferBattles({Offer(River)});
    const auto lobby = OpenLobby();
    Click(lobby->Events);
    EXPECT_THAT(Text(lobby->BattleList), HasSubstr("no battle of this kind"));
    Click(ListOf(lobby), "OnCloseClick");
    Click(lobby->BattleField);
    EXPECT_THAT(Text(lobby->BattleList), Not(HasSubstr("no battle of this kind")));
}

TEST_F(BattleListTest, TheBackKeyClosesAlsoAWindowThatIsOnItsWay)
{
    Object::Make("keys")->Add<GameQuiteManager>();
    OpenLobby();
    // Without this answer the room window is asked for but not shown yet. The back key has to take
    // it away all the same, and mustn't go on to the question of leaving the game.
    server.Ignore<LobbyRoomInfoReq>();
    UIManager::Instance()->AddPopupPanel<PanelLobbyRoom>()->SetData(2, League, 5);
    Device::BackKey().Raise();
    Settle();
    EXPECT_FALSE(UIManager::Instance()->FindPopup<PanelLobbyRoom>());
    EXPECT_FALSE(IsOpen<PanelConsumeDialog>()) << "nobody wants to leave the game";
}

TEST_F(BattleListTest, ACardSaysWhyARoleCantEnter)
{
    // Both cards are of the same battlefield. On the first the client judges the role's rank
    // itself; the second brings the lobby's own refusal.
    LobbyBattles closed = Offer(Ranked);
    closed.canEnter = false;
    // The card shows the first reason without its number in brackets: "Only for veterans".
    closed.whyCantEnter = {"Only for veterans [12]", "Not now"};
    OfferBattles({Offer(Ranked), closed});
    const auto lobby = OpenLobby();
    Click(lobby->MatchMaking);
    EXPECT_THAT(Text(CardOf(lobby, 0)->Panel), HasSubstr("Your rank is too low"));
    EXPECT_EQ(Text(CardOf(lobby, 1)->ServerTip), "Only for veterans");
    EXPECT_FALSE(CardOf(lobby, 1)->SingleBattle->IsEnabled());
    Picture("ladder.png");
}

TEST_F(BattleListTest, TheButtonOfAnAllianceBattleFollowsItsRoom)
{
    role.gangId = 3;
    // One battlefield in three states: no room yet, room 5 with two of five places taken, and a
    // battle that runs as instance 8. The text of the button says what a click would do in each.
    LobbyBattles joinable = Offer(League), running = Offer(League);
    joinable.roomId = 5, joinable.roomCurMemberCnt = 2, joinable._curFirstRankGangName = "Iron Division",
    joinable.cupType = 1;
    running.battleInstanceId = 8;
    OfferBattles({Offer(League), joinable, running});
    Content::SetRows<TBattlefieldCup>({{.battleId = League, .needGangMatchLevel = 2}});
    // Round 1 lies in the past and round 2 ahead, so the card shows the start of round 2.
    Content::SetRows<TLeagueMatchActive>(
        {{.round = 1, ._startRegisterTime = "2025-12-30 06:00:00", ._startFightTime = "2025-12-30 10:00:00"},
         {.round = 2, ._startRegisterTime = "2026-01-02 06:00:00", ._startFightTime = "2026-01-02 10:00:00"},
         {.round = 3, ._endRoundTime = "2026-01-06 10:00:00"}});
    const auto lobby = OpenLobby();
    Click(lobby->Tournament);
    const auto card = [&](int index) { return CardOf<PanelBattleListBigItem>(lobby, index); };
    EXPECT_EQ(Text(card(0)->GangMatch), "Open a room");
    EXPECT_EQ(Text(card(1)->GangMatch), "Join a room (2/5)");
    EXPECT_EQ(Text(card(2)->GangMatch), "Join the battle");
    EXPECT_EQ(Text(card(0)->StartFightTime), "2026-01-02 10:00:00") << "the next round";
    EXPECT_THAT(Text(card(1)->Panel), HasSubstr("Silver cup"));
    Picture("league.png");

    Click(card(0), "OnJoinRoomClick");
    EXPECT_EQ(server.Count<LobbyCreateRoomReq>(), 0) << "it costs something, so the player is asked";
    UIManager::Instance()->RemoveAllPopPanel();
    // The room tells of three members where the list said two; once joined, the button counts the
    // members and reads 3/5.
    OfferRoom(Role);
    server.Answer<LobbyJoinRoomReq>(LobbyJoinRoomRep::Data{.roomId = 5, .battlePrototypeId = League, .roomType = 2});
    Click(card(1), "OnJoinRoomClick");
    EXPECT_TRUE(IsOpen<PanelLobbyRoom>());
    EXPECT_EQ(Text(card(1)->GangMatch), "Your room (3/5)");
}

TEST_F(BattleListTest, ARoomIsNoLongerHisWhoHasLeftIt)
{
    role.gangId = 3;
    LobbyBattles joinable = Offer(League);
    joinable.roomId = 5, joinable.roomCurMemberCnt = 2;
    OfferBattles({joinable});
    OfferRoom(9);
    server.Answer<LobbyJoinRoomReq>(LobbyJoinRoomRep::Data{.roomId = 5, .battlePrototypeId = League, .roomType = 2});
    const auto lobby = OpenLobby();
    Click(lobby->Tournament);
    const auto button = [&] { return Text(CardOf<PanelBattleListBigItem>(lobby)->GangMatch); };
    Click(CardOf<PanelBattleListBigItem>(lobby), "OnJoinRoomClick");
    EXPECT_EQ(button(), "Your room (3/5)");
    Accept<LobbyLeaveRoomReq>();
    // Set before the click, because leaving makes the page ask for the battles again.
    OfferBattles({Offer(League)}); // the room is gone
    Click(Opened<PanelLobbyRoom>(), "OnLeaveRoomClick");
    EXPECT_EQ(button(), "Open a room");
    Click(CardOf<PanelBattleListBigItem>(lobby), "OnJoinRoomClick");
    // The request to open a room stays unanswered. After 31 seconds the list must still be there,
    // and not be hidden as if the role had gone to a room.
    server.Ignore<LobbyCreateRoomReq>();
    Agree();
    Pass(31);
    EXPECT_TRUE(IsShown(lobby->BattleList)) << "he can try again";
}

// The lobby's clock is a little behind: its first answer still names the round that has begun.
TEST_F(BattleListTest, TheNextRoundIsAskedForUntilTheLobbyKnowsIt)
{
    role.gangId = 3;
    OfferBattles({Offer(League)});
    const auto lobby = OpenLobby();
    RoleDoingBattlecopyListRep::Data league{.startNextRoundTime = Morning + 20000, .serverCurTime = Morning};
    league.hasReward = false;
    server.Answer<RoleDoingBattlecopyListReq>(league);
    Click(lobby->Tournament);
    lobby->RequestDoingBattleCopy();
    Settle();
    // The start at 20 seconds has passed, and the lobby still names it. That mustn't stop the page
    // from asking again.
    Pass(22);
    // An hour after Morning, in milliseconds. The page asks by itself within the next seven
    // seconds; about 29 seconds have gone by then, so 59 minutes and some seconds are left.
    league.startNextRoundTime = Morning + 3600000;
    server.Answer<RoleDoingBattlecopyListReq>(league);
    Pass(7);
    EXPECT_THAT(Text(CardOf<PanelBattleListBigItem>(lobby)->SeasonTimeValueLb), HasSubstr("59M"));
}

TEST_F(BattleListTest, WhereNoFightIsAheadNothingIsSaidOfIt)
{
    role.gangId = 3;
    OfferBattles({Offer(League)});
    const auto lobby = OpenLobby();
    // startNextRoundTime is left out, and a missing time mustn't be shown as a countdown.
    server.Answer<RoleDoingBattlecopyListReq>(RoleDoingBattlecopyListRep::Data{.hasReward = false});
    lobby->RequestDoingBattleCopy();
    Settle();
    Click(lobby->Tournament);
    EXPECT_THAT(Text(lobby->BattleList), Not(HasSubstr("Next fight in")));
}

TEST_F(BattleListTest, ARoomIsLedQueuedAndLeft)
{
    const auto battle = Battle(State::InRoom, League);
    battle->roomId = 5;
    OfferRoom(Role);
    const auto lobby = OpenLobby({battle});
    Click(lobby->Tournament);
    const auto room = Opened<PanelLobbyRoom>();

    // The answer is a plain yes without members, so the room takes Cid out by itself: three become
    // two, one fewer than the battlefield needs.
    Accept<LobbyKickRoomReq>();
    Click(room->PlayerList->GetChild(2)->Owner().Get<SkeinPanel>(), "OnKickMemberClick");
    EXPECT_EQ(Text(room->RoomPlayNum), "2/5");
    EXPECT_FALSE(room->StartBtn->IsEnabled()) << "the battlefield needs three";
    // The lobby names three members again, and its answer wins over what the room has worked out.
    OfferRoom(Role);
    lobby->RequestDoingBattleCopy();
    Settle();
    EXPECT_EQ(Text(room->RoomPlayNum), "3/5") << "each list of the role's battles asks for the members again";

    // The lobby refuses, then agrees.
    for (const int32_t result : {5, 0}) {
        // The role's battles have to agree with the result before the click, since the state of
        // the room is read from them too.
        battle->state = result == 0 ? State::Queued : State::InRoom;
        Answer({battle});
        server.Answer<LobbyRoomIntoQueue>(
            LobbyRequestRes::Data{.reqType = LobbyRoomIntoQueue::PROTOCOL_TYPE, .ret = result});
        Click(room, "OnStartBattleClick");
        Click(Opened<PanelConsumeDialog>()->ConfirmBtn);
        EXPECT_EQ(Text(room->StartBtn), result == 0 ? "Leave the queue" : "Start the battle");
        EXPECT_EQ(room->LeaveBtn->IsEnabled(), result != 0);
    }
    // The same button now leaves the queue, after a question in another kind of window. It turns
    // back with the lobby's yes: the battle's state is changed only afterwards.
    Accept<LobbyRoomCancelQueueReq>();
    Click(room, "OnStartBattleClick");
    Click(Opened<PanelBattleMessageBox>(), "OnConfirmClick");
    EXPECT_EQ(Text(room->StartBtn), "Start the battle");
    battle->state = State::InRoom;
    Answer({battle});
    lobby->RequestDoingBattleCopy();
    Settle();

    Accept<LobbyRoomChangeLeaderReq>();
    // Index 1 is Bo. As the new leader he moves to the front of the list, where Ann was.
    ClickItem(room->PlayerList, 1);
    const auto menu = Opened<PanelCommonMenuDialog>();
    EXPECT_EQ(Texts(menu->GItemList),
              (Lines{"Make leader", "Remove from the room", "Details", "Add friend", "Block", "Send mail"}));
    ClickItem(menu->GItemList, 0);
    EXPECT_EQ(Texts(room->PlayerList).front().substr(0, 2), "Bo");
    Accept<LobbyLeaveRoomReq>();
    Answer({});
    Click(room, "OnLeaveRoomClick");
    EXPECT_FALSE(IsOpen<PanelLobbyRoom>());
    EXPECT_THAT(Text(lobby->Tournament), HasSubstr("View"));
}

class RoomTest : public ChatTest {};

TEST_F(RoomTest, WhoGathersThereTalks)
{
    LobbyRoomInfoRep::Data members{.maxMemberCnt = 5, .leaderId = Bo, .battlePrototypeId = League};
    for (const auto& [id, name] : {std::pair(Role, "Cid"), std::pair(Ann, "Ann"), std::pair(Bo, "Bo")})
        members.members.push_back(Share(RoomMemberBean{.roleId = id, ._name = name, .level = 4}));
    server.Answer<LobbyRoomInfoReq>(members);
    const auto battle = Battle(State::InRoom, League);
    battle->roomId = 5;
    const auto lobby = OpenLobby({battle});
    Pass(0.2);
    Click(lobby->Tournament);
    const auto room = Opened<PanelLobbyRoom>();
    Type(room->Input, "Who takes the north?");
    Click(room, "OnSendBtnClick");
    EXPECT_THAT(Texts(room->MessageList).at(0), HasSubstr("Who takes the north?"));
    EXPECT_EQ(Text(room->Input), "");
    Picture("room.png");
    Click(room, "OnEmotionClick");
    Picture("room_faces.png");
    // A face is put into the input and not sent, and the list of faces closes after it.
    ClickItem(room->EmojiList, 10);
    EXPECT_EQ(Text(room->Input), "😊");
    EXPECT_FALSE(IsShown(room->EmojiList));
}

// A battle that has ended waits on one button with its reward, and a ranked room is in the queue on another.
TEST_F(BattleListTest, ARoomKnowsItsOwnBattle)
{
    const auto ended = Battle(State::Ended), queued = Battle(State::Queued, Ranked);
    // roomId ties this battle to the room. The button has to follow it, and not the ended battle
    // that comes first in the list.
    queued->id = 56, queued->roomId = 5;
    OfferRoom(Role);
    const auto lobby = OpenLobby({ended, queued});
    Click(lobby->MatchMaking);
    EXPECT_EQ(Text(Opened<PanelLobbyRoom>()->StartBtn), "Leave the queue");
}

TEST_F(BattleListTest, ARoomShowsNothingBeforeItIsKnown)
{
    const auto battle = Battle(State::InRoom, League);
    battle->roomId = 5;
    // No answer with members is set, so the window can't know yet who leads the room, and it shows
    // no start button.
    const auto lobby = OpenLobby({battle});
    Click(lobby->Tournament);
    EXPECT_FALSE(IsShown(Opened<PanelLobbyRoom>()->StartBtn));
    server.Send(LobbyRequestRes::Data{.reqType = LobbyRoomInfoReq::PROTOCOL_TYPE, .ret = 5});
    Settle();
    EXPECT_FALSE(IsOpen<PanelLobbyRoom>()) << "the role was removed from it meanwhile";
}

TEST_F(BattleListTest, ARoomThatTheLobbyDoesntTellOfCloses)
{
    const auto lobby = OpenRoom();
    // A plain yes that brings no members: the lobby has answered, and the room is taken for gone.
    Accept<LobbyRoomInfoReq>();
    lobby->RequestDoingBattleCopy();
    Settle();
    EXPECT_FALSE(IsOpen<PanelLobbyRoom>());
}

TEST_F(BattleListTest, ARoomStaysWhileTheLobbyIsSilent)
{
    const auto lobby = OpenRoom();
    // No answer at all says nothing about the room, unlike an answer without members. The window
    // stays through two waits of 31 seconds, with a question agreed to in between.
    server.Ignore<LobbyRoomInfoReq>();
    lobby->RequestDoingBattleCopy();
    Pass(31);
    Agree();
    Pass(31);
    EXPECT_TRUE(IsOpen<PanelLobbyRoom>());
}

TEST_F(BattleListTest, ARoomEntersItsBattle)
{
    const auto battle = Battle(State::Queued, League);
    battle->roomId = 5, battle->_ip = "127.0.0.1", battle->_port = "9";
    OfferRoom(9);
    const auto lobby = OpenLobby({battle});
    Click(lobby->Tournament);
    // The battle opens while the room is shown. With the next list the role enters it without a
    // click, and the window closes.
    battle->state = State::Open;
    Answer({battle});
    lobby->RequestDoingBattleCopy();
    Settle();
    EXPECT_EQ(Session::EnterBattleData->id, battle->id);
    EXPECT_FALSE(IsOpen<PanelLobbyRoom>());
}
