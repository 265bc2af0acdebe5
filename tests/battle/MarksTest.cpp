#include "client/battle/marks/PanelCreateGangMarking.h"
#include "client/battle/marks/PanelMarkPointDetail.h"
#include "client/battle/marks/PanelMarkPointsItem.h"
#include "client/battle/marks/PanelMarkPointsMain.h"
#include "client/battle/marks/PanelMarkPointsTitle.h"
#include "client/battle/marks/PanelViewGangMarking.h"
#include "client/battle/marks/PointMarks.h"
#include "protocol/messages/common/kinds.h"
#include "protocol/messages/lobby/gang.h"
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
    EXPECT_EQ(Page("ShowMarkerBTN"), "off");
    Screen().SetState(PanelCharacterHead::State::MarkPoints);
    Settle();
    const auto places = In<PanelMarkPointsMain>(Screen().MarkPoint);
    EXPECT_EQ(Texts(places->ItemList), (Lines{"My places  2/20", "Ford", "Mill", "The alliance's places  0"}));
    Picture("places.png");

    const auto first = places->ItemList->GetChild(0).As<ui::Container>();
    Click(first->GetChildOf<ui::Button>());
    const auto detail = Opened<PanelMarkPointDetail>();
    ASSERT_TRUE(detail);
    EXPECT_EQ(detail->NameInput->GetText(), "X11 Y17");
    Picture("place.png");
    detail->NameInput->SetText("");
    Type(detail->NameInput, " ");
    EXPECT_FALSE(detail->AddPosTagBtn->IsEnabled());
    Type(detail->NameInput, "Bridge");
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
    EXPECT_EQ(Texts(places->ItemList).size(), 4u);
}

TEST_F(MarksTest, WhoeverSharesAPlaceKeepsWhatHeHasJustWrittenAboutIt)
{
    Tell(PointMarkRes::Data{
        .marks = {Share(PointMark{.id = 1, ._name = "Mill", .label = PointMark::Hostile, .isGangMark = false})},
        .job = GangDuty::Member});
    const auto mill = PointMarks::Instance()->Get(false).front();
    const auto detail = UIManager::Instance()->AddPopupPanel<PanelMarkPointDetail>();
    detail->SetData(false, mill);
    Settle();
    Type(detail->DescInput, "Two bunkers");
    server.Answer<PointMarkReviseReq>(PointMarkReviseRes::Data{
        .id = 1, .isGangMark = false, ._name = "Mill", .label = PointMark::Hostile, ._description = "Two bunkers"});
    Click(detail, "OnSharePointBtnClick");
    Click(detail, "OnShareToBattleBtnClick");
    EXPECT_FALSE(IsOpen<PanelMarkPointDetail>());
    EXPECT_EQ(mill->description(), "Two bunkers");
}

TEST_F(MarksTest, WhatIsWrittenAboutAPlaceIsNotLostWithoutAQuestion)
{
    // Keyboards of phones leave a blank after the last word.
    const auto mill = Share(PointMark{
        .id = 1, ._name = "Mill ", .label = PointMark::Hostile, ._description = "One bunker ", .isGangMark = false});
    for (const auto& mark : {Shared<PointMark>(), mill}) {
        for (const bool isWritten : {false, true}) {
            const auto detail = Open<PanelMarkPointDetail>(false, mark);
            if (isWritten) Type(detail->DescInput, "Two bunkers");
            Click(detail, "OnCloseClick");
            EXPECT_EQ(IsOpen<PanelMarkPointDetail>(), isWritten);
            if (isWritten) Agree();
            EXPECT_FALSE(IsOpen<PanelMarkPointDetail>());
        }
    }
}

TEST_F(MarksTest, WhoeverHasJoinedAnAllianceInTheBattleMarksPlacesForIt)
{
    Tell(PointMarkRes::Data{.job = GangDuty::Chief, .maxNum = 1});
    Screen().SetState(PanelCharacterHead::State::MarkPoints);
    Settle();
    const auto add = [this] {
        const auto places = In<PanelMarkPointsMain>(Screen().MarkPoint);
        Click(places->ItemList->GetChild(1)->Owner().Get<PanelMarkPointsTitle>(), "OnAddClick");
        return IsOpen<PanelMarkPointDetail>();
    };
    EXPECT_FALSE(add());
    EXPECT_EQ(TakeNotice(), "You are in no alliance.");
    Tell(NotifyRoleGangChange::Data{.roleId = Me, .gangId = 5});
    Settle();
    EXPECT_TRUE(add());
}

// Also what others have marked for the alliance can be read and shared.
TEST_F(MarksTest, OnlyWhatOneMayChangeCanBeChanged)
{
    const auto mark = [](int32_t id, int64_t owner) { return Share(PointMark{.id = id, .roleId = owner}); };
    for (const int32_t job : {GangDuty::Member, GangDuty::Chief}) {
        Tell(PointMarkRes::Data{.marks = {mark(1, Foe), mark(2, Me)}, .job = job});
        Screen().SetState(PanelCharacterHead::State::MarkPoints);
        Settle();
        const auto list = In<PanelMarkPointsMain>(Screen().MarkPoint)->ItemList;
        for (const int row : {2, 3}) {
            ui::Event tap;
            list->GetChild(row)->Owner().Get<PanelMarkPointsItem>()->OnChangeClick(tap);
            Settle();
            const auto detail = Opened<PanelMarkPointDetail>();
            const bool isOwn = row == 2, mayChange = isOwn || job == GangDuty::Chief;
            EXPECT_EQ(detail->ChangePosTagBtn->IsShown(), mayChange);
            EXPECT_EQ(detail->NameInput->IsTouchable(), mayChange);
            Click(detail, "OnSharePointBtnClick");
            Picture(mayChange ? "mark_change.png" : "mark_read.png");
            Click(detail, "OnShareMaskClick");
            Click(detail, "OnCloseClick");
        }
    }
}

TEST_F(MarksTest, WhoeverIsMadeChiefDuringTheBattleMarksPlaces)
{
    Tell(PointMarkRes::Data{.job = GangDuty::Member});
    EXPECT_EQ(Page("ShowMarkerBTN"), "off");
    server.Answer<PointMarkReq>(PointMarkRes::Data{.job = GangDuty::Chief});
    server.Send(LobbySelfGangInfoRep::Data{
        .memberList = {Share(LobbyGangMember{.id = Me, .duty = {GangDuty::Chief}})}});
    Settle();
    EXPECT_EQ(Page("ShowMarkerBTN"), "on");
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
    EXPECT_EQ(sent->label, 2);
    EXPECT_NEAR(sent->pos.x, Meadow.x + 40, 1);
    EXPECT_EQ(Page("state"), "plain");

    Screen().ShowGangMarking(*mark);
    Settle();
    const auto view = In<PanelViewGangMarking>(Screen().ViewGangMarking);
    EXPECT_EQ(Text(view->Panel), "Ada  X11 Y17  Hold the ford  Share  Remove");
    Picture("marking_view.png");
    const auto rewritten = Share(PointMark(*mark));
    rewritten->_description = "Leave the ford";
    Tell(PointMarkRes::Data{.marks = {rewritten}, .job = GangDuty::Chief, .maxNum = 1}); // by another member
    EXPECT_EQ(Text(view->Panel), "Ada  X11 Y17  Leave the ford  Share  Remove");
    rewritten->_name = "Ford";
    rewritten->_description = "";
    Tell(PointMarkRes::Data{.marks = {rewritten}, .job = GangDuty::Chief, .maxNum = 1});
    EXPECT_EQ(Text(view->Panel), "Ada  X11 Y17  Ford  Share  Remove");
    Tell(PointMarkDeleteRes::Data{.id = 9, .isGangMark = true});
    EXPECT_EQ(Page("state"), "marking");
    Tell(PointMarkRes::Data{.job = GangDuty::Chief, .maxNum = 1}); // another member has taken it away
    EXPECT_EQ(Page("state"), "plain");
}
