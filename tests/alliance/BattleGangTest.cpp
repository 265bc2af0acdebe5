/*
 * Plays the alliance windows of a battlefield against a scripted server: members, applications,
 * joining, relations and leaving. A test first sets the answers, then opens a window and clicks,
 * and checks the last request, the notice and what is still open. Messages that nobody asked for
 * come in by Tell. The fixture makes the player Ann, a member of Own, and OpenOwn is the usual way
 * into the window, on a chosen tab.
 */
#include "client/alliance/battle/PanelGangApproval.h"
#include "client/alliance/battle/PanelGangDetail.h"
#include "client/alliance/battle/PanelGangDiplomacy.h"
#include "client/alliance/battle/PanelGangDiplomacyApplyItem.h"
#include "client/alliance/battle/PanelManageGang.h"
#include "client/alliance/join/PanelJoinGangDialog.h"
#include "client/alliance/join/PanelJoinGangMain.h"
#include "client/alliance/join/PanelJoinGangPage.h"
#include "client/alliance/lobby/PanelGangInfo.h"
#include "client/battle/relations/PanelDiplomacy.h"
#include "client/session/player/PlayerShortcuts.h"
#include "client/session/player/SessionPlayer.h"
#include "client/ui/boxes/PanelCommonMenuDialog.h"
#include "client/ui/boxes/PanelConsumeDialog.h"
#include "protocol/messages/client/query.h"
#include "protocol/messages/common/kinds.h"
#include "protocol/messages/lobby/chat.h"
#include "protocol/messages/ls/common.h"
#include "protocol/messages/ls/gang.h"
#include "protocol/messages/ls/gang_member.h"
#include "protocol/messages/ls/gang_relation.h"
#include "tests/fixtures/InBattle.h"

#include <gmock/gmock.h>

using testing::HasSubstr;

// The player's alliance on a battlefield.
class BattleGangTest : public InBattle {
protected:
    // Battle ids carry 2 in their high bits, above a small number; the two differ only in the
    // lowest part.
    static constexpr int64_t Own = (int64_t{2} << 60) + 5, Other = (int64_t{2} << 60) + 6;

    BattleGangTest()
    {
        // The lobby knows the alliance as 3 and the battle knows it as Own, so a test can tell
        // which of the two a window uses.
        Session::RoleData->_roleName = "Ann";
        Session::RoleData->gangId = 3;
        PlayerManager::MainPlayer()._ganId = Own;
        Session::EnterBattleData->gangId = 3;
    }

    static Shared<LogicMemnberRankInfo> Member(int64_t id, const std::string& name, int32_t rank, int32_t position = 3,
                                               int64_t gang = Own)
    {
        return Share(LogicMemnberRankInfo{.roleId = id,
                                          .rank = rank,
                                          ._name = name,
                                          .battleLevel = 4,
                                          .battleScore = 1200,
                                          .kill = 12,
                                          .dead = 3,
                                          .isQuit = false,
                                          .position = position,
                                          .gangId = gang,
                                          .treeType = 2});
    }
    static LogicGangMembersRep::Data Members(int64_t gang = Own)
    {
        // The members come with ranks 3, 1 and 2, so a window that shows them as sent fails the
        // test of their order.
        return {._gangLeaderName = "Ann",
                .gangMembers = 3,
                .gangMembersTop = 20,
                ._gangName = "Red Wolves",
                ._announcement = "[b]North[/b] first.",
                .gangMemberList = {Member(12, "Cornelius van der Meer", 3, 3, gang), Member(Me, "Ann", 1, 1, gang),
                                   Member(11, "Bo", 2, 2, gang)},
                .ranking = 2};
    }
    Ref<PanelManageGang> OpenOwn(const char* tab = "members")
    {
        // The answer must be set before the window opens, as the window asks for the members then.
        // A test that needs another answer for the members sets it without this helper.
        server.Answer<LogicGangMembersReq>(Members());
        const auto window = Open<PanelManageGang>(Own);
        window->TabCom->GetController("tab")->SetSelectedPage(tab);
        Settle();
        return window;
    }
};

// Rows are by rank, so row 2 is Cornelius with id 12 and row 1 is Bo with id 11, though the server
// sent Cornelius first. The requests are checked for these ids, which shows that a click acts on
// the sorted row and not on the one sent at that place.
TEST_F(BattleGangTest, MembersStandByRankAndAreLed)
{
    const auto page = PageOf<PanelGangDetail>(OpenOwn());
    Picture("battle_gang.png");
    const Lines members = Texts(page->ItemList);
    ASSERT_EQ(members.size(), 3u);
    EXPECT_THAT(members[0], HasSubstr("Ann"));
    EXPECT_THAT(members[2], HasSubstr("Cornelius"));
    EXPECT_EQ(Text(page->Notice), "[b]North[/b] first.");

    // Entry 3 of the menu opens a second menu with the duties. Duties count from 1 and entries
    // from 0, so duty 2 is entry 1.
    const auto give = [&](int32_t duty) {
        ClickItem(page->ItemList, 2);
        ClickItem(Opened<PanelCommonMenuDialog>()->GItemList, 3);
        ClickItem(Opened<PanelCommonMenuDialog>()->GSecondItemList, duty - 1);
    };
    give(GangDuty::DeputyChief);
    EXPECT_EQ(server.Last<ChangeGangMemberDuty>()->targetId, 12);
    EXPECT_EQ(server.Last<ChangeGangMemberDuty>()->duty.value, GangDuty::DeputyChief);
    give(GangDuty::Chief);
    EXPECT_EQ(server.Last<ChangeGangMemberDuty>()->duty.value, GangDuty::Chief);

    server.Answer<BattlefieldKickOffGangReq>(BattlefieldKickOffGangRes::Data{});
    // Counted before the click, so that the last check proves exactly one new request for the
    // members after the dismissal.
    const int asked = server.Count<LogicGangMembersReq>();
    ClickItem(page->ItemList, 1);
    ClickItem(Opened<PanelCommonMenuDialog>()->GItemList, 4);
    Agree();
    EXPECT_EQ(server.Last<BattlefieldKickOffGangReq>()->targetRoleId, 11);
    EXPECT_EQ(server.Count<LogicGangMembersReq>(), asked + 1);
}

TEST_F(BattleGangTest, NobodyWritesToWhoHasBlockedHim)
{
    // The block is known only from this reply, which is asked for by name; the list of members
    // says nothing of it.
    server.Answer<LobbyGetRoleBaseInfoByNameReq>(LobbyGetRoleBaseInfoByNameRep::Data{.isInBlackList = true});
    const auto page = PageOf<PanelGangDetail>(OpenOwn());
    ClickItem(page->ItemList, 2);
    ClickItem(Opened<PanelCommonMenuDialog>()->GItemList, 0);
    EXPECT_EQ(TakeNotice(), "This player has blocked you.");
}

TEST_F(BattleGangTest, LeavingTakesTheBattlesAnswer)
{
    // The refusal 1323 (ChiefMustStay) comes first: the window stays open and the player keeps
    // Own. With 0 the window closes and his alliance becomes -1. Both rounds run through the same
    // clicks, so only the answer makes the difference.
    for (const int32_t code : {1323, 0}) {
        server.Answer<BattlefieldQuitGangReq>(BattlefieldQuitGangRes::Data{.result = code});
        Click(PageOf<PanelGangDetail>(OpenOwn()), "OnLeaveGangClick");
        Agree();
        EXPECT_EQ(IsOpen<PanelManageGang>(), code != 0);
        EXPECT_EQ(PlayerManager::MainPlayer()._ganId, code ? Own : -1);
        // The refused round leaves its window open, and the next round has to begin without it.
        UIManager::Instance()->RemoveAllPopPanel();
    }
}

TEST_F(BattleGangTest, WhoeverIsSentAwayIsToldByTheLobby)
{
    Object::Make("SessionPlayer")->Add<SessionPlayer>();
    OpenOwn();
    // The same message about member 11 must leave the window alone; only the one about Me closes
    // it and clears the alliance.
    Tell(NotifyRoleGangChange::Data{.roleId = 11, .gangId = -1});
    EXPECT_TRUE(IsOpen<PanelManageGang>());
    Tell(NotifyRoleGangChange::Data{.roleId = Me, .gangId = -1});
    EXPECT_FALSE(IsOpen<PanelManageGang>());
    EXPECT_EQ(PlayerManager::MainPlayer()._ganId, -1);
    // No dialog yet: it comes with the lobby's own message below, which names no alliance.
    EXPECT_FALSE(IsOpen<PanelConsumeDialog>());
    server.Send(LobbySynRoleInfoRep::Data{.state = 1, .level = 6});
    Settle();
    EXPECT_THAT(Text(Opened<PanelConsumeDialog>()->Panel), HasSubstr("You no longer belong to an alliance."));
}

TEST_F(BattleGangTest, AnsweredApplicationsGoOnceTheBattleConfirmsOne)
{
    server.Answer<GangApprovalInfoReq>(GangApprovalInfoRes::Data{
        .memberApplys = {Share(MemberApply{.id = 31, ._name = "Dirk", .roleLevel = 3}),
                         Share(MemberApply{.id = 32, ._name = "Eve", .roleLevel = 4, .battleLevel = 2}),
                         Share(MemberApply{.id = 33, ._name = "Finn", .roleLevel = 4})}});
    const auto page = PageOf<PanelGangApproval>(OpenOwn("applications"));
    Picture("battle_gang_applications.png");
    // The result code is set before each click, so every decision can be granted or refused on its
    // own. The index is that of the row at that moment, which shifts as applications go.
    const auto decide = [&](int index, const char* how, int32_t code) {
        server.Answer<BattlefieldApproveGangReq>(BattlefiedlApproveGangRes::Data{.gangId = Own, .result = code});
        Click(page->ItemList->GetChild(index)->Owner().Get<SkeinPanel>(), how);
    };
    // Refused with 1320 (NotAllowed): there is a notice, and all three applications stay.
    decide(0, "OnItemBtYesClick", 1320);
    EXPECT_NE(TakeNotice(), "");
    EXPECT_EQ(page->ItemList->CountChildren(), 3);
    // Eve is turned down and the battle confirms it. Dirk, already answered above, goes with her,
    // so only Finn is left and stands at index 0 for the next decision.
    decide(1, "OnItemBtNoClick", 0);
    EXPECT_EQ(server.Last<BattlefieldApproveGangReq>()->operationCode, 0);
    EXPECT_THAT(Texts(page->ItemList), testing::ElementsAre(HasSubstr("Finn")));
    const int asked = server.Count<LogicGangMembersReq>();
    decide(0, "OnItemBtYesClick", 0);
    EXPECT_EQ(server.Count<LogicGangMembersReq>(), asked + 1) << "there is a new member";
}

TEST_F(BattleGangTest, WhoIsLetInLeadsOnToHisAlliance)
{
    // Two ways in are played: first the battle answers the application at once and it only waits,
    // then the approval arrives later by itself.
    PlayerManager::MainPlayer()._ganId = -1;
    server.Answer<LogicGangMembersReq>(Members(Other));
    server.Answer<BattlefieldJoinGangApplyReq>(BattlefieldJoinGangApplyRes::Data{});
    Click(PageOf<PanelGangDetail>(Open<PanelGangInfo>(Other, true)), "OnJoinGangClick");
    EXPECT_EQ(TakeNotice(), "Your application waits for approval.");
    // The window is closed and opened again, so that the second application starts from a fresh
    // one.
    UIManager::Instance()->RemoveAllPopPanel();

    const auto info = Open<PanelGangInfo>(Other, true);
    Picture("battle_gang_foreign.png");
    // Without an answer the application stays pending, so what follows can come only from the
    // approval told below. It closes the other alliance's window, opens the player's own and sets
    // his alliance to Other.
    server.Ignore<BattlefieldJoinGangApplyReq>();
    Click(PageOf<PanelGangDetail>(info), "OnJoinGangClick");
    EXPECT_EQ(server.Last<BattlefieldJoinGangApplyReq>()->gangId, Other);
    Tell(BattlefiedlApproveGangRes::Data{.gangId = Other});
    EXPECT_FALSE(IsOpen<PanelGangInfo>());
    EXPECT_TRUE(IsOpen<PanelManageGang>());
    EXPECT_EQ(PlayerManager::MainPlayer()._ganId, Other);
}

TEST_F(BattleGangTest, WhoPlaysForNoneIsAskedWhichToJoinWhateverTheLobbyKnows)
{
    Object::Make("SessionPlayer")->Add<SessionPlayer>();
    // The battle has no alliance for him while the lobby will answer 3. The battle's word must
    // win: he is asked which to join, and the 3 must not get into EnterBattleData.
    PlayerManager::MainPlayer()._ganId = Session::EnterBattleData->gangId = -1;
    server.Answer<LobbySynRoleInfoReq>(LobbySynRoleInfoRep::Data{.gangId = 3});
    GameUtils::OpenGangManagePanel();
    // Time passes so that a repeated request would show in the count.
    Pass(5);
    EXPECT_EQ(server.Count<LobbySynRoleInfoReq>(), 1);
    EXPECT_TRUE(IsShown(Opened<PanelJoinGangDialog>()->Panel));
    EXPECT_EQ(Session::EnterBattleData->gangId, -1) << "he enters again without one, too";
}

TEST_F(BattleGangTest, EachListOfAlliancesIsAskedForOnce)
{
    const auto gang = [](const std::string& name, int32_t rank) {
        return Share(LogicGangRecommendBean{.gangId = Other,
                                            ._gangName = name,
                                            .rank = rank,
                                            ._gangLeadername = "Eve",
                                            .memberLimit = 20,
                                            .pos = {1000, 2000}});
    };
    // The rank -1 is sent first but shown last, after rank 1: an alliance without a positive rank
    // must not lead the list.
    server.Answer<GangRecommendReq>(GangRecommendRes::Data{.gangList = {gang("Last", -1), gang("Iron Legion", 1)}});
    server.Answer<BattlefieldAllGangsReq>(BattlefieldAllGangsRes::Data{.gangList = {gang("Dust", 4)}});
    const auto window = Open<PanelJoinGangMain>(PanelJoinGangMain::EEnterType::e_join);
    const auto page = PageOf<PanelJoinGangPage>(window);
    Picture("battle_gang_find.png");
    EXPECT_THAT(Texts(page->ItemList), testing::ElementsAre(HasSubstr("Iron Legion"), HasSubstr("Last")));
    const auto turn = [&](const char* tab) {
        page->TabCon->GetController("Contro_GangType")->SetSelectedPage(tab);
        Settle();
    };
    // Going to and fro between the tabs must not ask again: each list is requested once and then
    // kept.
    for (const char* tab : {"all", "recommended", "all"})
        turn(tab);
    EXPECT_THAT(Texts(page->AllList), testing::ElementsAre(HasSubstr("Dust")));
    EXPECT_EQ(server.Count<BattlefieldAllGangsReq>(), 1);
    EXPECT_EQ(server.Count<GangRecommendReq>(), 1);

    // The new answer comes after the counts were checked, since a search does send the request
    // again, now with a name. What it finds is shown in the list of the recommended tab, in place
    // of the recommendations.
    server.Answer<BattlefieldAllGangsReq>(BattlefieldAllGangsRes::Data{.gangList = {gang("Wolves", 9)}});
    turn("recommended");
    Type(page->GangNameInput, "Wol");
    Click(page, "OnSearchClick");
    EXPECT_EQ(server.Last<BattlefieldAllGangsReq>()->_gangName, "Wol");
    EXPECT_THAT(Texts(page->ItemList), testing::ElementsAre(HasSubstr("Wolves")));
}

TEST_F(BattleGangTest, ARefusedRelationIsNoSuccess)
{
    server.Answer<LogicDipSituationReq>(LogicDipSituationRep::Data{
        .dipSituationList = {Share(LogicDipSituation{.gangId = Other,
                                                     .relationType = RelationType::Neutrality,
                                                     ._name = "Iron Legion",
                                                     ._leader = "Dirk",
                                                     .limitNum = 20,
                                                     .num = 4})},
        .foreignApplyList = {
            Share(ForeignApplyBean{
                .gangId = Other, ._name = "Iron Legion", .relationType = 2, .originalType = 3, .type = 1}),
            Share(ForeignApplyBean{.gangId = 9, ._name = "Dust", .relationType = 1, .originalType = 3, .type = 1})}});
    const auto page = PageOf<PanelGangDiplomacy>(OpenOwn("diplomacy"));
    const auto tabs = page->TabCom->GetController("Selected");
    // One round is refused and one is granted, with the same clicks. The refusal must show its own
    // text and not the time until the war, which only the code 0 brings.
    for (const auto& [code, notice] :
         {std::pair(1320, "Your duty in the alliance doesn't allow this."), {0, "Time until the war begins: 0 min"}}) {
        tabs->SetSelectedPage("neutral");
        Settle();
        server.Answer<LogicDipRelationChangeReq>(LogicDipRelationChangeRes::Data{.retCode = code});
        ClickItem(page->ItemSituationList, 0);
        ClickItem(Opened<PanelCommonMenuDialog>()->GItemList, 2);
        EXPECT_THAT(Text(Opened<PanelConsumeDialog>()->Panel), HasSubstr("declare war on Iron Legion"));
        Agree();
        EXPECT_EQ(server.Last<LogicDipRelationChangeReq>()->relationType, 1);
        EXPECT_EQ(TakeNotice(), notice);
    }
    Picture("battle_gang_relations.png");

    tabs->SetSelectedPage("applications");
    Settle();
    Picture("battle_gang_proposals.png");
    // Of the two proposals the first is agreed to. Its row goes with the click, as no answer to
    // the confirmation is set here.
    const auto item = page->ItemApplyList->GetChild(0)->Owner().Get<SkeinPanel>();
    Click(item, "OnAgreeClick");
    EXPECT_TRUE(server.Last<LogicDipRelationChangeConfirmReq>()->result);
    EXPECT_EQ(page->ItemApplyList->CountChildren(), 1);
}

TEST_F(BattleGangTest, WhoHasSeenAnAnswerAgreesToNothingElse)
{
    // The first row is an answer (type 2) and the second a proposal (type 1). Once the first is
    // gone, the proposal moves up to where the player has just clicked.
    server.Answer<LogicDipSituationReq>(LogicDipSituationRep::Data{
        .foreignApplyList = {
            Share(ForeignApplyBean{
                .id = 1, .gangId = Other, ._name = "Iron Legion", .relationType = 2, .originalType = 3, .type = 2}),
            Share(ForeignApplyBean{
                .id = 2, .gangId = 9, ._name = "Dust", .relationType = 2, .originalType = 3, .type = 1})}});
    const auto page = PageOf<PanelGangDiplomacy>(OpenOwn("diplomacy"));
    page->TabCom->GetController("Selected")->SetSelectedPage("applications");
    Settle();
    // Looked up anew at each call, because the row at index 0 changes.
    const auto first = [&] { return page->ItemApplyList->GetChild(0)->Owner().Get<PanelGangDiplomacyApplyItem>(); };
    Click(first(), "OnAgreeClick");
    EXPECT_THAT(Texts(page->ItemApplyList), testing::ElementsAre(HasSubstr("Dust")));
    // The button of the row that moved up is locked for a moment, so a second quick click can't
    // agree to a proposal nobody has read. After 1.1 seconds it works, and the request names
    // alliance 9.
    EXPECT_FALSE(first()->Button1->IsEnabled());
    Pass(1.1);
    Click(first(), "OnAgreeClick");
    EXPECT_EQ(server.Last<LogicDipRelationChangeConfirmReq>()->gangId, 9);
}

TEST_F(BattleGangTest, EnemiesAreReadFromTheFirst)
{
    LogicDipSituationRep::Data situation;
    // Even numbers are hostile and odd ones neutral, so each tab gets 30 rows, enough to scroll.
    // Turning to the other tab must begin at its top, not where the first was left.
    for (int32_t i = 0; i < 60; i++)
        situation.dipSituationList.push_back(Share(LogicDipSituation{
            .gangId = Other + i, .relationType = i % 2 ? RelationType::Neutrality : RelationType::Hostile}));
    server.Answer<LogicDipSituationReq>(situation);
    const auto page = PageOf<PanelGangDiplomacy>(OpenOwn("diplomacy"));
    const auto tabs = page->TabCom->GetController("Selected");
    tabs->SetSelectedPage("neutral");
    ExpectFromTop(page->ItemSituationList, [&] { tabs->SetSelectedPage("hostile"); });
}

TEST_F(BattleGangTest, UnitsOfANewEnemyAreHostileAtOnce)
{
    // The friendship is told before the unit enters, so the unit is a friend from its first
    // moment.
    Tell(SynGangRelationship::Data{.gangId = Own, .friends = {Other}});
    EnterAttr unit = Unit(Id(Foe, 9), {Meadow.x, Meadow.z + 20});
    unit.gangId = Other;
    unit._gangName = "Iron Legion";
    // The name holds markup, so the window must show it escaped.
    unit._pName = "Dirk [b]";
    Enter({unit});
    // Read anew from the unit at each call, so that it shows a change without the unit entering
    // again.
    const auto relation = [&] { return PickInfo::Of(*Find(Id(Foe, 9))).GetDiplomacy(); };
    EXPECT_EQ(relation(), DiplomacyType::Friend);
    Selector::Instance()->TurnTo(PickInfo::Of(*Find(Id(Foe, 9))));
    Settle();
    CommandManager::Instance()->InvokeCmd(89);
    Settle();
    const auto popup = Opened<PanelDiplomacy>();
    ASSERT_TRUE(popup);
    Picture("diplomacy.png");
    EXPECT_THAT(Text(popup->GContentText), HasSubstr(ui::RichText::Escape("Dirk [b]")));

    // An answer to somebody else.
    Tell(LogicDipRelationChangeRes::Data{});
    EXPECT_TRUE(IsOpen<PanelDiplomacy>());
    // The same answer closes the window once the player has asked for the change himself.
    server.Answer<LogicDipRelationChangeReq>(LogicDipRelationChangeRes::Data{});
    Click(popup, "OnEnemyClick");
    EXPECT_EQ(server.Last<LogicDipRelationChangeReq>()->gangId, Other);
    EXPECT_EQ(TakeNotice(), "Time until the war begins: 0 min");
    EXPECT_FALSE(IsOpen<PanelDiplomacy>());
    // The unit turns hostile where it stands, by this message about the two alliances alone.
    Tell(NotifyGangRelationshipChange::Data{.srcGangId = Own, .dstgetGangId = Other, .type = 1});
    EXPECT_EQ(relation(), DiplomacyType::Enemy);
}
