/*
 * Drives the panels that sit inside the battle's screen, one feature to a test. A test lays an
 * answer ready with server.Answer or pushes a message with Tell, acts through Click, ClickItem,
 * Type or a tap, and then reads texts, controller pages and the requests that were sent. An answer
 * has to be in place before the click that makes a panel ask for it. Time moves through Settle and
 * Pass, so what is animated or delayed is read after one of them. Panels are reached through the
 * slots of Screen(), windows through Open and Opened.
 */
#include "client/battle/hud/BattleWndManager.h"
#include "client/battle/hud/selection/PanelSelectInfoMain.h"
#include "client/battle/hud/status/PanelBubbleMain.h"
#include "client/battle/hud/status/PanelBuff.h"
#include "client/battle/hud/status/PanelGangLeaderPointMain.h"
#include "client/battle/marks/PanelCreateGangMarking.h"
#include "client/battle/marks/PanelMarkPointDetail.h"
#include "client/battle/marks/PanelMarkPointsItem.h"
#include "client/battle/marks/PanelMarkPointsMain.h"
#include "client/battle/marks/PanelViewGangMarking.h"
#include "client/battle/missions/PanelMissionFlag.h"
#include "client/battle/nuclear/PanelNuclearProgressMain.h"
#include "client/battle/policies/PanelPolicy.h"
#include "client/battle/policies/PanelPolicyAnim.h"
#include "client/battle/policies/PanelSelectToReleasePolicy.h"
#include "client/battle/troops/PanelSelectTroopList.h"
#include "client/core/time/ServerClock.h"
#include "client/ui/goods/PanelTaskComplete.h"
#include "config/tables/battlefield.h"
#include "config/tables/mission.h"
#include "config/tables/territory.h"
#include "engine/Clock.h"
#include "protocol/messages/common/kinds.h"
#include "protocol/messages/ls/facilities_nuclear.h"
#include "protocol/messages/ls/mission.h"
#include "tests/battle/HudTest.h"
#include "tests/fixtures/Content.h"

// The panels that the battle's screen holds.
class HudPanelsTest : public HudTest {
protected:
    // Finds the panel on the object that owns the given component, so the caller passes the very
    // slot the panel sits on, not a child or a parent of it.
    template <class T>
    static Ref<T> In(Ref<ui::Component> place)
    {
        return place->Owner().Get<T>();
    }
    // A tap on the map.
    void Tap(Vector3 place)
    {
        // The pixel goes straight to Selector instead of through touch events. This method hides
        // the inherited Tap, so a test that wants the other way, for instance to hit an icon, has
        // to write HudTest::Tap.
        Selector::Instance()->HandleSimpleTap(PixelOf(place));
        Settle();
    }
};

// The name is built from weapon and level, so 1003 and 5 give "1003/5" and the order of a list can
// be read from its texts. The hit points are fixed at 50 of 100, which the card later shows as
// "50/100".
static Shared<GroupArmy> Army(const MapObjId& id, int32_t weapon, int32_t level, int32_t officer = 0)
{
    return Share(GroupArmy{.id = id,
                           .weapType = weapon,
                           ._name = std::to_string(weapon) + "/" + std::to_string(level),
                           .level = level,
                           .officer = officer,
                           .curHp = 50,
                           .maxHp = 100});
}

TEST_F(HudPanelsTest, TroopsAreFoundByTheirGroups)
{
    ArmyListGroupListRes::Data groups;
    // Group 0 stands for troops without a group and gets five, group 2 gets one and the others
    // none, so that the lists below can tell an empty group from a filled one.
    for (int32_t id = 0; id < 6; id++)
        groups.groups.push_back(Share(ArmyGroup{.id = id, .armynum = id == 0 ? 5 : id == 2 ? 1 : 0}));
    // Laid ready before the click, because opening the list is what asks for the groups.
    server.Answer<ArmyListGroupListReq>(groups);
    const auto list = In<PanelSelectTroopList>(Screen().Troops);
    Click(list, "OnTroopClick");
    EXPECT_EQ(Page("state"), "troops");
    // A flag stands for a numbered group that has troops. Group 0 has five and still gets no flag,
    // and the empty groups get none either, though the directory lists them.
    EXPECT_EQ(Texts(list->FlagList), (Lines{"2"}));
    EXPECT_EQ(Texts(list->DirectoryList),
              (Lines{"No group  5", "Group 1  0", "Group 2  1", "Group 3  0", "Group 4  0", "Group 5  0"}));

    // The button inside the row unfolds the group. A click on the row itself, as further down,
    // selects the group instead.
    Click(list->DirectoryList->GetChild(0).As<ui::Component>()->GetChildOf<ui::Button>());
    // Sent out of order on purpose: the list has to sort them by weapon upwards and, within one
    // weapon, by level downwards.
    Tell(ArmyListGroupArmyListRes::Data{.id = 0,
                                        .armies = {Army(Id(Me, 1), 1201, 1), Army(Id(Me, 2), 1101, 1),
                                                   Army(Id(Me, 3), 1003, 3), Army(Id(Me, 4), 1003, 5),
                                                   Army(Id(Me, 5), 1003, 3, 7)}});
    Picture("troops.png");
    Lines names;
    for (const std::string& line : Texts(list->TroopsList))
        names.push_back(line.substr(line.find('1')));
    EXPECT_EQ(names.size(), 5u);
    // The two rows of "1003/3" look alike here, so their order between themselves, where one has
    // an officer and the other none, is not settled by these texts.
    EXPECT_EQ(Texts(list->TroopsList), (Lines{"5  1003/5", "3  1003/3", "3  1003/3", "1  1101/1", "1  1201/1"}));

    // The flag's group is selected with its own list, not with the next that comes.
    Click(list->FlagList->GetChild(0));
    // The click on the flag is still waiting for group 2. This list carries another id, so it must
    // leave the selection empty; the one with id 2 that follows is what selects the troop.
    Tell(ArmyListGroupArmyListRes::Data{.id = PanelSelectTroopList::ALL_INDEX, .armies = {Army(Id(Me, 1), 1003, 1)}});
    EXPECT_EQ(Selector::Instance()->Selections().size(), 0u);
    Tell(ArmyListGroupArmyListRes::Data{.id = 2, .armies = {Army(Id(Me, 2), 1003, 1)}});
    // Must hold before the next line reads through the selection.
    ASSERT_TRUE(Selector::Instance()->ActiveSelection());
    EXPECT_EQ(Selector::Instance()->ActiveSelection()->_id, Id(Me, 2));

    // Out of view the list knows it best.
    const auto far = Army(Id(Me, 88), 1003, 6);
    // No unit 88 was put on the map, and this answer brings a name but neither level nor hit
    // points. The card's "6 50/100" can therefore come just from the army in the group's list.
    server.Answer<ShortcutInfoReq>(ShortcutInfoRes::Data{.targetId = far->id, ._name = "Far"});
    Click(list->FlagList->GetChild(0));
    Tell(ArmyListGroupArmyListRes::Data{.id = 2, .armies = {far}});
    const auto card = In<PanelSelectInfoMain>(Screen().SelectInfo);
    EXPECT_EQ(Text(card->TroopLevel) + " " + Text(card->TroopHPText), "6 50/100");
    Click(list->FlagList->GetChild(0));
    // With two troops the card turns to its list for many. Neither of them is on the map, so the
    // levels 6 and 2 again come from the group's list.
    Tell(ArmyListGroupArmyListRes::Data{.id = 2, .armies = {far, Army(Id(Me, 89), 1003, 2)}});
    EXPECT_EQ(Texts(card->MultipleChoseList), (Lines{"6", "2"}));

    // The last has gone.
    groups.groups[2] = Share(ArmyGroup{.id = 2});
    // The same groups are pushed once more with group 2 now empty. The selection is cleared next,
    // so that nothing left from before can pass for the result of the click.
    Tell(groups);
    Selector::Instance()->ClearSelection();
    Click(list, "OnExpendGroupClick");
    Click(list->DirectoryList->GetChild(2));
    EXPECT_FALSE(Selector::Instance()->ActiveSelection()->IsObject());

    // The card of many kinds stays below the open list.
    Click(list->DirectoryList->GetChild(0).As<ui::Component>()->GetChildOf<ui::Button>());
    // Twenty picks make the card's list grow. Their ids run from 100 to 119 and meet none of those
    // used above.
    std::vector<PickInfo> many;
    for (int32_t i = 0; i < 20; i++)
        many.push_back({._id = Id(Me, 100 + i), ._weaponType = 1003});
    Selector::Instance()->SetMultiSelections(many);
    Settle();
    Picture("troops_and_many.png");
    // Compares the upper edge of the card's list with the lower edge of the troops' list. Stage
    // coordinates grow downwards, so the card must have the greater or equal y.
    EXPECT_GE(card->MultipleChoseList->ToStage({}).y, list->TroopsList->ToStage(list->TroopsList->GetSize()).y);
}

TEST_F(HudPanelsTest, APolicyTakesItsPlaceFromTheMap)
{
    constexpr int64_t ForEver = std::numeric_limits<int64_t>::max();
    UpdatePolicyMapRep::Data state;
    // Three policies are told but two are expected in the bar: 99 must be passed over. They are
    // also expected with policy 1 first, whatever order they were put in here.
    state.policyMap[4] = Share(LCPolicyBean{.policyId = 4, .time = ForEver, .lastUseTime = 30});
    state.policyMap[1] = Share(LCPolicyBean{.policyId = 1, .time = ForEver});
    state.policyMap[99] = Share(LCPolicyBean{.policyId = 99});
    server.Answer<UpdatePolicyMapReq>(state);
    Click(&Screen(), "OnPolicyClick");
    const auto bar = In<PanelPolicy>(Screen().Policy);
    Tell(NotifyCurrPolicyPoint::Data{.currPolicyPoint = 3});
    EXPECT_EQ(Texts(bar->ItemList), (Lines{"Barrage  3", "Paratroopers  4  30S"}));
    Picture("policies.png");
    // This item shows 4 and a wait of 30S while the player has 3 points, so clicking it must not
    // start the search for a place.
    ClickItem(bar->ItemList, 1);
    EXPECT_FALSE(bar->IsSelectPosition());

    ClickItem(bar->ItemList, 0);
    ASSERT_TRUE(bar->IsSelectPosition());
    const auto release = In<PanelSelectToReleasePolicy>(bar->ReleaseCom);
    // Committing before a place was tapped must not even ask the server whether the policy can be
    // used.
    Click(release, "OnCommitClick");
    EXPECT_EQ(server.Count<CheckPolicyUsabilityReq>(), 0);

    Click(&Screen(), "OnPolicyClick");
    ClickItem(bar->ItemList, 0);
    const Vector3 place = Meadow + Vector3(20, 0, 30);
    Tap(place);
    EXPECT_EQ(Page("state"), "policy");
    Picture("policy_release.png");
    // Releasing takes two steps: the commit sends CheckPolicyUsabilityReq, and its answer makes
    // the panel send ApplyPolicyReq and open the animation. The answer has to be ready before the
    // commit.
    server.Answer<CheckPolicyUsabilityReq>(CheckPolicyUsabilityRep::Data{});
    Click(release, "OnCommitClick");
    const auto sent = server.Last<ApplyPolicyReq>();
    ASSERT_TRUE(sent);
    EXPECT_EQ(sent->id, 1);
    EXPECT_NEAR(sent->position.x, place.x, 1);
    // The message has a flat position whose y is the map's z. The tolerance of 1 is there because
    // the place has travelled through a pixel of the screen and back.
    EXPECT_NEAR(sent->position.y, place.z, 1);
    EXPECT_TRUE(IsOpen<PanelPolicyAnim>());
    Picture("policy_released.png");
    // An answer that comes twice releases nothing more.
    Tell(CheckPolicyUsabilityRep::Data{});
    // The first answer has used up the pending release, so a second one finds nothing to send.
    EXPECT_EQ(server.Count<ApplyPolicyReq>(), 1);
    Pass(2);
    EXPECT_FALSE(IsOpen<PanelPolicyAnim>());
}

TEST_F(HudPanelsTest, AnotherPageEndsTheSearchForATarget)
{
    UpdatePolicyMapRep::Data state;
    state.policyMap[1] = Share(LCPolicyBean{.policyId = 1});
    server.Answer<UpdatePolicyMapReq>(state);
    Click(&Screen(), "OnPolicyClick");
    const auto bar = In<PanelPolicy>(Screen().Policy);
    ClickItem(bar->ItemList, 0);
    Tap(Meadow);
    Click(&Screen(), "GMoreFuncBtn");
    // Leaving for another page has to drop the search as well as hide the bar. Otherwise the next
    // tap would be taken as a target, and not as an ordinary selection, which the last check asks
    // for.
    EXPECT_FALSE(bar->IsSelectPosition());
    Tap({Meadow.x, 0, Meadow.z});
    EXPECT_FALSE(Selector::Instance()->Selections().empty());
}

TEST_F(HudPanelsTest, PlacesAreKeptAndChanged)
{
    // These are the player's own places: isGangMark is false, so they are listed under the first
    // heading and leave the alliance's at 0.
    const auto mark = [](int32_t id, const char* name) {
        return Share(PointMark{.id = id, ._name = name, .label = PointMark::Hostile, .isGangMark = false});
    };
    Tell(PointMarkRes::Data{.marks = {mark(1, "Mill"), mark(2, "Ford")}, .job = GangDuty::Member});
    // The job told with the marks decides about the button: off for a Member, on for a Chief as in
    // the tests below.
    EXPECT_EQ(Page("ShowMarkerBTN"), "off");
    Screen().SetState(PanelCharacterHead::State::MarkPoints);
    Settle();
    const auto places = In<PanelMarkPointsMain>(Screen().MarkPoint);
    // The higher id comes first: Ford with 2 stands above Mill with 1. Headings are rows of the
    // same list, so the first place has index 1.
    EXPECT_EQ(Texts(places->ItemList), (Lines{"My places  2/20", "Ford", "Mill", "The alliance's places  0"}));
    Picture("places.png");

    const auto first = places->ItemList->GetChild(0).As<ui::Component>();
    Click(first->GetChildOf<ui::Button>());
    const auto detail = Opened<PanelMarkPointDetail>();
    ASSERT_TRUE(detail);
    // For a new place the window proposes its coordinates as the name.
    EXPECT_EQ(detail->NameInput->GetText(), "X 11, Y 17");
    Picture("place.png");
    detail->NameInput->SetText("");
    // A name of blanks counts as no name. The field is emptied first so that the single blank is
    // its whole content.
    Type(detail->NameInput, " ");
    EXPECT_FALSE(detail->AddPosTagBtn->IsEnabled());
    Type(detail->NameInput, "Bridge");
    // The list shows what the server returns, so the answer repeats the name typed and adds the
    // new id 3, which puts the place at the top.
    server.Answer<PointMarkAddReq>(PointMarkAddRes::Data{.id = 3, .isGangMark = false, ._name = "Bridge", .label = 3});
    Click(detail, "AddPosTagBtn");
    EXPECT_EQ(server.Last<PointMarkAddReq>()->name(), "Bridge");
    EXPECT_FALSE(IsOpen<PanelMarkPointDetail>());
    EXPECT_EQ(Texts(places->ItemList)[1], "Bridge");

    Click(places->ItemList->GetChild(1)->Owner().Get<PanelMarkPointsItem>(), "OnChangeClick");
    Click(Opened<PanelMarkPointDetail>(), "OnSharePointBtnClick");
    Picture("place_share.png");
    Click(Opened<PanelMarkPointDetail>(), "OnShareMaskClick");
    Click(Opened<PanelMarkPointDetail>(), "OnCloseClick");

    Tell(PointMarkDeleteRes::Data{.id = 1, .isGangMark = false});
    // Five rows had been reached: two headings, Bridge, Ford and Mill. Deleting id 1 takes Mill
    // away and leaves four.
    EXPECT_EQ(Texts(places->ItemList).size(), 4u);
}

TEST_F(HudPanelsTest, AMarkForTheAllianceStandsOnTheMap)
{
    const auto mark = Share(PointMark{.id = 5,
                                      .label = 1,
                                      .pos = {Meadow.x, Meadow.z},
                                      ._description = "Hold the ford",
                                      ._roleName = "Ada",
                                      .roleId = Foe});
    Tell(PointMarkRes::Data{.marks = {mark}, .job = GangDuty::Chief, .maxNum = 1});
    EXPECT_EQ(Page("ShowMarkerBTN"), "on");
    Picture("marking.png");
    // The icon hangs 14 above the ground, so the tap has to aim there and not at the mark's own
    // place.
    const Vector3 icon = Meadow + Vector3(0, 14, 0);
    HudTest::Tap(icon);
    EXPECT_EQ(Page("state"), "marking");

    Screen().SetState(PanelCharacterHead::State::Plain);
    Click(&Screen(), "OnCreateGangMarkingClick");
    const auto create = In<PanelCreateGangMarking>(Screen().CreateGangMarking);
    // With the page for a new mark open, the icon must not open the old mark. The same tap now
    // chooses a place, and the page stays.
    HudTest::Tap(icon); // now it means the map
    EXPECT_EQ(Page("state"), "newMarking");
    EXPECT_EQ(create->MarkingNum->GetText(), "0/1");
    ClickItem(create->List, 1);
    Type(create->InputDes, "Attack here");
    // A later tap replaces the place chosen through the icon, which is why the request is expected
    // at Meadow.x + 40.
    Tap(Meadow + Vector3(40, 0, 20));
    EXPECT_EQ(Page("state"), "newMarking");
    Picture("marking_new.png");
    server.Answer<PointMarkAddReq>(PointMarkAddRes::Data{});
    Click(create, "OnConfirmClick");
    const auto sent = server.Last<PointMarkAddReq>();
    EXPECT_EQ(sent->description(), "Attack here");
    // Labels count from 1 and the list from 0, so item 1 is sent as label 2.
    EXPECT_EQ(sent->label, 2);
    EXPECT_NEAR(sent->pos.x, Meadow.x + 40, 1);
    EXPECT_EQ(Page("state"), "plain");

    Screen().ShowGangMarking(*mark);
    Settle();
    const auto view = In<PanelViewGangMarking>(Screen().ViewGangMarking);
    // The mark's roleId is Foe, so somebody else has set it, and still Remove is offered; the job
    // told above was Chief.
    EXPECT_EQ(Text(view->Panel), "Ada  X 11, Y 17  Hold the ford  Share  Remove");
    Picture("marking_view.png");
}

// The battle begins before its screen.
TEST_F(HudPanelsTest, WhatWasToldEarlierShowsFromTheBeginning)
{
    Tell(PointMarkRes::Data{.job = GangDuty::Chief});
    BattleWndManager::Instance()->OnMailRedPointChanged(true);
    // DestroyNow takes the old screen away within this line, so the new one is never added beside
    // it. What was told above can then reach the new screen just from state kept elsewhere.
    Screen().Owner().DestroyNow();
    UIManager::Instance()->AddSceneUI<PanelCharacterHead>();
    Settle();
    EXPECT_EQ(Page("ShowMarkerBTN"), "on");
    EXPECT_EQ(Screen().MessageBtn->GetController("red")->GetSelectedIndex(), 1);
}

TEST_F(HudPanelsTest, AfterAReconnectTheScreenAsksWhatItHasMissed)
{
    const auto count = [this] {
        return std::vector{server.Count<BattlefieldBuffListReq>(), server.Count<UpdatePolicyMapReq>(),
                           server.Count<ArmyListGroupListReq>(), server.Count<CheckMyVoteBoxStateReq>()};
    };
    auto expected = count();
    // Raised by exactly one: a request left out would leave the new screen with old data, and one
    // sent twice would be as wrong.
    for (int& number : expected)
        number++;
    Game::OnEnterWorld.Raise();
    Settle();
    EXPECT_EQ(count(), expected);
}

TEST_F(HudPanelsTest, BubblesWaitForTheirPlace)
{
    const auto row = In<PanelBubbleMain>(Screen().GBubbleCom);
    // Coordinates travel as strings in the parameters of the log entry, first x and then z.
    // Bubbles that differ in x can be told apart by where the camera goes on a click.
    const auto happen = [this](float x) {
        const auto value = [](float number) { return Share(LogProperty{"", std::to_string(number)}); };
        Tell(UpdateRoleLog::Data{.log = {.template_ = 1, .paramMap = {value(x), value(Meadow.z)}}});
    };
    // Child 0 of the row is no bubble, hence the 1 taken off; the bubbles begin at child 1.
    const auto shown = [&row] { return row->Panel->CountChildren() - 1; };
    for (int i = 0; i < 5; i++)
        happen(Meadow.x + 100.f * static_cast<float>(i));
    // Five events came at once, yet the bubbles enter one after another. After some seconds four
    // stand there, which is the most the row holds, and the fifth still waits.
    EXPECT_EQ(shown(), 1);
    Pass(0.2);
    EXPECT_GT(Screen().MessageBtn->GetScale().x, 1); // the log is behind it
    Picture("new_log.png");
    Pass(4);
    EXPECT_FLOAT_EQ(Screen().MessageBtn->GetScale().x, 1);
    EXPECT_EQ(shown(), 4);
    Picture("bubbles.png");

    // The first that came stands last. Whoever goes to see it makes room for the fifth.
    Click(row->Panel->GetChild(1));
    // Gives the camera time to arrive and the waiting bubble time to take the free place, so the
    // count is four again.
    Pass(2);
    EXPECT_NEAR(Camera().TargetLogicPos().x, Meadow.x, 1);
    EXPECT_EQ(shown(), 4);
    Pass(130);
    EXPECT_EQ(shown(), 0);
}

TEST_F(HudPanelsTest, WhatCanBeTakenCoolsDownBeforeItComesAgain)
{
    BubbleEvent event{.type = BubbleEvent::Type_Tax, .id = Id(Me, 1), .state = BubbleEvent::State_Trigger};
    Tell(BubbleEventRes::Data{.bubleEventList = {Share(event)}});
    Picture("bubble_event.png");
    // The same event comes back in another state. With cd at 2500 the next request must still be
    // out after 3.5 seconds and be there after 4.5.
    event.state = BubbleEvent::State_CD;
    event.cd = 2500;
    Tell(BubbleEventOprateRes::Data{.bubble = event, .goods = {{1, 200}}});
    Pass(3.5);
    EXPECT_EQ(server.Count<BubbleEventOprateReq>(), 0);
    Pass(1);
    EXPECT_EQ(server.Count<BubbleEventOprateReq>(), 1);
    Pass(10);
    // Ten more seconds bring no second request: the end of one wait asks once and does not repeat.
    EXPECT_EQ(server.Count<BubbleEventOprateReq>(), 1);
}

TEST_F(HudPanelsTest, BuffsInForceFoldToOneRow)
{
    const auto buff = [](int32_t id, int64_t start) {
        return Share(BattlefieldBuffInfo{.buffId = id, .startTime = start});
    };
    const auto box = In<PanelBuff>(Screen().Buff);
    // Of the four told two are kept, and buff 3, which has the latest start, leads. So few fit
    // into one row, and the arrow stays off.
    Tell(BattlefieldBuffListRep::Data{.buffIds = {buff(2, 1), buff(1, 1000), buff(77, 5), buff(3, 3000)}});
    ASSERT_EQ(PanelBuff::BuffInfoList.size(), 2u);
    EXPECT_EQ(PanelBuff::BuffInfoList[0].buffId, 3);
    EXPECT_EQ(box->Panel->GetController("showButton")->GetSelectedPage(), "off");
    // Nine equal entries are more than a row takes. They are not merged, or the list would not
    // grow when the arrow is clicked.
    Tell(BattlefieldBuffListRep::Data{.buffIds = std::vector(9, buff(1, 1))});
    const float folded = box->ItemList->GetHeight();
    Picture("buffs_folded.png");
    Click(box, "OnArrowClick");
    EXPECT_GT(box->ItemList->GetHeight(), folded);
    Picture("buffs.png");
}

TEST_F(HudPanelsTest, TheNuclearCityTellsWhatMatters)
{
    const auto box = In<PanelNuclearProgressMain>(Screen().NuclearProgressCom);
    const int64_t now = ServerClock::Now();
    // The time left is rest less passed: 65000 - 5000 gives 60000, or 01M00S. With timeType 1 the
    // passed 5000 are not taken off and 01H00M stays. Below zero, 1000 - 3000, the missile is
    // coming down. With no rest time the share built is told, and with neither the text is empty.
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
    Tell(NuclearCityMessageBroadcastRes::Data{
        .messageType = NuclearCityMessageBroadcastRes::ResourceChange, .restTime = 12000, .lastUpdateTime = now});
    Pass(4);
    // Four of the twelve seconds have passed with no further message, so the panel counts down by
    // itself. Like the case of ten seconds, eight carries the exclamation mark that a whole minute
    // lacks.
    EXPECT_EQ(Text(box->Panel), "Nuclear strike in 00M08S!");
    Picture("nuclear.png");
}

TEST_F(HudPanelsTest, AReachedGoalIsRewardedOnce)
{
    const auto flag = In<PanelMissionFlag>(Screen().Mission);
    // No mission has been told yet, and the flag must not stand there empty.
    EXPECT_FALSE(IsShown(flag->Panel));
    Tell(LogicSynMissionDataRep::Data{.curMissionList = {Share(LogicMissionData{.id = 1})}, .expRate = 1});
    EXPECT_EQ(Text(flag->Panel), "Open fire: tap a tank, then Attack, then an enemy.");
    // The same mission with state 1 counts as reached, which opens the reward without a click on
    // the flag.
    Tell(LogicSynMissionDataRep::Data{.curMissionList = {Share(LogicMissionData{.id = 1, .state = 1})}, .expRate = 1});
    Pass(0.5);
    const auto reward = Opened<PanelTaskComplete>();
    ASSERT_TRUE(reward);
    Picture("mission_reward.png");
    // The answer both confirms mission 1 and brings mission 2, so the flag changes its text with
    // no further message.
    server.Answer<LogicSubmitMissionReq>(
        LogicSubmitMissionRep::Data{.missionIds = {1}, .curMainMissionList = {Share(LogicMissionData{.id = 2})}});
    Click(reward, "OnRewardClick");
    Pass(0.5);
    EXPECT_FALSE(IsOpen<PanelTaskComplete>());
    EXPECT_EQ(Text(flag->Panel), "Call infantry: tap a camp, then Train.");
}

TEST_F(HudPanelsTest, SpecialCitiesTakeLeadership)
{
    // The id is worked out from the map, so that the rows below tie a special city to the ground
    // at Meadow.
    const int32_t territory = GameUtils::GetTerrainId({Meadow.x, Meadow.z});
    Content::SetRows<TInitGConfig>({{.battlefieldId = 1, .specialGangCity = 1, .gangTotalLeaderPoint = 60}});
    Content::SetRows<TSpecialCityRules>(
        {{.id = 3, ._cityName = "Oil port", ._produceGoods = "4|20", .gangLeaderPoint = 10},
         {.id = 4, ._cityName = "Fortress", .gangLeaderPoint = 25}});
    Content::SetRows<TMapDataEditor>(
        {{._mapId = "river", .terId = territory, .cityRule = 3}, {._mapId = "river", .terId = 77, .cityRule = 4}});
    const auto city = [](const char* name, int32_t place) {
        return Share(PlayerCityListItem{._name = name, .terId = place});
    };
    // Territories lead to rules and rules to points: Arno and Cade lie in a territory of rule 3,
    // which gives 2 × 10, and Bor in 77 with rule 4, which gives 25. Territory 5 has no row, so
    // Nowhere is left out. The total is 45.
    server.Answer<PlayerCityListReq>(
        PlayerCityListRes::Data{.gangSpecialCitiesLeader = {city("Arno", territory), city("Nowhere", 5),
                                                            city("Bor", 77), city("Cade", territory)}});
    const auto window = Open<PanelGangLeaderPointMain>();
    // The groups are ordered by their sum, 25 before 20, with their cities below them.
    EXPECT_EQ(Texts(window->GTreeList),
              (Lines{"Fortress  1 × 25  25", "Bor  25", "Oil port  2 × 10  20", "Arno  10", "Cade  10"}));
    EXPECT_EQ(window->GCurPointText->GetText(), "45");
    Picture("leader_points.png");
    // Row 3 is the city Arno, not a heading. Choosing a city closes the window.
    ClickItem(window->GTreeList, 3);
    EXPECT_FALSE(IsOpen<PanelGangLeaderPointMain>());
}
