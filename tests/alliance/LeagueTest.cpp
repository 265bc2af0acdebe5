/*
 * Covers the league as a member of an alliance meets it in the lobby: the list of battles with a
 * different way into each, and the window that ends a season with its reward. The fixture puts the
 * player into alliance 77 and keeps the replies that the alliance window needs. Tests add the
 * battle list or a refusal, click, and check the request, the notice and which window is open.
 */
#include "client/alliance/league/PanelGangBattle.h"
#include "client/alliance/league/PanelGangMatchOverMain.h"
#include "client/alliance/league/PanelParticipantsDialog.h"
#include "client/alliance/league/PanelTournamentFinalsRank.h"
#include "client/alliance/lobby/PanelLobbyManageGang.h"
#include "client/lobby/battles/PanelLobbyRoom.h"
#include "tests/fixtures/InLobby.h"

using testing::HasSubstr;

// The battles of the player's alliance, and what they bring.
class LeagueTest : public InLobby {
protected:
    LeagueTest()
    {
        // The role has to belong to the alliance before the lobby opens, as the lobby starts from
        // this record.
        role.gangId = 77;
        lobby = OpenLobby();
        Session::EnterBattleData->gangId = 77;
        server.AnswerFrom("PanelLobbyManageGang");
        server.Answer<LobbySelfGangInfoReq>(LobbySelfGangInfoRep::Data{.id = 77, ._name = "Red Wolves"});
        server.Answer<LobbySynRoleInfoReq>(LobbySynRoleInfoRep::Data{.gangId = 77, .level = 6});
    }
    Ref<PanelGangBattle> OpenBattles()
    {
        const auto window = UIManager::Instance()->AddPopupPanel<PanelLobbyManageGang>();
        // The window is told whose alliance it shows before a tab is chosen, since the tab's page
        // loads for that alliance.
        window->SetData(77);
        window->JumpTab(PanelLobbyManageGang::GangBattle);
        Settle();
        return PageOf<PanelGangBattle>(window);
    }
    // Only state 2 carries an instance id, because that is the battle which can be entered. The
    // 7200 seconds show as 2H while a battle is being prepared.
    static Shared<GangBattleBean> Of(int32_t state, int32_t battlefield = League)
    {
        return Share(GangBattleBean{.battlefieldPrototypeId = battlefield,
                                    .state = state,
                                    .maxMemberCnt = 6,
                                    .curMemberCnt = 3,
                                    .startYetTime = 7200,
                                    .battleInstanceId = state == 2 ? 12 : 0});
    }

    Ref<PanelGameLobby> lobby;
};

TEST_F(LeagueTest, EachStateOfABattleHasItsWayIn)
{
    // States 1 to 4 stand at rows 0 to 3, so the row clicked below is the state less one.
    server.Answer<LobbyGangBattleInfoReq>(LobbyGangBattleInfoRep::Data{.gangBattleList = {Of(1), Of(2), Of(3), Of(4)}});
    const auto page = OpenBattles();
    Picture("gang_battles.png");
    const Lines battles = Texts(page->ItemList);
    EXPECT_THAT(battles[0], HasSubstr("Preparing(2H)"));
    EXPECT_THAT(battles[1], HasSubstr("(ID:12)"));
    EXPECT_THAT(battles[3], HasSubstr("Over"));
    EXPECT_THAT(battles[3], testing::Not(HasSubstr("3/6")));
    const auto click = [&](int index, const char* name) {
        Click(page->ItemList->GetChild(index)->Owner().Get<SkeinPanel>(), name);
    };
    click(0, "OnShowPlayersClick");
    Picture("gang_battle_members.png");
    // There are 6 rows, matching maxMemberCnt and not the 3 members who are in.
    EXPECT_EQ(Opened<PanelParticipantsDialog>()->ItemList->CountChildren(), 6);
    Click(Opened<PanelParticipantsDialog>(), "OnCloseClick");

    // State 3 only gives a notice, state 2 goes straight to instance 12, and state 1 leads into a
    // room.
    click(2, "OnJoinBattleClick");
    EXPECT_EQ(TakeNotice(), "This battle is being prepared. It opens soon.");
    click(1, "OnJoinBattleClick");
    EXPECT_EQ(server.Last<EnterBattlecopyReq>()->id, 12);

    // The same row is clicked after a refusal and again after consent, so a refused attempt must
    // not block the next one.
    server.Answer<LobbyJoinRoomReq>(LobbyJoinRoomRep::Data{.resultCode = 1303});
    click(0, "OnJoinBattleClick");
    EXPECT_NE(TakeNotice(), "");
    server.Answer<LobbyJoinRoomReq>(LobbyJoinRoomRep::Data{.roomId = 5, .battlePrototypeId = League, .roomType = 2});
    click(0, "OnJoinBattleClick");
    EXPECT_TRUE(IsOpen<PanelLobbyRoom>());
}

TEST_F(LeagueTest, ARewardThatWasRefusedStaysToBeTaken)
{
    const auto window = Open<PanelGangMatchOverMain>();
    Picture("match_over.png");
    EXPECT_EQ(Text(window->GTitleText), "Season 3 is over");
    EXPECT_FALSE(IsShown(window->GMedalText));
    // A refusal has to leave the window open, because closing it would take away the button for
    // claiming the reward.
    server.Answer<LobbyGainLeagueMatchRewardReq>(LobbyGainLeagueMatchRewardRep::Data{.result = 1320});
    Click(window, "OnGetRewardClick");
    EXPECT_NE(TakeNotice(), "");
    EXPECT_TRUE(IsOpen<PanelGangMatchOverMain>());

    server.Answer<LobbyGainLeagueMatchRewardReq>(LobbyGainLeagueMatchRewardRep::Data{});
    // The lobby may have asked for this list already, so the test looks for an increase and not
    // for a fixed count.
    const int asked = server.Count<RoleDoingBattlecopyListReq>();
    Click(window, "OnGetRewardClick");
    EXPECT_FALSE(IsOpen<PanelGangMatchOverMain>());
    EXPECT_GT(server.Count<RoleDoingBattlecopyListReq>(), asked);
    const auto finals = Opened<PanelTournamentFinalsRank>();
    EXPECT_THAT(Texts(finals->GItemList)[0], HasSubstr("Iron Legion"));
    // The season is the one named in the title of the window that has just closed.
    EXPECT_EQ(server.Last<LobbyLeagueMatchHistoryRankReq>()->seasonId, 3);
    Picture("match_finals.png");
}
