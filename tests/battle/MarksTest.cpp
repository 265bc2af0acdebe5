/*
 * Checks the places a player marks for himself and the marks that an alliance sees on the map.
 * Marks come in by server messages, appear in the list or as an icon, and are added through panels
 * whose requests the scripted server answers. The screen's state page tells which of these panels
 * is in front. Adding a mark leads back to the plain state, so a test sets the state again before
 * it reads the list.
 */
#include "client/battle/camera/Zoom.h"
#include "client/battle/marks/PanelCreateGangMarking.h"
#include "client/battle/marks/PanelGangMarking.h"
#include "client/battle/marks/PanelMarkPointDetail.h"
#include "client/battle/marks/PanelMarkPointsItem.h"
#include "client/battle/marks/PanelMarkPointsMain.h"
#include "client/battle/marks/PanelMarkPointsTitle.h"
#include "client/battle/marks/PanelViewGangMarking.h"
#include "client/battle/marks/PointMarks.h"
#include "protocol/messages/common/kinds.h"
#include "protocol/messages/ls/facilities_nuclear.h"
#include "protocol/messages/ls/mission.h"
#include "tests/fixtures/InBattle.h"

class MarksTest : public InBattle {};

TEST_F(MarksTest, PlacesAreKeptAndChanged)
{
    const auto mark = [](int32_t id, const char* name) {
        return Share(PointMark{.id = id, ._name = name, .label = PointMark::Hostile, .isGangMark = false});
    };
    Tell(PointMarkRes::Data{.marks = {mark(1, "Mill"), mark(2, "Ford")}, .job = GangDuty::Member});
    // The player's own places leave this button off. A mark for the alliance turns it on, as a
    // later test shows.
    EXPECT_EQ(Page("ShowMarkerBTN"), "off");
    Screen().SetState(PanelCharacterHead::State::MarkPoints);
    Settle();
    const auto places = In<PanelMarkPointsMain>(Screen().MarkPoint);
    EXPECT_EQ(Texts(places->ItemList), (Lines{"My places  2/20", "Ford", "Mill", "The alliance's places  0"}));
    Picture("places.png");

    // The first child is the title of the player's own places, and its button opens the panel for
    // a new one.
    const auto first = places->ItemList->GetChild(0).As<ui::Container>();
    Click(first->GetChildOf<ui::Button>());
    const auto detail = Opened<PanelMarkPointDetail>();
    ASSERT_TRUE(detail);
    // The suggested name gives the position in hundreds: Meadow's 1100 and 1700 become 11 and 17.
    EXPECT_EQ(detail->NameInput->GetText(), "X 11, Y 17");
    Picture("place.png");
    detail->NameInput->SetText("");
    Type(detail->NameInput, " ");
    // A lone blank doesn't count as a name.
    EXPECT_FALSE(detail->AddPosTagBtn->IsEnabled());
    Type(detail->NameInput, "Bridge");
    server.Answer<PointMarkAddReq>(PointMarkAddRes::Data{.id = 3, .isGangMark = false, ._name = "Bridge", .label = 3});
    Click(detail, "AddPosTagBtn");
    EXPECT_EQ(server.Last<PointMarkAddReq>()->name(), "Bridge");
    EXPECT_FALSE(IsOpen<PanelMarkPointDetail>());
    EXPECT_EQ(Page("state"), "plain");
    Screen().SetState(PanelCharacterHead::State::MarkPoints);
    Settle();
    // The title, Ford and Mill take 0 to 2, so the new place stands below them.
    EXPECT_EQ(Texts(places->ItemList)[3], "Bridge");

    Click(places->ItemList->GetChild(1)->Owner().Get<PanelMarkPointsItem>(), "OnChangeClick");
    Click(Opened<PanelMarkPointDetail>(), "OnSharePointBtnClick");
    Picture("place_share.png");
    Click(Opened<PanelMarkPointDetail>(), "OnShareMaskClick");
    Click(Opened<PanelMarkPointDetail>(), "OnCloseClick");

    Tell(PointMarkDeleteRes::Data{.id = 1, .isGangMark = false});
    EXPECT_EQ(Page("state"), "plain");
    Screen().SetState(PanelCharacterHead::State::MarkPoints);
    Settle();
    // Mill is gone, which leaves two titles, Ford and Bridge.
    EXPECT_EQ(Texts(places->ItemList).size(), 4u);
}

TEST_F(MarksTest, WhoeverHasJoinedAnAllianceInTheBattleMarksPlacesForIt)
{
    Tell(PointMarkRes::Data{.job = GangDuty::Chief, .maxNum = 1});
    Screen().SetState(PanelCharacterHead::State::MarkPoints);
    Settle();
    const auto add = [this] {
        const auto places = In<PanelMarkPointsMain>(Screen().MarkPoint);
        // With no places in the list, child 0 is the player's title and child 1 the alliance's.
        Click(places->ItemList->GetChild(1)->Owner().Get<PanelMarkPointsTitle>(), "OnAddClick");
        return IsOpen<PanelMarkPointDetail>();
    };
    EXPECT_FALSE(add());
    EXPECT_EQ(TakeNotice(), "You are in no alliance.");
    // The duty of a chief was not enough above. This message gives the player an alliance, and the
    // same click now works.
    Tell(NotifyRoleGangChange::Data{.roleId = Me, .gangId = 5});
    Settle();
    EXPECT_TRUE(add());
}

TEST_F(MarksTest, AMarkForTheAllianceStandsOnTheMap)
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
    // The icon floats 14 above the ground. A tap on Meadow therefore reaches the unit beneath it,
    // while a tap on the icon opens the marking.
    const Vector3 icon = Meadow + Vector3(0, 14, 0);
    Tap(Meadow);
    ASSERT_TRUE(Selector::Instance()->ActiveSelection()) << "what is marked can still be selected";
    EXPECT_EQ(Selector::Instance()->ActiveSelection()->_id, Id(Me, 1));
    Tap(icon);
    EXPECT_EQ(Page("state"), "marking");

    Screen().SetState(PanelCharacterHead::State::Plain);
    Click(&Screen(), "OnCreateGangMarkingClick");
    const auto create = In<PanelCreateGangMarking>(Screen().CreateGangMarking);
    Tap(icon); // now it means the map
    EXPECT_EQ(Page("state"), "newMarking");
    // The limit is maxNum. The other role's mark, though it stands on the map, isn't counted.
    EXPECT_EQ(create->MarkingNum->GetText(), "0/1");
    ClickItem(create->List, 1);
    Type(create->InputDes, "Attack here");
    TapMap(Meadow + Vector3(40, 0, 20));
    EXPECT_EQ(Page("state"), "newMarking");
    Picture("marking_new.png");
    server.Answer<PointMarkAddReq>(PointMarkAddRes::Data{});
    Click(create, "OnConfirmClick");
    const auto sent = server.Last<PointMarkAddReq>();
    EXPECT_EQ(sent->description(), "Attack here");
    // Entry 1 of the list, counted from 0, is sent as label 2.
    EXPECT_EQ(sent->label, 2);
    // The place is worked out from a tap on the screen, so it is only near the one that was meant.
    EXPECT_NEAR(sent->pos.x, Meadow.x + 40, 1);
    EXPECT_EQ(Page("state"), "plain");

    Screen().ShowGangMarking(*mark);
    Settle();
    const auto view = In<PanelViewGangMarking>(Screen().ViewGangMarking);
    EXPECT_EQ(Text(view->Panel), "Ada  X11 Y17  Hold the ford  Share  Remove");
    Picture("marking_view.png");
    Camera().StartLayerTween(Zoom::Farthest);
    Pass(2);
    // From farthest away the mark is hidden by a scale of zero, and its object stays in the scene.
    EXPECT_EQ(Scene::Get<PanelGangMarking>()->Owner().LocalScale(), Vector3(0));
}
