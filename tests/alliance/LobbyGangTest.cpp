/*
 * Plays the chief of an alliance in the lobby and goes through the tabs of the alliance window:
 * details, members, applications, privileges and log. The fixture holds one alliance record that
 * tests alter and hand to the test server again, which is how news from elsewhere reaches an open
 * window. Much of it concerns timing: lists change under an open menu, replies are refused or fail
 * to come, and taps follow one another quickly. An action must still reach the right member, and
 * the page must still show what is true.
 */
#include "client/alliance/PanelGangAnnouncementDialog.h"
#include "client/alliance/join/PanelChangeBadgeDialog.h"
#include "client/alliance/lobby/PanelAppointmentSettingDialog.h"
#include "client/alliance/lobby/PanelGangInfo.h"
#include "client/alliance/lobby/PanelLobbyGangApproval.h"
#include "client/alliance/lobby/PanelLobbyGangDetail.h"
#include "client/alliance/lobby/PanelLobbyGangLog.h"
#include "client/alliance/lobby/PanelLobbyGangMember.h"
#include "client/alliance/lobby/PanelLobbyGangPrivilege.h"
#include "client/alliance/lobby/PanelLobbyManageGang.h"
#include "client/core/Session.h"
#include "client/session/player/RemindType.h"
#include "client/session/player/Reminders.h"
#include "client/ui/boxes/PanelCommonMenuDialog.h"
#include "client/ui/boxes/PanelConsumeDialog.h"
#include "client/ui/waiting/Ask.h"
#include "tests/fixtures/InLobby.h"

using testing::HasSubstr;

// The chief of an alliance in the lobby.
class LobbyGangTest : public InLobby {
protected:
    static constexpr int64_t Own = 77;

    LobbyGangTest()
    {
        role.gangId = Own;
        role._gangName = "Red Wolves";
        OpenLobby();
        Session::EnterBattleData->gangId = Own;
        // Tests change this record for their own case. A disbandCountDown of -1 means that no end
        // is under way, while a positive value is the time left until it.
        record = {
            .id = Own,
            .seqId = 12,
            ._name = "Red Wolves",
            .ranking = 3,
            .level = 4,
            .gangLevelCurExp = 340,
            .gangLevelMaxExp = 1000,
            ._leaderName = "Ann Morgan",
            .memberCnt = 3,
            .memberLimit = 20,
            ._notice = "[b]We march[/b] at eight.",
            .memberList = {Member(Role, "Ann Morgan", 1), Member(11, "Bo", 3), Member(12, "Cornelius van der Meer", 5)},
            .buildTime = Morning,
            .accountGangScore = 1200,
            .championNum = 2,
            .enterBattleCount = 14,
            .disbandCountDown = -1,
            .applyStrategy = 2,
            .applyStrategyLevel = 5,
            .gangFlagBean = {._gangIcon = "gang_Badge_1003", .scoreLevel = 3, .flagLevel = 1001}};
    }

    static Shared<LobbyGangMember> Member(int64_t id, const std::string& name, uint8_t duty)
    {
        // The state is taken from the id so that the members differ: 11 gives 2 and 12 gives 0.
        return Share(LobbyGangMember{.id = id,
                                     ._name = name,
                                     .duty = {duty},
                                     .level = 4,
                                     .state = static_cast<int32_t>(id % 3),
                                     .battleScorelevel = 2});
    }
    // The record is handed over as it is now, so a test sets it up before this call. After a later
    // change it has to be given to the server again, and the window has to ask for it.
    Ref<PanelLobbyManageGang> OpenOwn(int32_t tab = PanelLobbyManageGang::MyGang)
    {
        server.Answer<LobbySelfGangInfoReq>(record);
        const auto window = UIManager::Instance()->AddPopupPanel<PanelLobbyManageGang>();
        window->SetData(Own);
        window->JumpTab(tab);
        Settle();
        return window;
    }

    LobbySelfGangInfoRep::Data record;
};

TEST_F(LobbyGangTest, TheRecordIsShownAndChanged)
{
    const auto page = PageOf<PanelLobbyGangDetail>(OpenOwn());
    Picture("gang_own.png");
    EXPECT_EQ(Text(page->Notice), record._notice);
    // The 1200 is the score in the record, and the 2000 is what the next step takes.
    EXPECT_EQ(Text(page->GangScoreNext), "1200/2000");
    EXPECT_EQ(Text(page->FoundedTime), "2026-01-01");

    Click(page, "OnOpenGangAnnouncementClick");
    const auto notice = Opened<PanelGangAnnouncementDialog>();
    Picture("gang_notice.png");
    // The refusal comes first and the dialog stays open. The second confirmation is made without
    // typing, so the text must have been kept.
    server.Answer<LobbyChangeAnnouncementReq>(LobbyChangeAnnouncementRep::Data{.retCode = 1320});
    Type(notice->InputText, " Bring tea.");
    Click(notice, "OnConfirmClick");
    EXPECT_EQ(TakeNotice(), "Your duty in the alliance doesn't allow this.");
    EXPECT_TRUE(IsOpen<PanelGangAnnouncementDialog>());
    server.Answer<LobbyChangeAnnouncementReq>(LobbyChangeAnnouncementRep::Data{});
    Click(notice, "OnConfirmClick");
    // The server's standing record still has the old notice, so the page can only know the new
    // words from the change that was accepted.
    EXPECT_THAT(Text(page->Notice), HasSubstr("tea"));

    // The badge dialog closes whether the change is refused or accepted, and only the refusal
    // gives a notice.
    for (const int32_t code : {1320, 0}) {
        server.Answer<LobbyChangeBadgeReq>(LobbyChangeBadgeRep::Data{.retCode = code});
        Click(page, "OnChangeBadgeClick");
        ClickItem(Opened<PanelChangeBadgeDialog>()->ItemList, 0);
        Click(Opened<PanelChangeBadgeDialog>(), "OnSaveClick");
        EXPECT_EQ(TakeNotice() != "", code != 0);
        EXPECT_FALSE(IsOpen<PanelChangeBadgeDialog>());
    }

    Click(page, "OnSetGangApplyClick");
    const auto rule = Opened<PanelAppointmentSettingDialog>();
    // The box counts from 0, so level 5 in the record is index 4.
    EXPECT_EQ(rule->ConditionBox->GetSelectedIndex(), 4);
    Picture("gang_rule.png");
    // This reply type serves several requests, and reqType says which one it answers.
    server.Answer<LobbyGangSetApplyStrategy>(
        LobbyRequestRes::Data{.reqType = LobbyGangSetApplyStrategy::PROTOCOL_TYPE});
    rule->ConditionBox->SetSelectedIndex(6);
    Click(rule, "OnSaveClick");
    EXPECT_EQ(server.Last<LobbyGangSetApplyStrategy>()->strategyLevel, 7);
    EXPECT_FALSE(IsOpen<PanelAppointmentSettingDialog>());
    // The standing record still says level 5, so index 6 shows that the accepted rule was kept on
    // the client.
    Click(page, "OnSetGangApplyClick");
    EXPECT_EQ(Opened<PanelAppointmentSettingDialog>()->ConditionBox->GetSelectedIndex(), 6);
}

TEST_F(LobbyGangTest, SpecialBadgesShowTheirTime)
{
    // With a special badge in use the dialog opens on the special ones, without a tab being
    // chosen.
    record.gangFlagBean._gangIcon = "gang_Badge_2001";
    // The time is in milliseconds: 90,061 seconds are a day, an hour and 61 seconds, shown as 1D1H
    // with the rest dropped. A value of -1 lasts for ever. Badge 99 gets no row, and 21 comes
    // before 22 although it is given second.
    server.Answer<LobbyBadgeListReq>(LobbyBadgeListRep::Data{.specialBadgeMap = {{22, -1}, {21, 90'061'000}, {99, 5}}});
    Click(PageOf<PanelLobbyGangDetail>(OpenOwn()), "OnChangeBadgeClick");
    const auto badges = Opened<PanelChangeBadgeDialog>();
    EXPECT_EQ(Texts(badges->ItemList), (Lines{"Left: 1D1H", "Left: for ever"}));
    EXPECT_EQ(Text(badges->BadageNameText), "Cup of the league");
    Picture("gang_badges_special.png");
}

TEST_F(LobbyGangTest, BadgesAreThoseOfTheChosenTab)
{
    server.Answer<LobbyBadgeListReq>(LobbyBadgeListRep::Data{.specialBadgeMap = {{22, -1}}});
    Click(PageOf<PanelLobbyGangDetail>(OpenOwn()), "OnChangeBadgeClick");
    const auto badges = Opened<PanelChangeBadgeDialog>();
    // The alliance wears a normal badge here, so this first count is that of the normal tab.
    const int normal = badges->ItemList->CountChildren();
    for (const char* tab : {"special", "normal"}) {
        badges->TabCom->GetController("Contro_Tab")->SetSelectedPage(tab);
        Settle();
    }
    // Both tabs have been visited by now. A repeated request must fill only the chosen one, so the
    // count has to equal the first one, without the special badge.
    AskAgain(NetChannelType::Lobby);
    Settle();
    EXPECT_EQ(badges->ItemList->CountChildren(), normal);

    // No answer is treated differently from a refusal: the choice isn't settled, so the dialog
    // stays.
    server.Ignore<LobbyChangeBadgeReq>();
    Click(badges, "OnSaveClick");
    Pass(31);
    EXPECT_TRUE(IsOpen<PanelChangeBadgeDialog>()) << "he can try again";
}

TEST_F(LobbyGangTest, WhoLeadsOthersStays)
{
    struct Case {
        std::string leader;
        int32_t members, countDown;
        std::string question;
        bool leaves;
    };
    // Quitting is never answered, so the player remains in the alliance for the next round.
    server.Ignore<LobbyQuitGangReq>();
    // The server counts over the whole test, so this sum grows only in the rounds where consent
    // really sends the request.
    int quits = 0;
    // A leader with other members may not go, a leader who is alone may, and so may anyone who
    // doesn't lead. The first round presses the same button as the others but must send nothing.
    for (const Case& each :
         {Case{"Ann Morgan", 2, -1, "You lead Red Wolves", false}, Case{"Ann Morgan", 1, -1, "You are the last", true},
          Case{"Bo", 2, -1, "Do you want to leave", true}}) {
        record._leaderName = each.leader;
        record.memberCnt = each.members;
        record.disbandCountDown = each.countDown;
        const auto window = OpenOwn();
        Click(PageOf<PanelLobbyGangDetail>(window), "OnLeaveGangClick");
        const auto box = Opened<PanelConsumeDialog>();
        EXPECT_THAT(Text(box->Panel), HasSubstr(each.question));
        Click(box, "ConfirmBtn");
        quits += each.leaves;
        EXPECT_EQ(server.Count<LobbyQuitGangReq>(), quits) << each.question;
        UIManager::Instance()->RemoveAllPopPanel();
        // This lets the unanswered request run out, and the boxes are cleared again afterwards
        // because giving up can open one of its own. Left open, it could be taken for the next
        // round's question.
        Pass(31);
        UIManager::Instance()->RemoveAllPopPanel();
    }
}

TEST_F(LobbyGangTest, AnEndThatWasTakenBackCanBeAskedForAgain)
{
    record.memberCnt = 1;
    // With the end already under way, the leave button takes it back at once and puts no question.
    record.disbandCountDown = 3600;
    const auto window = OpenOwn();
    const auto page = PageOf<PanelLobbyGangDetail>(window);
    server.Answer<CancelDisbandGangReq>(LobbyRequestRes::Data{.reqType = CancelDisbandGangReq::PROTOCOL_TYPE});
    // The window was opened with the old countdown. The new record reaches it only after the
    // cancellation, when it asks again.
    record.disbandCountDown = -1;
    server.Answer<LobbySelfGangInfoReq>(record);
    Click(page, "OnLeaveGangClick");
    EXPECT_FALSE(IsOpen<PanelConsumeDialog>());
    // Now the same button must lead to the question about leaving and not to another cancellation,
    // which is why the count stays at 1.
    Click(page, "OnLeaveGangClick");
    EXPECT_TRUE(IsOpen<PanelConsumeDialog>());
    EXPECT_EQ(server.Count<CancelDisbandGangReq>(), 1);

    server.Answer<LobbyQuitGangReq>(LobbyQuitGangRep::Data{});
    Agree();
    EXPECT_FALSE(IsOpen<PanelLobbyManageGang>());
}

// The list is told anew while the menu is open.
TEST_F(LobbyGangTest, AnActionGoesToTheMemberWhoWasTapped)
{
    const auto window = OpenOwn(PanelLobbyManageGang::GangMember);
    const auto page = PageOf<PanelLobbyGangMember>(window);
    Picture("gang_members.png");
    // Turns the order of the members round and lets the open window load it, so every position but
    // the middle one names someone else.
    const auto reverse = [&] {
        std::ranges::reverse(record.memberList);
        server.Answer<LobbySelfGangInfoReq>(record);
        window->Refresh();
        Settle();
    };

    ClickItem(page->ItemList, 0);
    EXPECT_FALSE(IsOpen<PanelCommonMenuDialog>()) << "the player himself";
    // Row 2 is Cornelius, id 12, as long as the list has its first order.
    ClickItem(page->ItemList, 2);
    const auto menu = Opened<PanelCommonMenuDialog>();
    ClickItem(menu->GItemList, 5);
    Picture("gang_member_menu.png");
    EXPECT_EQ(Texts(menu->GSecondItemList), (Lines{"Chief", "Deputy", "Officer", "Elite"}));
    // After this, row 2 is the chief herself. A menu that remembered the row and not the member
    // would change the wrong duty.
    reverse();
    server.Answer<LobbyChangeMemberDutyReq>(LobbyChangeMemberDutyRep::Data{});
    // Entry 2 is Officer, and duties count from 1, so the request carries 3.
    ClickItem(menu->GSecondItemList, 2);
    EXPECT_EQ(server.Last<LobbyChangeMemberDutyReq>()->targetId, 12);
    EXPECT_EQ(server.Last<LobbyChangeMemberDutyReq>()->duty.value, 3);

    // This restores the first order, and row 1 is Bo, id 11.
    reverse();
    ClickItem(page->ItemList, 1);
    ClickItem(Opened<PanelCommonMenuDialog>()->GItemList, 6);
    // Removing a member needs consent first, so nothing may have been sent yet.
    EXPECT_EQ(server.Count<LobbyKickGangMemberReq>(), 0);
    // Bo leaves the list while the question about him is open, and row 1 then belongs to the
    // chief. The request must still name 11.
    record.memberList.erase(record.memberList.begin() + 1);
    reverse();
    server.Answer<LobbyKickGangMemberReq>(LobbyKickGangMemberRep::Data{});
    Agree();
    EXPECT_EQ(server.Last<LobbyKickGangMemberReq>()->targetId, 11);
}

TEST_F(LobbyGangTest, WhoIsSentAwaySeesItAtOnce)
{
    OpenOwn();
    // The message names no alliance and isn't an answer to any request. The window has to close on
    // it without a click or a refresh.
    server.Send(LobbySynRoleInfoRep::Data{.level = 6});
    Settle();
    EXPECT_FALSE(IsOpen<PanelLobbyManageGang>());
}

TEST_F(LobbyGangTest, AForeignAllianceLeavesThePlayersOwnAlone)
{
    const auto own = OpenOwn();
    LobbySelfGangInfoRep::Data foreign{.id = 21, ._name = "Iron Legion", .memberList = {Member(31, "Dirk", 1)}};
    // From here the server answers each request for an alliance with the foreign one, so the own
    // page must not load or take over this record.
    server.Answer<LobbySelfGangInfoReq>(foreign);
    const auto window = Open<PanelGangInfo>(21, true);
    Picture("gang_foreign.png");
    EXPECT_EQ(Text(PageOf<PanelLobbyGangDetail>(own)->GangName), "Red Wolves");
    window->TabCom->GetController("tab")->SetSelectedPage("members");
    Settle();
    ClickItem(PageOf<PanelLobbyGangMember>(window)->ItemList, 0);
    // For a foreign member the menu ends after 5 entries. The own alliance has entries at index 5
    // and 6 as well, for duties and removal.
    EXPECT_EQ(Opened<PanelCommonMenuDialog>()->GItemList->CountChildren(), 5);

    UIManager::Instance()->RemovePopupPanel<PanelCommonMenuDialog>();
    Settle();

    // The same failure is met twice, first for foreign alliance 22 and then for the player's own.
    server.Answer<LobbySelfGangInfoReq>(LobbySelfGangInfoRep::Data{.retCode = 110});
    UIManager::Instance()->RemovePopupPanel<PanelGangInfo>();
    Open<PanelGangInfo>(22, true);
    // A foreign alliance that can't be loaded says nothing about the player's membership.
    EXPECT_EQ(Session::RoleData->gangId, Own);
    EXPECT_TRUE(IsOpen<PanelLobbyManageGang>());
    // For the own alliance the failure means that it is gone, so the role's id becomes -1 and the
    // window closes.
    own->Refresh();
    Settle();
    EXPECT_EQ(Session::RoleData->gangId, -1);
    EXPECT_FALSE(IsOpen<PanelLobbyManageGang>());
}

TEST_F(LobbyGangTest, ApplicationsAreAnsweredOneByOne)
{
    constexpr auto Applications = RemindType::NewGangMemberApply;
    Reminders::Set(Applications, true);
    // Dirk has no gameLevel, which his row shows as "--".
    LobbyGangApprovalInfoRep::Data waiting{
        .memberApplys = {
            Share(LobbyMemberApply{.id = 31, ._name = "Dirk", .battleScoreLevel = 2, .level = 3}),
            Share(LobbyMemberApply{.id = 32, ._name = "Eve", .battleScoreLevel = 2, .level = 3, .gameLevel = 12})}};
    server.Answer<LobbyGangApprovalInfoReq>(waiting);
    const auto window = OpenOwn(PanelLobbyManageGang::GangApproval);
    const auto page = PageOf<PanelLobbyGangApproval>(window);
    Picture("gang_applications.png");
    EXPECT_THAT(Texts(page->ItemList)[0], HasSubstr("--"));
    // Looking at the applications doesn't clear the reminder, since both of them still wait.
    EXPECT_TRUE(Reminders::Has(Applications));

    server.Answer<LobbyGangApplyHandleReq>(LobbyGangApplyHandleRep::Data{});
    // Eve is in the record before she is accepted, so the members tab can show her once the
    // alliance is loaded again.
    record.memberList.push_back(Member(32, "Eve", 5));
    server.Answer<LobbySelfGangInfoReq>(record);
    // The row is kept for both clicks. After the acceptance the server still lists both
    // applicants, so the second row remains and can be refused as well.
    const auto second = page->ItemList->GetChild(1)->Owner().Get<SkeinPanel>();
    Click(second, "OnItemBtYesClick");
    EXPECT_EQ(server.Last<LobbyGangApplyHandleReq>()->targetId, 32);
    EXPECT_TRUE(server.Last<LobbyGangApplyHandleReq>()->isAccept);

    // With this reply nobody is left, and the reminder has to go out both on the page and in the
    // store.
    server.Answer<LobbyGangApprovalInfoReq>(LobbyGangApprovalInfoRep::Data{});
    Click(second, "OnItemBtNoClick");
    EXPECT_FALSE(page->HasRed());
    EXPECT_FALSE(Reminders::Has(Applications));
    Reminders::RemindMap.clear();
    window->JumpTab(PanelLobbyManageGang::GangMember);
    Settle();
    EXPECT_THAT(Texts(PageOf<PanelLobbyGangMember>(window)->ItemList).back(), HasSubstr("Eve"));

    // The page exists already and was empty when it was left. Coming back to the tab has to ask
    // again and not show the old list.
    server.Answer<LobbyGangApprovalInfoReq>(
        LobbyGangApprovalInfoRep::Data{.memberApplys = {Share(LobbyMemberApply{.id = 33, ._name = "Finn"})}});
    window->JumpTab(PanelLobbyManageGang::GangApproval);
    Settle();
    EXPECT_THAT(Texts(page->ItemList), testing::ElementsAre(HasSubstr("Finn"))) << "who has applied meanwhile";
}

TEST_F(LobbyGangTest, QuickTapsAnswerTheApplicantsThatMoveUp)
{
    std::vector<Shared<LobbyMemberApply>> left;
    for (const int64_t id : {31, 32, 33})
        left.push_back(Share(LobbyMemberApply{.id = id}));
    server.Answer<LobbyGangApprovalInfoReq>(LobbyGangApprovalInfoRep::Data{.memberApplys = left});
    const auto page = PageOf<PanelLobbyGangApproval>(OpenOwn(PanelLobbyManageGang::GangApproval));
    server.Answer<LobbyGangApplyHandleReq>(LobbyGangApplyHandleRep::Data{});
    // Each round takes the first applicant out of the next reply before the tap, as the server
    // would after handling the answer. The page therefore reloads a list in which the others have
    // moved up.
    for (const int64_t id : {31, 32, 33}) {
        left.erase(left.begin());
        server.Answer<LobbyGangApprovalInfoReq>(LobbyGangApprovalInfoRep::Data{.memberApplys = left});
        // Only the first tap looks for its button. The later ones repeat the tap at the same place
        // and so meet whoever has moved into the first row.
        if (id == 31)
            Click(page->ItemList->GetChild(0)->Owner().Get<SkeinPanel>(), "OnItemBtNoClick");
        else
            TapAgain();
        // The wait is short, so the list must be up to date before the next tap, or an applicant
        // would be answered twice.
        Pass(0.15);
        EXPECT_EQ(server.Last<LobbyGangApplyHandleReq>()->targetId, id);
    }
    EXPECT_EQ(page->ItemList->CountChildren(), 0);
}

TEST_F(LobbyGangTest, TheChiefGivesPrivilegesAndRestoresThem)
{
    // Builds the same table for duties 1 to 5: one group with privilege 11, which can be
    // configured and starts as told, and privilege 12, which is on and can't be changed.
    const auto table = [](int32_t isOpen) {
        GroupPrivilegeBean group{._groupName = "Members"};
        group.usablePrivilege[11] = Share(SinglePrivilegeBean{.isOpen = isOpen,
                                                              .isconfigurable = 1,
                                                              ._privilegeDescribe = "Lets them in.",
                                                              ._privilegeName = "Applications"});
        group.usablePrivilege[12] = Share(SinglePrivilegeBean{.isOpen = 1, ._privilegeName = "Read the log"});
        LobbyGangPrivilegeRep::Data reply;
        for (int32_t duty = 1; duty <= 5; duty++) {
            JobPrivilegeBean job;
            job.groupPrivilege[1] = Share(group);
            reply.jobPrivilege[duty] = Share(job);
        }
        return reply;
    };
    server.Answer<LobbyGangPrivilegeReq>(table(0));
    const auto page = PageOf<PanelLobbyGangPrivilege>(OpenOwn(PanelLobbyManageGang::Privilege));
    const auto turnTo = [&](const char* duty) {
        page->TabCom->GetController("Contro_GangType")->SetSelectedPage(duty);
        Settle();
    };
    // The button is looked up at each use, because changing the duty or loading the table can
    // build the list anew.
    const auto toggle = [&](int index) {
        const auto group = page->ItemList->GetChild(0).As<ui::Container>()->GetChildOf<ui::List>();
        return group->GetChild(index).As<ui::Button>();
    };
    turnTo("official");
    Click(toggle(0));
    // A repeated request brings the table with the privilege still off, and it must not undo a
    // change that waits to be saved.
    AskAgain(); // the shop has closed
    Settle();
    EXPECT_TRUE(toggle(0)->IsSelected());
    Picture("gang_privileges.png");
    // Going to another duty and back drops what was not saved.
    turnTo("elite");
    turnTo("official");
    EXPECT_FALSE(toggle(0)->IsSelected()) << "it was not saved";
    server.Answer<LobbyChangeDutyPrivilegeReq>(LobbyChangeDutyPrivilegeRep::Data{});
    Click(toggle(0));
    // The same way to another duty and back now keeps the change, although the standing table
    // still says off. The page has to take it over when the server agrees.
    Click(page, "OnBtSaveClick");
    turnTo("elite");
    turnTo("official");
    EXPECT_TRUE(toggle(0)->IsSelected());
    const auto sent = server.Last<LobbyChangeDutyPrivilegeReq>();
    // Official is duty 3. The request carries both privileges of the duty, not only the one that
    // was changed.
    EXPECT_EQ(sent->targetDuty, 3);
    EXPECT_EQ(sent->targetPrivilege.size(), 2u);

    // The chief's own, too.
    server.Answer<LobbyDefaultDutyPrivilegeReq>(LobbyDefaultDutyPrivilegeRep::Data{});
    // The two duties start from different states: the official's privilege was saved as on, the
    // chief's is still off. Both must end as off, so restoring drops the saved change as well as
    // the click made just before.
    for (const auto& [duty, name] : {std::pair(3, "official"), {1, "chief"}}) {
        turnTo(name);
        Click(toggle(0)); // that goes, too
        Click(page->ClearBtn);
        Agree();
        EXPECT_EQ(server.Last<LobbyDefaultDutyPrivilegeReq>()->targetDuty, duty);
        EXPECT_FALSE(toggle(0)->IsSelected());
    }
}

TEST_F(LobbyGangTest, EachKindOfTheLogBeginsWithItsLatest)
{
    // Forty rows share one entry, meant to make the list long enough to scroll, so that a kept
    // position would be noticed when the kind changes.
    server.Answer<LobbyGangLogListReq>(
        LobbyGangLogListRep::Data{.type = 1, .logs = {size_t{40}, Share(LobbyLog{.id = 6})}});
    const auto page = PageOf<PanelLobbyGangLog>(OpenOwn(PanelLobbyManageGang::MyGangLog));
    for (const char* kind : {"alliance", "members"})
        ExpectFromTop(page->ItemList, [&] {
            page->TabCom->GetController("Tab_Change")->SetSelectedPage(kind);
            Settle();
        });
}

TEST_F(LobbyGangTest, TheLogShowsAllKindsAlsoBeforeEachWasLookedAt)
{
    // Builds a reply with one entry, as the server sends each type of the log by itself.
    const auto log = [](int32_t type, int32_t id, const std::string& title) {
        return LobbyGangLogListRep::Data{
            .type = type, .logs = {Share(LobbyLog{.id = id, ._time = "08:15", ._title = title, .template_ = 2})}};
    };
    server.Answer<LobbyGangLogListReq>(log(1, 5, "Bo has joined"));
    const auto page = PageOf<PanelLobbyGangLog>(OpenOwn(PanelLobbyManageGang::MyGangLog));
    // From here requests stay unanswered and the test sends the replies itself, one type after the
    // other, with all kinds chosen already.
    server.Ignore<LobbyGangLogListReq>();
    page->TabCom->GetController("Tab_Change")->SetSelectedPage("all");
    // Entry 5 arrives for the second time here. The list must join the types by id, which makes 2
    // rows and not 3.
    for (const auto& kind : {log(1, 5, "Bo has joined"), log(2, 6, "A new badge")}) {
        server.Send(kind);
        Settle();
    }
    EXPECT_EQ(page->ItemList->CountChildren(), 2);
    Picture("gang_log.png");

    Click(page, "OnBtSelectAllClick");
    // The server confirms only entry 5, although 5 and 6 were both asked for. The rows have to
    // follow the reply and not the selection, so 6 stays.
    server.Answer<LobbyGangDelLogReq>(LobbyGangDelLogRep::Data{.ids = {5}});
    Click(page, "OnBtDeleteSelectClick");
    EXPECT_EQ(server.Last<LobbyGangDelLogReq>()->ids, (std::vector{5, 6}));
    EXPECT_THAT(Texts(page->ItemList), testing::ElementsAre(HasSubstr("A new badge")));
}
