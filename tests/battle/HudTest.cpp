/*
 * Plays the battle's screen as a whole: its pages, the orders it lets through, and whether its
 * parts keep clear of each other. Messages come in through Tell or as answers laid ready on the
 * test server, and input comes as clicks, as taps on the map or as raw touches given to ui::Stage.
 * Settle and Pass run the frames in between, after which the tests read pages, texts, positions on
 * the stage and sent requests. Selector, PanelCommands and several managers live outside the
 * screen and keep their state when it is destroyed, which some tests use by building it anew.
 * Panels have to be fetched again from Screen() after that.
 */
#include "client/battle/camera/Zoom.h"
#include "client/battle/cities/PanelCaptureMain.h"
#include "client/battle/hud/PanelDailyRewardMain.h"
#include "client/battle/hud/commands/PanelCommands.h"
#include "client/battle/hud/status/PanelBattleRankInfo.h"
#include "client/battle/hud/status/PanelBubbleMain.h"
#include "client/battle/hud/status/PanelBuff.h"
#include "client/battle/hud/status/PanelGangLeaderPointMain.h"
#include "client/battle/nuclear/PanelNuclearProgressMain.h"
#include "client/battle/select/CommandId.h"
#include "client/battle/situation/PanelPlayDescMain.h"
#include "client/battle/situation/PanelSituationMain.h"
#include "client/battle/techs/PanelTechTreeSelectMain.h"
#include "client/battle/troops/PanelSelectTroopList.h"
#include "client/battle/view/BattleBuffManager.h"
#include "client/battle/view/PanelActorHead.h"
#include "client/battle/view/PanelCityHeadState.h"
#include "client/battle/view/PanelRefreshPoint.h"
#include "client/battle/view/PanelSceneSingleIcon.h"
#include "client/battle/view/effects/NuclearExplode.h"
#include "client/chat/PanelChatLines.h"
#include "client/core/ConfigSets.h"
#include "client/core/SystemInfoConfig.h"
#include "client/core/texts/Localization.h"
#include "client/core/time/ServerClock.h"
#include "client/events/entries/PanelActivityEntries.h"
#include "client/session/player/PanelBattleSettingManager.h"
#include "client/session/player/Reminders.h"
#include "client/ui/boxes/PanelConsumeDialog.h"
#include "config/tables/battlefield.h"
#include "config/tables/entry.h"
#include "config/tables/territory.h"
#include "engine/Scene.h"
#include "engine/device/Screen.h"
#include "protocol/messages/client/move.h"
#include "protocol/messages/client/view.h"
#include "protocol/messages/common/kinds.h"
#include "protocol/messages/ls/army_order.h"
#include "protocol/messages/ls/battlefield_vote.h"
#include "protocol/messages/ls/facilities_nuclear.h"
#include "protocol/messages/ls/gang_relation.h"
#include "protocol/messages/ls/globallist_mark.h"
#include "protocol/messages/ls/mission.h"
#include "protocol/messages/ls/nuclearcity.h"
#include "protocol/messages/ls/policy.h"
#include "protocol/messages/ls/situation.h"
#include "tests/fixtures/Content.h"
#include "tests/fixtures/InBattle.h"

#include <fmt/format.h>

// Adds to the battle's fixture a foe's ruined city with a sign above it, for the tests in which a
// finger meets that sign.
class HudTest : public InBattle {
protected:
    static inline const MapObjId Ruin = Id(Foe, 7);
    // A foe's city comes into view. Where its sign can be tapped.
    Vector3 SignOfRuin()
    {
        // States are bits, so the city is put into RUIN by setting the bit of that number. It must
        // also be exposed, and some frames must run, before the sign exists to be looked up. What
        // is returned is the place of the sign and not that of the city.
        EnterAttr ruin = Unit(Ruin, {Meadow.x, Meadow.z + 20}, 2005);
        ruin.objAttr.curState.value = 1 << MapObjState::RUIN;
        Enter({ruin});
        Find(Ruin)->SetExposed(true);
        Pass(0.2);
        return Find(Ruin)->Owner().GetBelow<PanelCityHeadState>()->Owner().Position();
    }
};

TEST_F(HudTest, WhatIsOpenBesideThePlainScreenClosesAgain)
{
    Picture("hud_plain.png");
    Click(&Screen(), "OnPolicyClick");
    EXPECT_EQ(Page("state"), "policy");
    Picture("hud_policy.png");
    // From another page the button leads to the functions, and from the functions back to the
    // plain screen. So one click here replaces the policies without closing them first.
    Click(&Screen(), "GMoreFuncBtn");
    EXPECT_EQ(Page("state"), "functions");
    Picture("hud_functions.png");
    Click(&Screen(), "GMoreFuncBtn");
    EXPECT_EQ(Page("state"), "plain");
    Screen().SetState(PanelCharacterHead::State::Troops);
    Settle();
    Picture("hud_troops.png");
    // TouchCom lies behind the parts of the screen. A click that reaches it closes whichever page
    // is open.
    Click(Screen().TouchCom);
    EXPECT_EQ(Page("state"), "plain");
}

TEST_F(HudTest, FromFarAwayNoOtherButtonComesUnderTheThumb)
{
    // The event is raised by hand with the old and the new layer, so the camera itself need not
    // move.
    Camera().OnLayerChange.Raise(Zoom::Near, Zoom::Far);
    Settle();
    ASSERT_EQ(Page("UI_Hide"), "far");
    Click(&Screen(), "OnSelectAllTroopsClick");
    EXPECT_EQ(Selector::Instance()->Selections().size(), 2u);
    // Far hides part of the screen, but Farthest shows it again: the page follows the new layer,
    // not simply the distance.
    Camera().OnLayerChange.Raise(Zoom::Far, Zoom::Farthest);
    EXPECT_EQ(Page("UI_Hide"), "near") << "there is room again";
}

TEST_F(HudTest, CommandsTakeTheLowerCornerWhenThereAreAny)
{
    // Looks the label up by its text among the nodes shown, because the way to the city need not
    // be the same node with and without a selection. It gives 0 when no such text is visible.
    const auto toCity = [] {
        for (const Ref<ui::Node>& node : Scene::GetAll<ui::Node>())
            if (node->IsShown() && node->GetText() == Localization::Get("HUD_TO_CITY")) return node->OnStage().y;
        return 0.0f;
    };
    const float there = toCity();
    EXPECT_TRUE(IsShown(Screen().City));
    Select(1);
    EXPECT_FALSE(IsShown(Screen().City));
    EXPECT_EQ(toCity(), there) << "what is always there moves away under the thumb";
    Picture("hud_selected.png");
    const auto commands = PanelCommands::Instance();
    const float above = commands->Panel->OnStage().y;
    // The items of the command list are named by the number of the command. Clicking one makes the
    // order wait for its target, and the bar offers to cancel it.
    Click(commands->ItemList->GetChild("2"));
    Picture("hud_cancel.png");
    EXPECT_EQ(commands->Panel->OnStage().y, above) << "what stands above moves under the finger";
    Click(commands, "OnCancelClick");
    EXPECT_EQ(Page("ShowCommandBar"), "on");
    // Building a facility needs the place of the commands. They are hidden while its buttons are
    // there and must come back with HideBuildFacility, as the selection has not changed.
    Screen().ShowBuildFacility(
        1003, [] {}, [] {});
    Settle();
    Picture("hud_facility.png");
    EXPECT_FALSE(IsShown(commands->ItemList));
    Screen().HideBuildFacility();
    EXPECT_TRUE(IsShown(commands->ItemList));
}

static constexpr float MostOfMessages = 140; // as high as their list gets

TEST_F(HudTest, AMessageMovesNoCardAwayFromTheFinger)
{
    Select(1);
    // The place is taken before the messages open and compared for equality afterwards: even a
    // small shift would put another card under a finger already on its way.
    const Vector2 card = Screen().SelectInfo->ToStage({});
    const auto lines = In<PanelChatLines>(Screen().ChatLines);
    lines->LineList->AddItem();
    lines->LineList->SetHeight(MostOfMessages);
    lines->Panel->SetVisible(true);
    Settle();
    // Were the messages hidden, the check below would hold without proving anything.
    ASSERT_TRUE(IsShown(lines->Panel));
    EXPECT_EQ(Screen().SelectInfo->ToStage({}), card);
}

TEST_F(HudTest, NeitherMessagesNorManyKindsCoverTheOpenListOfTroops)
{
    // Seven more kinds are entered beside the units already there, so that the selection fills
    // several rows. Their ids begin at 10 to stay clear of the others.
    for (int32_t kind = 0; const int32_t weapon : {1001, 1002, 1004, 1005, 1006, 1101, 1102})
        Enter({Unit(Id(Me, 10 + kind++), {Meadow.x + 10, Meadow.z}, weapon)});
    Click(&Screen(), "OnSelectAllTroopsClick");
    const auto lines = In<PanelChatLines>(Screen().ChatLines);
    for (int i = 0; i < 3; i++)
        lines->LineList->AddItem()->GetChild<ui::RichText>("text")->SetText("Who can send me fuel?");
    lines->LineList->SetHeight(MostOfMessages);
    lines->Panel->SetVisible(true);
    ArmyListGroupListRes::Data groups;
    for (int32_t id = 0; id < 6; id++)
        groups.groups.push_back(Share(ArmyGroup{.id = id}));
    // Six groups, without troops, are enough to give the directory its full length when it opens.
    server.Answer<ArmyListGroupListReq>(groups);
    const auto list = In<PanelSelectTroopList>(Screen().Troops);
    Click(list, "OnTroopClick");
    Picture("hud_troops_and_messages.png");
    // Row 5 is the last and lowest of the directory, the first that messages or a tall card would
    // cover.
    ClickItem(list->DirectoryList, 5);
}

TEST_F(HudTest, MessagesLeaveTheButtonOfAllTroopsFree)
{
    // Twelve kinds of weapons in one selection. Together with messages of full height and the
    // mission, this is the tightest the column gets in this test.
    constexpr int32_t threeRows[] = {1001, 1002, 1003, 1004, 1005, 1006, 1101, 1102, 1103, 1201, 1202, 1203};
    for (int32_t kind = 0; const int32_t weapon : threeRows)
        Enter({Unit(Id(Me, 10 + kind++), {Meadow.x + 10, Meadow.z}, weapon)});
    Click(&Screen(), "OnSelectAllTroopsClick");
    const auto lines = In<PanelChatLines>(Screen().ChatLines);
    for (const char* text : {"Who can send me fuel?", "I can.",
                             "Then send it to the city in the north, "
                             "for the tanks there stand still since this morning"})
        lines->LineList->AddItem()->GetChild<ui::RichText>("text")->SetText(text);
    lines->LineList->SetHeight(MostOfMessages);
    // Both are switched on by hand, since nothing was told here that would make them appear.
    for (const Ref<ui::Container>& shown : {lines->Panel, Screen().Mission})
        shown->SetVisible(true);
    Settle();
    Picture("hud_rows_and_messages.png");
    // The messages have to begin at or below the lower edge of the troops' part. The y of the
    // stage grows downwards.
    EXPECT_GE(lines->Panel->OnStage().y, Screen().Troops->OnStage().Bottom());
}

// Whoever opens a page no longer sees that an order waits.
TEST_F(HudTest, TheTapThatClosesAPageGivesNoOrder)
{
    const auto commands = PanelCommands::Instance();
    Select(1);
    // The order waits from here on. Opening a page must end it, or the tap that closes the page
    // would send the troops off.
    Click(commands->ItemList->GetChild("2"));
    Screen().SetState(PanelCharacterHead::State::Friends);
    Tap(Meadow + Vector3(0, 0, 40));
    EXPECT_EQ(Page("state"), "plain");
    EXPECT_FALSE(server.Last<MoveFindPathReqBatch>());

    Screen().SetState(PanelCharacterHead::State::Friends);
    // A box over the whole screen picks troops while a page is open. The commands must show for
    // them even so, since a selection counts for more than the page.
    Selector::Instance()->BoxPickTroops({0, 0}, engine::Screen::Size());
    Settle();
    EXPECT_TRUE(IsShown(commands->ItemList)) << "troops in a box";
}

TEST_F(HudTest, AnOrderEndsWithTheLastWhoCouldCarryItOut)
{
    const auto commands = PanelCommands::Instance();
    // Two troops share one waiting order. It may end with the second that leaves but not with the
    // first.
    Selector::Instance()->SetMultiSelections({PickInfo::Of(*Find(Id(Me, 1))), PickInfo::Of(*Find(Id(Me, 2)))});
    Settle();
    Click(commands->ItemList->GetChild("2"));
    Tell(DelMapObject::Data{.leaveList = {Id(Me, 1)}});
    EXPECT_TRUE(IsShown(commands->Lbltip)) << "the other one can go";
    Tell(DelMapObject::Data{.leaveList = {Id(Me, 2)}});
    EXPECT_FALSE(IsShown(commands->Lbltip));
    EXPECT_TRUE(IsShown(Screen().City));
    // After the last one has gone the tap falls on plain ground. No order is left that could be
    // sent for troops that no longer exist.
    Tap(Meadow + Vector3(0, 0, 40));
    EXPECT_FALSE(server.Last<MoveFindPathReqBatch>());
}

// A point on the ground is no selection.
TEST_F(HudTest, NewsForEverybodyGiveWayToASelection)
{
    Select(1);
    EXPECT_EQ(Page("ShowProgress"), "off");
    // Ground becomes the active selection without choosing a unit, so the progress news must
    // return, although a selection does exist.
    Selector::Instance()->TurnTo(PickInfo::Ground(Meadow));
    Settle();
    EXPECT_EQ(Page("ShowProgress"), "on");
}

TEST_F(HudTest, ThePlayerSeesWhenBeatenEnemiesReturn)
{
    // Both kinds of enemies return, but displayOnScene allows a sign on the map for id 3 alone.
    Content::SetRows<TNpcRefresh>(
        {{.id = 3, .battlefieldId = 1, .displayOnScene = 1}, {.id = 4, .battlefieldId = 1, .displayOnScene = 0}});
    // The place is sent as whole numbers in the form "x|z", and the time as the seconds that
    // remain. A negative time, as used at the end, takes the sign away.
    const auto tell = [this](int32_t id, int64_t time) {
        const std::string place = fmt::format("{:.0f}|{:.0f}", Meadow.x, Meadow.z + 20);
        Tell(SceneNpcRefreshInfoRes::Data{
            .npcRefreshList = {Share(NpcRefreshBean{.id = id, ._bornPos = place, .refreshTime = time})}});
    };
    tell(3, 90);
    tell(4, 90);
    Pass(10);
    Picture("enemies_return.png");
    const Ref<Object> point = Scene::Find("RefreshPoint_3");
    ASSERT_TRUE(point);
    const auto told = [&] { return Text(point->GetBelow<PanelRefreshPoint>()->TimeText); };
    EXPECT_EQ(told(), "1M21S");
    // Runs well past the end of the first wait. The next message then sets the sign going again.
    Pass(100);
    tell(3, 60); // the next ones
    // Reads through the object found at the start, so this also asks that the same sign is used
    // again and not replaced by another.
    EXPECT_EQ(told(), "1M0S");
    EXPECT_FALSE(Scene::Find("RefreshPoint_4"));
    tell(3, -1);
    EXPECT_FALSE(Scene::Find("RefreshPoint_3"));
}

// It comes while the ground is still being laid.
TEST_F(HudTest, WhatWasToldBeforeTheScreenOpensIsNotLost)
{
    // After Destroy the frames have to run before the screen is gone. The three messages below
    // then arrive while there is no screen to hear them.
    Screen().Owner().Destroy();
    Settle();
    Tell(LogicSynMissionDataRep::Data{.curMissionList = {Share(LogicMissionData{.id = 1})}, .expRate = 1});
    Tell(NuclearCityMessageBroadcastRes::Data{.messageType = NuclearCityMessageBroadcastRes::ResourceChange,
                                              .resource = 40});
    Tell(UpdateRoleLog::Data{.log = {.template_ = 1}});
    UIManager::Instance()->AddSceneUI<PanelCharacterHead>();
    Settle();
    // Two children are the one fixed child of the row and a single bubble for the entry told
    // before.
    EXPECT_EQ(In<PanelBubbleMain>(Screen().GBubbleCom)->Panel->CountChildren(), 2);
    EXPECT_EQ(Text(Screen().Mission), "Open fire: tap a tank, then Attack, then an enemy.");
    EXPECT_EQ(Text(Screen().NuclearProgressCom), "Nuclear weapon: 40% built");
}

TEST_F(HudTest, SomebodyTalksUntilThePlayerHasRead)
{
    bool read = false;
    // The callback stands for the reader's tap. It must run with the click on the box, not when
    // the box appears, so that whoever waits for it goes on at the right moment.
    Screen().ShowPanelDialogBox(
        {.dialogue = "Our people found gold in the hills.", .humanIcon = "infantry", .goodsId = 13, .goodsNum = 20},
        [&] { read = true; });
    Settle();
    Picture("hud_dialog.png");
    EXPECT_EQ(Text(Screen().CityReward), "Our people found gold in the hills.  x20");
    EXPECT_FALSE(read);
    Click(Screen().CityReward);
    EXPECT_TRUE(read);
    EXPECT_FALSE(IsShown(Screen().CityReward));
}

// Whatever has opened, on a plain screen and on a long one that a camera cuts into, for a player who has got far.
TEST_F(HudTest, NothingIsCutOffOrCovered)
{
    // In place: the units on the map hold on to their rows.
    const_cast<InitGConfig&>(*Config<TInitGConfig>().Get(1)).gangTotalLeaderPoint = 60000;
    PlayerInfo& player = PlayerManager::MainPlayer();
    // Numbers of five digits, and money of ten, make the counts as wide as they can be expected to
    // get, since short ones would hide an overlap.
    player._curArmyNum = player._curLeaderPower = player._curGangLeaderPoint = 12345;
    player._maxArmyNum = player._maxLeaderPower = 60000;
    player._money = 1'234'567'890;
    player._ganId = 5;
    std::vector<EntryIndex> entries;
    for (int32_t id = 1; id <= 14; id++)
        entries.push_back({.id = id, ._name = "Offers", ._linkIds = "1"});
    Content::SetRows<TEntryIndex>(std::move(entries));
    Content::SetRows<TEntryLinks>({{.linkId = 1, ._linkTableName = "competition_season"}});
    // The second case is a long screen that loses 90 at both ends: parts must then lie between 90
    // and 2310.
    for (const auto& [width, cut] : {std::pair(1920, 0), {2400, 90}}) {
        engine::Screen::SetSize({width, 1080});
        SystemInfoConfig::bandgWidthSize = cut;
        // Size and cut are set first and the screen is built again after them, so that its layout
        // starts out from the new values.
        Screen().Owner().Destroy();
        Settle();
        UIManager::Instance()->AddSceneUI<PanelCharacterHead>();
        Settle();
        Click(In<PanelActivityEntries>(Screen().ActivityEntries), "OnFoldClick");
        Selector::Instance()->ClearSelection();
        const auto pages = Screen().Panel->GetController("state");
        // Goes through the pages twice, the second time with a unit selected. With 5 pages, for
        // example, 0 to 4 are plain, and 5 to 9 show the pages 0 to 4 again with the card and the
        // commands.
        for (int page = 0; page < 2 * pages->CountPages(); page++) {
            if (page == pages->CountPages()) Select(1);
            pages->SetSelectedIndex(page % pages->CountPages());
            Settle();
            const std::string where =
                fmt::format("{}_{}{}", pages->GetSelectedPage(), width, page < pages->CountPages() ? "" : "_selected");
            if (width == 1920) Picture("hud_" + where + ".png");
            // Collects the direct children that can get in each other's way. TouchCom is left out
            // because it lies under everything, and so are parts that are hidden or have no area.
            std::vector<std::pair<std::string, Rect>> parts;
            for (int i = 0; i < Screen().Panel->CountChildren(); i++)
                if (const auto part = Screen().Panel->GetChild(i).As<ui::Container>();
                    part && part != Screen().TouchCom && part->IsShown() && part->GetWidth() * part->GetHeight() > 0)
                    parts.emplace_back(part->GetName(), part->OnStage());
            for (const auto& [name, place] : parts) {
                EXPECT_GE(place.x, cut) << name << " on " << where;
                EXPECT_LE(place.Right(), width - cut) << name << " on " << where;
                EXPECT_LE(place.Bottom(), 1080) << name << " on " << where;
                // Two parts keep clear when one ends before the other begins, in x or in y. The
                // list is compared with itself, so a part is recognised by its address and allowed
                // to cover itself.
                for (const auto& [other, there] : parts)
                    EXPECT_TRUE(&place == &there || place.x >= there.Right() || there.x >= place.Right() ||
                                place.y >= there.Bottom() || there.y >= place.Bottom())
                        << name << " overlaps " << other << " on " << where;
            }
        }
    }
    // The value is shared by the whole program and would otherwise cut the screens of the tests
    // that follow.
    SystemInfoConfig::bandgWidthSize = 0;
}

TEST_F(HudTest, TheStatusFollowsThePlayer)
{
    PlayerInfo& player = PlayerManager::MainPlayer();
    player._curArmyNum = 12;
    player._maxArmyNum = 40;
    // A value left over from before. The empty relationship message must reset it to -1, as the
    // last line checks, or the player would still seem to belong to that alliance.
    Session::EnterBattleData->gangId = 5; // of the last battle
    Tell(SynGangRelationship::Data{});
    // The fields were written directly, so the screen learns of them through this call.
    PlayerManager::Instance()->SynMainPlayer();
    EXPECT_EQ(Text(Screen().BattleTime), "--"); // not told yet
    // Milliseconds: one day and thirty seconds. From a day upwards days and hours are shown, so
    // the thirty seconds do not appear and the text is 01D00H.
    Tell(LogicRankRep::Data{.leftTime = 86'400'000 + 30'000});
    SocketWorker::Instance()->SetPing(501);
    Settle();
    EXPECT_EQ(Text(Screen().LbTroops), "12/40");
    EXPECT_EQ(Text(Screen().BattleTime), "01D00H");
    EXPECT_EQ(Text(Screen().PingText), "501ms");
    EXPECT_EQ(Page("color"), "slow");
    EXPECT_EQ(Session::EnterBattleData->gangId, -1);
}

TEST_F(HudTest, RanksComeAnewWhenNobodyMayDeclareVictoryAnyMore)
{
    server.Answer<LogicRankReq>(LogicRankRep::Data{.roleRank = 2, .leftTime = 7'260'000});
    // The list of cities makes the rank be asked for, which is why its answer was laid ready
    // before.
    Tell(SynCityList::Data{});
    Settle();
    const auto rank = [] { return Text(PanelBattleRankInfo::Instance()->GMyRankBtn); };
    EXPECT_EQ(rank(), "#2");
    const std::string before = Text(Screen().BattleTime);
    // From here on the server keeps silent, so a changed time can come from the screen's own
    // countdown alone. The 91 seconds bring 2 hours and 1 minute down to 1 hour and 59 minutes,
    // enough to change a text without seconds.
    server.Ignore<LogicRankReq>();
    Pass(91);
    EXPECT_NE(Text(Screen().BattleTime), before) << "it counts down by itself";
    server.Answer<LogicRankReq>(LogicRankRep::Data{.roleRank = 1});
    // No rank is sent along with this message. That #1 appears shows that closing the vote has
    // made the screen ask again.
    Tell(NotifyCanDeclareWin::Data{.notifyType = NotifyCanDeclareWin::NOTIFY_CLOSE});
    EXPECT_EQ(rank(), "#1");
}

TEST_F(HudTest, TheRankOfAnAllianceLeadsToTheRanking)
{
    server.AnswerFrom("PanelSituationMain");
    PlayerManager::MainPlayer()._ganId = 5; // which was made on this battlefield
    // The two places disagree on purpose: the player has an alliance, while the data from entering
    // the battle knows of none. The click has to go by the player.
    Session::EnterBattleData->gangId = -1;
    Click(PanelBattleRankInfo::Instance(), "OnGangRankClick");
    EXPECT_TRUE(IsOpen<PanelSituationMain>());
}

TEST_F(HudTest, AVictoryVoteShowsToThoseWhomItConcerns)
{
    PlayerManager::MainPlayer()._ganId = 5;
    const auto vote = [] { return Screen().SituationAndChat->GetController("vote")->GetSelectedPage(); };
    Tell(CheckMyVoteBoxStateRep::Data{.myVoteBoxState = CheckMyVoteBoxStateRep::VOTEBOX_STATE_BOX});
    EXPECT_EQ(vote(), "open");
    // Any code but the default 0 stands for a vote that was not accepted. The box stays open so
    // that the player can try again.
    Tell(DeclareWinVoteRep::Data{.retCode = 7});
    EXPECT_EQ(vote(), "open");
    Tell(DeclareWinVoteRep::Data{});
    EXPECT_EQ(vote(), "voted");

    // A copy of the row, so that just voteType changes and everything else in the battlefield
    // stays valid when the table is replaced.
    auto battlefield = *Config<TBattlefield>().Get(1);
    // Both conditions are needed. Type 0 shows nothing even to the leading alliance 5, type 1
    // shows nothing when alliance 6 leads, and type 1 with the player's own alliance lets him
    // declare.
    for (const auto& [voteType, gang, shown] : {std::tuple(0, 5, "none"), {1, 6, "none"}, {1, 5, "mayDeclare"}}) {
        battlefield.voteType = voteType;
        Content::SetRows<TBattlefield>({battlefield});
        Tell(NotifyCanDeclareWin::Data{.notifyType = NotifyCanDeclareWin::NOTIFY_FIRSTGANG, .gangId = gang});
        EXPECT_EQ(vote(), shown) << voteType << gang;
    }
}

TEST_F(HudTest, ThePlayDescriptionIsReadPageByPage)
{
    Click(&Screen(), "OnInstructionClick");
    const auto panel = Opened<PanelPlayDescMain>();
    ASSERT_TRUE(panel);
    // The page is asked from the scrolling list itself, so it is right once the movement has
    // ended; hence the second that passes before it is read.
    const auto page = [&] { return panel->GPageList->GetScroll()->GetPage(); };
    Picture("play_description.png");
    EXPECT_EQ(panel->Panel->GetController("ArrowBTN_Show")->GetSelectedPage(), "forth");
    Click(panel, "OnNextPageClick");
    Pass(1);
    EXPECT_EQ(page(), 1);
    EXPECT_EQ(panel->Panel->GetController("ArrowBTN_Show")->GetSelectedPage(), "both");
    // The points below the pages jump straight to one. Index 2 is the last page, where just the
    // way back remains.
    ClickItem(panel->GPointList, 2);
    Pass(1);
    EXPECT_EQ(page(), 2);
    EXPECT_EQ(panel->Panel->GetController("ArrowBTN_Show")->GetSelectedPage(), "back");
}

// Whoever finishes the work in one place has his thumb over the next already.
TEST_F(HudTest, ASelectionMovesNoButtonOverItsBuilding)
{
    constexpr int32_t Camp = 2001;
    EnterAttr camp = Unit(Id(Me, 9), {Meadow.x, Meadow.z + 20}, Camp);
    camp._pName = "Lind";
    // A state in progress needs two things: its bit in the value and a process stored under the
    // same number. Here 255 of 300 have passed, which leaves 45, and at that point the button for
    // finishing is there.
    camp.objAttr.curState.value = 1 << MapObjState::Leveluping;
    camp.objAttr.curState.processes[MapObjState::Leveluping] =
        Share(ProcessState{.curTime = 255, .totalTime = 300, .timeFactor = 1});
    Enter({camp});
    Pass(0.2);
    const auto head = Find(camp.id)->Owner().GetBelow<PanelActorHead>();
    ASSERT_TRUE(head);
    const auto button = head->Owner().GetBelow<ui::Button>();
    // Taken before the selection adds the name to the sign. The name must find its room without
    // pushing the button away.
    const float place = button->OnStage().y;
    Select(9);
    Picture("hud_finish.png");
    EXPECT_TRUE(IsShown(head->ArmyName));
    EXPECT_EQ(button->OnStage().y, place);
}

TEST_F(HudTest, ATapOverARuinDoesWhatIsOfferedThere)
{
    constexpr int32_t City = 2005, Camp = 2001;
    // All three stand on the same spot and look alike, but the tap means something different for
    // each: the player's own city is pacified, the foe's can be captured, and the camp asks what
    // rebuilding costs.
    for (const auto& [id, weapon] : {std::pair(Id(Me, 6), City), {Id(Foe, 7), City}, {Id(Me, 5), Camp}}) {
        EnterAttr ruin = Unit(id, {Meadow.x, Meadow.z + 20}, weapon);
        ruin.objAttr.curState.value = 1 << MapObjState::RUIN;
        Enter({ruin});
        Find(id)->SetExposed(true);
        Pass(1); // else it is too soon after the last
        // A unit is selected first, so the check after the tap shows that the selection has really
        // changed to the ruin.
        Select(1);
        Tap(Find(id)->Owner().GetBelow<PanelCityHeadState>()->Owner().Position());
        EXPECT_EQ(Selector::Instance()->ActiveSelection()->_id, id);
        Picture(fmt::format("ruin_{}.png", id.instance));
        // Clears the spot for the next ruin, which is placed at the same coordinates.
        Tell(DelMapObject::Data{.leaveList = {id}});
        EXPECT_EQ(IsOpen<PanelCaptureMain>(), id.owner == Foe);
        // Closes the window of the foe's city; otherwise it would still be open when the camp is
        // checked to have opened none.
        UIManager::Instance()->RemovePopupPanel<PanelCaptureMain>();
    }
    // Still the own city's request, although the camp was tapped last: the camp opened a dialog
    // about the price and sent nothing of this kind.
    EXPECT_EQ(server.Last<StartPacifyReq>()->targetId, Id(Me, 6));
    EXPECT_TRUE(IsOpen<PanelConsumeDialog>()); // what it costs to rebuild the camp
}

TEST_F(HudTest, TheMapMovesAlsoWhereASignHangsOverIt)
{
    // PixelOf counts y from the lower edge and the stage from the upper one, so y is turned over:
    // on a screen 1080 high, 300 becomes 780.
    const Vector2 pixel = PixelOf(SignOfRuin()), finger(pixel.x, static_cast<float>(Screen::Size().y) - pixel.y);
    const Vector3 before = Camera().TargetLogicPos();
    ui::Stage::Take({.kind = InputEvent::Kind::TouchBegin, .place = finger});
    // The finger begins on the sign and moves in two steps to 200. A movement this long makes it a
    // drag, which must go to the map and not end as a click on the sign.
    for (const float way : {100.f, 200.f})
        ui::Stage::Take({.kind = InputEvent::Kind::TouchMove, .place = finger + Vector2(way, 0)});
    ui::Stage::Take({.kind = InputEvent::Kind::TouchEnd, .place = finger + Vector2(200, 0)});
    // The ground follows the finger to the right, so the camera's target moves to the left.
    EXPECT_LT(Camera().TargetLogicPos().x, before.x);
    EXPECT_FALSE(IsOpen<PanelCaptureMain>());
}

TEST_F(HudTest, AnOrderThatWaitsForItsTargetTakesTheTapOnARuin)
{
    // The sign is fetched before the order is given, because this lets time pass and brings a new
    // unit into view.
    const Vector3 sign = SignOfRuin();
    Select(1);
    Click(PanelCommands::Instance()->ItemList->GetChild(std::to_string(CommandId::Capture)));
    // Without a waiting order the same tap would open the window for capturing. Here the ruin is
    // the target, and the order goes out with its id.
    Tap(sign);
    ASSERT_TRUE(server.Last<OccupyReq>());
    EXPECT_EQ(server.Last<OccupyReq>()->dstid, Ruin);
}

TEST_F(HudTest, AnOrderWaitsOnWhileABuildingIsFinished)
{
    const MapObjId camp = Id(Me, 5);
    EnterAttr building = Unit(camp, {Meadow.x, Meadow.z + 20}, 2001);
    building.objAttr.curState.value = 1 << MapObjState::Buiding;
    // Again 45 are left of 300, this time for a building that is still being put up.
    building.objAttr.curState.processes[MapObjState::Buiding] =
        Share(ProcessState{.curTime = 255, .totalTime = 300, .timeFactor = 1});
    Enter({building});
    Pass(0.2);
    Select(1);
    Click(PanelCommands::Instance()->ItemList->GetChild(std::to_string(CommandId::Move)));
    // The click first asks for the price. With this answer ready the finishing request itself
    // follows without another step by the player.
    server.Answer<QuickProgressDiamondReq>(QuickProgressDiamondRes::Data{.id = camp});
    Click(Find(camp)->Owner().GetBelow<PanelActorHead>(), "OnFreeButtonClick");
    EXPECT_EQ(server.Count<QuickProgressReq>(), 1);
    Pass(1);
    // The button was pressed between giving the order and choosing its place. The Move order must
    // still be waiting, so this tap sends it once.
    Tap(Meadow - Vector3(0, 0, 20));
    EXPECT_EQ(server.Count<MoveFindPathReqBatch>(), 1);
}

TEST_F(HudTest, SettingsCountOnceTheServerHasThem)
{
    const auto settings = PanelBattleSettingManager::Instance();
    const auto autoRepair = [&] { return settings->GetSettingValueById(EBattleSettingType::AutoRepair); };
    int changes = 0;
    settings->BattleSettingChangedEvent.Add(&Screen(), [&] { changes++; });
    Tell(EnterBattleFromLobbyRep::Data{.battleSetting = {{EBattleSettingType::AutoRepair, 1}}});
    EXPECT_EQ(autoRepair(), 1);
    // The server first refuses with 3 and then accepts with 0. In both rounds the value is still 1
    // after sending, which in the second round also shows that the refusal changed nothing.
    for (const int32_t code : {3, 0}) {
        settings->SendSaveSetting({{EBattleSettingType::AutoRepair, 0}});
        Settle();
        EXPECT_EQ(server.Last<LogicSaveSettingReq>()->saveMap.size(), 1u);
        EXPECT_EQ(autoRepair(), 1);
        Tell(LogicSaveSettingRep::Data{.code = code});
    }
    EXPECT_EQ(autoRepair(), 0);
    // Neither the values on entering nor the refused attempt raise the event; it comes with the
    // one change that was accepted.
    EXPECT_EQ(changes, 1);
}

TEST_F(HudTest, TheRewardOfTheDayWaitsUntilItIsTaken)
{
    // A reward with nothing in it must not open a window that the player would have to close.
    Tell(BattlefiledDayRewardRes::Data{});
    EXPECT_FALSE(IsOpen<PanelDailyRewardMain>());
    // With state false the reward has not been taken yet. The goods hold one whole pair, an empty
    // piece and a pair without its number, and the list must cope with them.
    Tell(BattlefiledDayRewardRes::Data{.rank = 4,
                                       .rankChange = -3,
                                       .integral = 120,
                                       .crystal = 5,
                                       .gold = 100,
                                       .exp = 30,
                                       .state = false,
                                       ._goods = "1|5;;3|"});
    Pass(1);
    const auto panel = Opened<PanelDailyRewardMain>();
    ASSERT_TRUE(panel);
    // A change of -3 is shown without its sign.
    EXPECT_EQ(Text(panel->GRankChangedText), "3");
    EXPECT_EQ(Text(panel->GScoreChangedText), "--");
    EXPECT_EQ(Texts(panel->GRewardList).size(), 4u);
    Picture("daily_reward.png");
    // The window closes on the server's answer, which therefore has to be ready before the click.
    server.Answer<BattlefieldDayRewardReceiveReq>(BattlefieldDayRewardReceiveRes::Data{});
    Click(panel, "OnGetRewardClick");
    Settle();
    EXPECT_FALSE(IsOpen<PanelDailyRewardMain>());
    // Whoever has not chosen a tech tree yet is asked now.
    Pass(1);
    EXPECT_TRUE(IsOpen<PanelTechTreeSelectMain>());
}

// The battle begins before its screen.
TEST_F(HudTest, WhatWasToldEarlierShowsFromTheBeginning)
{
    Tell(PointMarkRes::Data{.job = GangDuty::Chief});
    // The reminder is kept outside the screen, so the new one has to read it when it opens and
    // cannot wait for the next change.
    Reminders::Set(RemindType::Mail, true);
    Screen().Owner().DestroyNow();
    UIManager::Instance()->AddSceneUI<PanelCharacterHead>();
    Settle();
    EXPECT_EQ(Page("ShowMarkerBTN"), "on");
    EXPECT_EQ(Screen().MessageBtn->GetController("red")->GetSelectedIndex(), 1);
}

TEST_F(HudTest, AfterAReconnectTheScreenAsksWhatItHasMissed)
{
    const auto count = [this] {
        return std::vector{server.Count<BattlefieldBuffListReq>(), server.Count<ArmyListGroupListReq>(),
                           server.Count<CheckMyVoteBoxStateReq>()};
    };
    const auto before = count();
    Reconnect();
    // Half a minute gives the new connection time to be made and the screen time to ask.
    Pass(31);
    const auto after = count();
    for (size_t i = 0; i < before.size(); i++)
        EXPECT_GT(after[i], before[i]) << i;
}

TEST_F(HudTest, BubblesWaitForTheirPlace)
{
    const auto row = In<PanelBubbleMain>(Screen().GBubbleCom);
    const auto happen = [this](float x) {
        const auto value = [](float number) { return Share(LogProperty{"", std::to_string(number)}); };
        Tell(UpdateRoleLog::Data{.log = {.template_ = 1, .paramMap = {value(x), value(Meadow.z)}}});
    };
    // Child 0 belongs to the row itself, so the bubbles are counted without it and numbered from
    // 1.
    const auto shown = [&row] { return row->Panel->CountChildren() - 1; };
    for (int i = 0; i < 5; i++)
        happen(Meadow.x + 100.f * static_cast<float>(i));
    EXPECT_EQ(shown(), 1);
    Pass(0.2);
    EXPECT_GT(Screen().MessageBtn->GetScale().x, 1); // the log is behind it
    Picture("new_log.png");
    Pass(4);
    EXPECT_FLOAT_EQ(Screen().MessageBtn->GetScale().x, 1);
    EXPECT_EQ(shown(), 4);
    Picture("bubbles.png");

    const auto place = [&row](int i) { return row->Panel->GetChild(i)->OnStage(); };
    // The type is written out because std::minmax returns references, here to temporaries; as a
    // pair of floats the values are copied before those end. The smaller right edge belongs to the
    // left bubble and must meet the left edge of its neighbour.
    const std::pair<float, float> ends = std::minmax(place(1).Right(), place(2).Right());
    EXPECT_FLOAT_EQ(ends.first, std::max(place(1).x, place(2).x)) << "no tap goes between them to the map";
    // The counts above are measured by the parent of one of them, so the bubbles must keep below
    // that whole part, however wide its texts are.
    EXPECT_GE(place(1).y, Screen().LbLeadPoint->GetParent()->OnStage().Bottom())
        << "in French the counts end below them";
    // The first that came stands last. Whoever goes to see it makes room for the fifth.
    Click(row->Panel->GetChild(1));
    Pass(3);
    EXPECT_NEAR(Camera().TargetLogicPos().x, Meadow.x, 1);
    // One bubble went with the click and the fifth took its place.
    EXPECT_EQ(shown(), 4);
    Pass(130);
    EXPECT_EQ(shown(), 0);
}

TEST_F(HudTest, UnfoldedEventsCoverNoNoticeWhileTheNuclearWeaponIsBuilt)
{
    std::vector<EntryIndex> entries;
    for (int32_t id = 1; id <= 4; id++)
        entries.push_back({.id = id, ._name = "Offers", ._linkIds = "1"});
    Content::SetRows<TEntryIndex>(std::move(entries));
    Content::SetRows<TEntryLinks>({{.linkId = 1, ._linkTableName = "competition_season"}});
    // The tables were replaced, so the screen is built again to pick up the four entries.
    Screen().Owner().DestroyNow();
    UIManager::Instance()->AddSceneUI<PanelCharacterHead>();
    Settle();
    const auto events = In<PanelActivityEntries>(Screen().ActivityEntries);
    // The entries are unfolded first, because that is when they reach furthest towards the
    // notices.
    Click(events, "OnFoldClick");
    Tell(NuclearCityMessageBroadcastRes::Data{.messageType = NuclearCityMessageBroadcastRes::ResourceChange,
                                              .resource = 40});
    for (int i = 0; i < 4; i++)
        Tell(UpdateRoleLog::Data{.log = {.template_ = 1}});
    Pass(5);
    Picture("bubbles_events.png");
    const auto notices = In<PanelBubbleMain>(Screen().GBubbleCom)->Panel;
    // Four bubbles and the row's own child. Both counts are asserted, as the loop below reads
    // these children by number.
    ASSERT_EQ(notices->CountChildren(), 5);
    ASSERT_EQ(events->GGroupList->CountChildren(), 4);
    // Finds the right edge of the widest notice and the left edge of the entry that reaches
    // furthest in. The start values are the two ends of a screen 1920 wide, so the first child
    // replaces them.
    float end = 0, begin = 1920;
    for (int i = 0; i < 4; i++) {
        end = std::max(end, notices->GetChild(i + 1)->OnStage().Right());
        begin = std::min(begin, events->GGroupList->GetChild(i)->OnStage().x);
    }
    EXPECT_LE(end, begin);
}

TEST_F(HudTest, WhatCanBeTakenCoolsDownBeforeItComesAgain)
{
    BubbleEvent event{.type = BubbleEvent::Type_Tax, .id = Id(Me, 1), .state = BubbleEvent::State_Trigger};
    Tell(BubbleEventRes::Data{.bubleEventList = {Share(event)}});
    Picture("bubble_event.png");
    // Whatever becomes of a tap: as long as it can be taken it is there.
    ui::Event click;
    // Calls the icon's handler directly, and the icon disappears at once. The event is still in
    // State_Trigger, so it must be back after the camera has moved and a second has passed.
    Scene::Get<PanelSceneSingleIcon>()->OnIconClick(click);
    EXPECT_FALSE(Scene::Get<PanelSceneSingleIcon>());
    Camera().StartLayerTween(1);
    Pass(1);
    EXPECT_TRUE(Scene::Get<PanelSceneSingleIcon>());
    // The click has already sent what it had to, so the requests after the wait are counted from
    // here.
    const int taps = server.Count<BubbleEventOprateReq>();
    event.state = BubbleEvent::State_CD;
    event.cd = 2500;
    Tell(BubbleEventOprateRes::Data{.bubble = event, .goods = {{1, 200}}});
    // The answer put the event into State_CD with cd at 2500. Nothing may be asked within 3.5
    // seconds, one request must come in the following second, and ten more seconds add none.
    Pass(3.5);
    EXPECT_EQ(server.Count<BubbleEventOprateReq>(), taps);
    Pass(1);
    EXPECT_EQ(server.Count<BubbleEventOprateReq>(), taps + 1);
    Pass(10);
    EXPECT_EQ(server.Count<BubbleEventOprateReq>(), taps + 1);
}

TEST_F(HudTest, AnOrderThatWaitsForItsPlaceTakesTheTapOnAnEvent)
{
    const BubbleEvent event{.type = BubbleEvent::Type_Tax, .id = Id(Me, 1), .state = BubbleEvent::State_Trigger};
    Tell(BubbleEventRes::Data{.bubleEventList = {Share(event)}});
    const auto sign = Scene::Get<PanelSceneSingleIcon>();
    Select(2);
    Click(PanelCommands::Instance()->ItemList->GetChild(std::to_string(CommandId::Move)));
    // The sign hangs where the order should go. While Move waits, the tap means the place, so the
    // event is left alone and the troops are sent.
    Tap(sign->Owner().Position());
    EXPECT_EQ(server.Count<MoveFindPathReqBatch>(), 1);
    EXPECT_EQ(server.Count<BubbleEventOprateReq>(), 0);
    // Keeps the second tap from counting as too soon after the first. The order is used up by now,
    // so the same spot takes the event.
    Pass(1);
    Tap(sign->Owner().Position());
    EXPECT_EQ(server.Count<BubbleEventOprateReq>(), 1);
}

TEST_F(HudTest, BuffsInForceFoldToOneRow)
{
    const auto buff = [](int32_t id, int64_t start) {
        return Share(BattlefieldBuffInfo{.buffId = id, .startTime = start});
    };
    const auto box = In<PanelBuff>(Screen().Buff);
    Tell(BattlefieldBuffListRep::Data{.buffIds = {buff(2, 1), buff(1, 1000), buff(77, 5), buff(3, 3000)}});
    // A reference into the manager's list, which the panel shares; it is read before the next
    // message replaces what it holds.
    const auto& buffs = BattleBuffManager::Instance()->BuffInfoList();
    ASSERT_EQ(buffs.size(), 2u);
    // The latest start, 3000, leads. Two of the four told remain, and they fit into one row
    // without the arrow.
    EXPECT_EQ(buffs[0].buffId, 3);
    EXPECT_EQ(box->Panel->GetController("showButton")->GetSelectedPage(), "off");
    Tell(BattlefieldBuffListRep::Data{.buffIds = std::vector(9, buff(1, 1))});
    // The height of one row, with nine equal entries waiting to be unfolded.
    const float folded = box->ItemList->GetHeight();
    Picture("buffs_folded.png");
    Click(box, "OnArrowClick");
    EXPECT_GT(box->ItemList->GetHeight(), folded);
    Picture("buffs.png");
}

TEST_F(HudTest, TheNuclearCityTellsWhatMatters)
{
    const auto box = In<PanelNuclearProgressMain>(Screen().NuclearProgressCom);
    const int64_t now = ServerClock::Now();
    const struct {
        int64_t rest, passed;
        int32_t timeType, resource;
        const char* text;
    } cases[] = {
        {65000, 5000, 0, 0, "Nuclear strike in 01M00S"},   {10000, 0, 0, 50, "Nuclear strike in 00M10S!"},
        {3600000, 5000, 1, 0, "Nuclear strike in 01H00M"}, {1000, 3000, 0, 0, "A nuclear missile is coming down!"},
        {0, 0, 0, 40, "Nuclear weapon: 40% built"},        {0, 0, 0, 0, ""}};
    for (const auto& each : cases) {
        Tell(NuclearCityMessageBroadcastRes::Data{.messageType = NuclearCityMessageBroadcastRes::ResourceChange,
                                                  .restTime = each.rest,
                                                  .lastUpdateTime = now - each.passed,
                                                  .timeType = each.timeType,
                                                  .resource = each.resource});
        EXPECT_EQ(Text(box->Panel), each.text);
    }
    // With an area given, its number stands before the text. The cases above have none and show
    // the text alone.
    Tell(NuclearCityMessageBroadcastRes::Data{.messageType = NuclearCityMessageBroadcastRes::ResourceChange,
                                              .areaIndex = 2,
                                              .restTime = 12000,
                                              .lastUpdateTime = now});
    Pass(4);
    EXPECT_EQ(Text(box->Panel), "Area 2: Nuclear strike in 00M08S!");
    Picture("nuclear.png");
    // Eight seconds were left and ten pass, so the countdown has run out. The news gives way to
    // the selected unit and must be up to date when the ground is chosen and it returns.
    Pass(10);
    Select(1);
    Selector::Instance()->TurnTo(PickInfo::Ground(Meadow));
    EXPECT_EQ(Text(box->Panel), "A nuclear missile is coming down!");
    // Three seconds after the order it comes down where the battlefield has that area.
    Content::SetRows<TInitGConfig>({{.battlefieldId = 1, ._missileStrikeOrder = "x5,y5|x11,y17"}});
    Tell(LogicNuclearBombAttackRes::Data{.areaId = 2});
    Pass(2);
    EXPECT_FALSE(Scene::Get<NuclearExplode>());
    // Together 3.5 seconds since the order, just past the delay; after 2 seconds there must be
    // nothing yet.
    Pass(1.5);
    ASSERT_TRUE(Scene::Get<NuclearExplode>());
    EXPECT_EQ(Scene::Get<NuclearExplode>()->Owner().Position(), Vector3(1100, 0, 1700));
}

TEST_F(HudTest, SpecialCitiesTakeLeadership)
{
    const int32_t territory = GameUtils::GetTerrainId({Meadow.x, Meadow.z});
    Content::SetRows<TInitGConfig>({{.battlefieldId = 1, .specialGangCity = 1, .gangTotalLeaderPoint = 60}});
    Content::SetRows<TSpecialCityRules>(
        {{.id = 3, ._cityName = "Oil port", ._produceGoods = "4|20", .gangLeaderPoint = 10},
         {.id = 4, ._cityName = "Fortress", .gangLeaderPoint = 25}});
    // Ties two territories to the two rules: the one under Meadow to Oil port and 77 to Fortress.
    // A city elsewhere, such as Nowhere in 5, counts for nothing.
    Content::SetRows<TMapDataEditor>(
        {{._mapId = "river", .terId = territory, .cityRule = 3}, {._mapId = "river", .terId = 77, .cityRule = 4}});
    const auto city = [](const char* name, int32_t place) {
        return Share(PlayerCityListItem{._name = name, .terId = place});
    };
    server.Answer<PlayerCityListReq>(
        PlayerCityListRes::Data{.gangSpecialCitiesLeader = {city("Arno", territory), city("Nowhere", 5),
                                                            city("Bor", 77), city("Cade", territory)}});
    const auto window = Open<PanelGangLeaderPointMain>();
    EXPECT_EQ(Texts(window->GTreeList),
              (Lines{"Fortress  1 × 25  25", "Bor  25", "Oil port  2 × 10  20", "Arno  10", "Cade  10"}));
    // 25 for the fortress and twice 10 for the oil port.
    EXPECT_EQ(window->GCurPointText->GetText(), "45");
    Picture("leader_points.png");
    // Row 0 is a heading, and a click on it folds its cities away: Bor disappears while the
    // heading and its sum stay.
    ClickItem(window->GTreeList, 0);
    EXPECT_EQ(Texts(window->GTreeList),
              (Lines{"Fortress  1 × 25  25", "Oil port  2 × 10  20", "Arno  10", "Cade  10"}));
    // After the folding the rows have moved up by one, so Arno is now row 2. A click on a city
    // closes the window, unlike one on a heading.
    ClickItem(window->GTreeList, 2);
    EXPECT_FALSE(IsOpen<PanelGangLeaderPointMain>());
}
