/*
 * Plays the transport window of a city against a scripted server, from loading goods and choosing
 * a destination to ending a line that is already running. Each test sets the server's answers
 * first, because opening the window and confirming a city already use them, then taps through the
 * pages and reads back both the shown texts and the last request sent. The window holds several
 * pages of the same type, so a test looks for the active one before it touches anything. The long
 * first test is one continuous visit: its later steps rest on what the earlier ones have loaded.
 */
#include "client/battle/transport/PanelPlayerCityDialog.h"
#include "client/battle/transport/PanelTransportAddItem.h"
#include "client/battle/transport/PanelTransportAddPage.h"
#include "client/battle/transport/PanelTransportAddResItem.h"
#include "client/battle/transport/PanelTransportListPage.h"
#include "client/battle/transport/PanelTransportListPageItem.h"
#include "client/battle/transport/PanelTransportMain.h"
#include "client/battle/transport/PanelTransportRateDialog.h"
#include "client/battle/transport/PanelTransportRecordDetail.h"
#include "client/ui/boxes/PanelConsumeDialog.h"
#include "client/ui/goods/PanelChangeNumDialog.h"
#include "config/tables/goods.h"
#include "config/tables/settings.h"
#include "protocol/messages/common/kinds.h"
#include "protocol/messages/ls/common.h"
#include "tests/fixtures/Content.h"
#include "tests/fixtures/InBattle.h"

#include <gmock/gmock.h>

// What goes from one city to another.
class TransportTest : public InBattle {
protected:
    // The tests use these two as origin and destination, and the names they get differ from test
    // to test.
    const MapObjId city = Id(Me, 40), other = Id(Me, 41);
};

TEST_F(TransportTest, ALineCarriesWhatFits)
{
    // With a load factor of 0.1, ten pieces of Steel and Rubber together weigh exactly 1, the
    // weight limit answered below. The loads in this test are chosen around that edge.
    Content::SetRows<TGoods>({{.id = 3, ._name = "Steel", .loadFactor = 0.1f},
                              {.id = 5, ._name = "Rubber", .loadFactor = 0.1f},
                              {.id = 12, ._name = "Gems"}});
    const auto place = [](const MapObjId& id, const char* name) {
        return Share(PlayerCityListItem{._roleNname = "Ann", .cityId = id, ._name = name, .capital = false});
    };
    server.Answer<TransportListReq>(TransportListRes::Data{._cityName = "Kassel", .maxTransLines = 3});
    // The current city is in the list as well, so that the picker has something to leave out when
    // it offers destinations.
    server.Answer<PlayerCityListReq>(
        PlayerCityListRes::Data{.myCities = {place(other, "Ulm"), place(city, "Kassel")}, .cityId = city});
    // Kept in a variable because the same answer is put back later, after one without goods.
    const TransportGetLineInfoRes::Data info{
        .totalTransLineCount = 3,
        .distence = 3725,
        .weightMax = 1,
        .goodsList = {Share(TransportGoodsInfo{.goodsId = 3, .goodsType = GoodsType::Resource, .num = 9}),
                      Share(TransportGoodsInfo{.goodsId = 5, .goodsType = GoodsType::Resource, .num = 7})}};
    server.Answer<TransportGetLineInfoReq>(info);
    server.Answer<TransportLineAddReq>(RequestRes::Data{.reqType = TransportLineAddReq::PROTOCOL_TYPE});
    // The window opens directly on the page for a new line, for which the list of lines is not
    // needed yet.
    const auto window =
        Open<PanelTransportMain>(city, std::function<void()>(), int32_t{PanelTransportMain::e_transport});
    // Takes the page that is active, or an empty reference if none is; the assertion below then
    // ends the test before anything reads from it.
    const auto page = [&] {
        for (const auto& each : window->Owner().GetAllBelow<PanelTransportAddPage>())
            if (each->IsActive()) return each;
        return Ref<PanelTransportAddPage>();
    }();
    ASSERT_TRUE(page);
    EXPECT_EQ(Text(page->GOriginBtn), "Kassel");
    // The distance is shown as a time: 3725 is 3600 + 2 * 60 + 5.
    EXPECT_EQ(Text(page->GTimeText), "1H2M5S");

    // Taps the plus as often as told and then confirms. The taps add to what the item already
    // shows, and a count of 0 confirms just that. The item is looked up anew at each call.
    const auto take = [&](int index, int32_t count) {
        const auto item = page->GResList->Owner().GetAllBelow<PanelTransportAddResItem>()[index];
        for (int32_t i = 0; i < count; i++)
            Click(item, "OnAddClick");
        Click(item, "OnConfirmClick");
    };
    const auto rubber = page->GResList->Owner().GetAllBelow<PanelTransportAddResItem>()[1];
    EXPECT_FALSE(rubber->GConfirmBtn->IsEnabled()) << "nothing of it";
    // One Rubber is set but not confirmed, to see that loading Steel next does not reset it.
    Click(rubber, "OnAddClick");
    take(0, 7);
    EXPECT_EQ(Text(rubber->GValueText), "1/7") << "as it was set";
    // Rubber already stands at 1, so three more make 4: 0.7 + 0.4 is 1.1, above the limit of 1.
    take(1, 3);
    EXPECT_EQ(TakeNotice(), "That is too heavy.");
    // One less makes 3, and 0.7 + 0.3 is exactly the limit, which must still be accepted in spite
    // of the fractions.
    Click(page->GResList->Owner().GetAllBelow<PanelTransportAddResItem>()[1], "OnSubClick");
    take(1, 0);
    EXPECT_EQ(Text(page->GWeightText), "1/1") << "exactly full";
    // Second in the load is Rubber; without it the 7 Steel remain at 0.7.
    Click(page->GAddList->Owner().GetAllBelow<PanelTransportAddItem>()[1], "OnDeleteClick");
    EXPECT_EQ(Text(page->GWeightText), "0.7/1");
    const auto rest = page->GResList->Owner().GetAllBelow<PanelTransportAddResItem>()[1];
    // The same 3 Rubber again, this time typed into the number dialog. The dialog only sets the
    // number; the item still has to be confirmed.
    Click(rest, "OnChangeNumCountClick");
    Type(Opened<PanelChangeNumDialog>()->GCountInput, "3");
    Click(Opened<PanelChangeNumDialog>(), "OnConfirmClick");
    Click(rest, "OnConfirmClick");
    EXPECT_FALSE(page->GCreateBtn->IsEnabled()) << "where to?";
    Click(page, "OnSelectDistCityClick");
    const auto picker = Opened<PanelPlayerCityDialog>();
    // Kassel is the origin and is therefore not offered.
    EXPECT_EQ(Texts(picker->GItemList), Lines{"Ulm  Ann"});
    Picture("transport_city.png");
    Type(picker->GInputValue, "Berlin");
    Click(picker, "OnSerchClick");
    // A search without a match hides the list instead of showing it empty.
    EXPECT_FALSE(IsShown(picker->GItemList));
    // Emptied first, so that the second search is for the beginning of a name alone.
    picker->GInputValue->SetText("");
    Type(picker->GInputValue, "Ul");
    Click(picker, "OnSerchClick");
    // This answer has no goods. If the page took its load from it, the 7 Steel and 3 Rubber would
    // be lost; the request says by showGoods that none are wanted.
    server.Answer<TransportGetLineInfoReq>(TransportGetLineInfoRes::Data{.distence = 60, .weightMax = 1});
    Click(picker, "OnConfirmClick");
    EXPECT_FALSE(server.Last<TransportGetLineInfoReq>()->showGoods) << "what is loaded stays";
    server.Answer<TransportGetLineInfoReq>(info);
    EXPECT_EQ(Text(page->GTargetBtn), "Ulm");
    Picture("transport_new.png");

    Click(page, "OnSelectRateClick");
    const auto rate = Opened<PanelTransportRateDialog>();
    // The rate only matters for a line that repeats, so the dialog is switched to that page before
    // the plus is tapped; one tap gives 2.
    rate->Panel->GetController("isSingle")->SetSelectedPage("again");
    Picture("transport_rate.png");
    Click(rate->GAddBtn);
    Click(rate, "OnConfirmClick");
    EXPECT_EQ(Text(page->GTypeBtn), "Every 2 hours");
    Click(page, "OnConfirmClick");
    const auto line = server.Last<TransportLineAddReq>();
    EXPECT_EQ(line->srcCityId, city);
    EXPECT_EQ(line->destCityId, other);
    EXPECT_EQ(line->rate, 2);
    // Both loads must have outlived the choice of city and rate. The first is the Steel with its
    // 7.
    ASSERT_EQ(line->goodsList.size(), 2);
    EXPECT_EQ(line->goodsList[0]->num, 7);
    // Once the server has accepted the line, the window turns to the list of sent ones by itself.
    EXPECT_EQ(window->TabCom->GetController("tab")->GetSelectedIndex(), PanelTransportMain::e_send);
    window->TabCom->GetController("tab")->SetSelectedIndex(PanelTransportMain::e_transport);
    Settle();
    EXPECT_EQ(Text(page->GTargetBtn), "Ulm") << "the next one goes there, too";
    // The destination is kept, but the load is not, and without goods nothing can be created.
    EXPECT_FALSE(page->GCreateBtn->IsEnabled());

    // From another city: its goods are others.
    take(0, 2);
    // Two Steel were loaded just before, so the empty list at the end shows that changing the
    // origin really clears it.
    Click(page, "OnSelectSrcCityClick");
    // Ulm comes first in the server's answer but is the second entry here.
    ClickItem(Opened<PanelPlayerCityDialog>()->GItemList, 1);
    Click(Opened<PanelPlayerCityDialog>(), "OnConfirmClick");
    EXPECT_EQ(Text(page->GOriginBtn), "Ulm");
    EXPECT_EQ(server.Last<TransportGetLineInfoReq>()->srcCityId, other);
    EXPECT_EQ(page->GAddList->CountChildren(), 0);
}

TEST_F(TransportTest, ACityThatIsTooSmallSaysWhenItCanTransport)
{
    // The tests below look for the wording only, not for the level that is taken from this row.
    Content::SetRows<TFunctionOpenLimit>({{.id = 2, ._value = "4"}});
    server.Answer<TransportListReq>(TransportListRes::Data{.code = 505, ._cityName = "Kassel"});
    const auto window = Open<PanelTransportMain>(city, std::function<void()>(), int32_t{PanelTransportMain::e_send});
    EXPECT_FALSE(IsOpen<PanelConsumeDialog>());
    ASSERT_TRUE(window);
    // The refusal must not close the window or open a box over it: both pages stay reachable, and
    // each one explains itself.
    for (const int32_t tab : {PanelTransportMain::e_send, PanelTransportMain::e_transport}) {
        window->TabCom->GetController("tab")->SetSelectedIndex(tab);
        Settle();
        EXPECT_THAT(Text(window->Panel), testing::HasSubstr("from level"));
    }
}

TEST_F(TransportTest, OnlyTheSenderEndsALine)
{
    // Only the id, the repetition and the time left differ. The interval is 4 even for a line that
    // runs once, which must not show it.
    const auto line = [](int32_t id, bool isOnce, int32_t left) {
        return Share(TransportListItemInfo{.id = Id(Me, id),
                                           ._destName = "Ulm",
                                           .single = isOnce,
                                           .interval = 4,
                                           .leftTime = left,
                                           .transType = {TransType::Donate},
                                           .status = {TransStatus::waiting}});
    };
    server.Answer<TransportListReq>(TransportListRes::Data{._cityName = "Kassel",
                                                           .maxTransLines = 3,
                                                           .sendList = {line(1, true, 3600), line(2, false, 90)},
                                                           .receiveList = {line(3, false, 0)}});
    // What is left counts for the load, not what there was: 1.5 * 4 is 6, and Oil, with nothing
    // left, adds 0. By the totals it would be 13.5 + 18.
    server.Answer<TransListItemDetailReq>(TransportListItemDetailRes::Data{
        .rate = 0,
        .goodsList = {Share(TransportListItemDetail{
                          ._name = "Steel", .type = {2}, .unitWeight = 1.5f, .totalCount = 9, .leftCount = 4}),
                      Share(TransportListItemDetail{._name = "Oil", .type = {2}, .unitWeight = 2, .totalCount = 9})}});
    const auto window = Open<PanelTransportMain>(city, std::function<void()>(), int32_t{PanelTransportMain::e_send});
    // A function and not a value, because the active page is another one after the tab has
    // changed.
    const auto page = [&] {
        for (const auto& each : window->Owner().GetAllBelow<PanelTransportListPage>())
            if (each->IsActive()) return each;
        return Ref<PanelTransportListPage>();
    };
    // The time left is given as the next half hour above it: 3600 seconds are below 1.5 hours, 90
    // seconds below 0.5.
    EXPECT_EQ(Texts(page()->GItemList),
              (Lines{"1  Ulm  Donation  Waiting  Once  <1.5H", "2  Ulm  Donation  Waiting  Every 4 hours  <0.5H"}));
    Picture("transport_lines.png");
    EXPECT_EQ(window->TitleResourceCom->GetController("IsShowMoney")->GetSelectedPage(), "on");
    const auto items = page()->GItemList->Owner().GetAllBelow<PanelTransportListPageItem>();
    Click(items[1], "OnDeleteClick");
    EXPECT_EQ(Text(Opened<PanelConsumeDialog>()->CancelBtn), "No");
    Agree();
    // The request goes out only after the question is agreed to, and names the line of the tapped
    // item, the second.
    EXPECT_EQ(server.Last<TransListItemDelReq>()->lineId, Id(Me, 2));
    ClickItem(page()->GItemList, 0);
    const auto detail = Opened<PanelTransportRecordDetail>();
    EXPECT_EQ(Text(detail->GTotalLoadText), "6");
    EXPECT_EQ(Text(detail->GRepeatText), "Every 0 hours");
    Picture("transport_detail.png");
    Click(detail, "OnCloseClick");
    Click(window->TabCom->GetChild(1));
    const auto received = page()->GItemList->Owner().GetBelow<PanelTransportListPageItem>();
    // A received line has its delete control on page 0, since it belongs to the other side.
    EXPECT_EQ(received->Panel->GetController("isShowDel")->GetSelectedIndex(), 0);
}

TEST_F(TransportTest, TheNuclearCityIsNeverItsOwnSender)
{
    const auto place = [](const MapObjId& id, const char* name) {
        return Share(PlayerCityListItem{.cityId = id, ._name = name});
    };
    server.Answer<TransportListReq>(TransportListRes::Data{._cityName = "The Citadel", .maxTransLines = 3});
    // The nuclear city is also among the player's own cities and is the current one, which is just
    // the case in which it could be filled in as origin.
    server.Answer<PlayerCityListReq>(
        PlayerCityListRes::Data{.myCities = {place(city, "Kassel"), place(other, "The Citadel")},
                                .cityId = other,
                                .nuclearCities = {place(other, "The Citadel")}});
    const auto window =
        Open<PanelTransportMain>(other, std::function<void()>(), int32_t{PanelTransportMain::e_nuclearCity});
    const auto pages = window->Owner().GetAllBelow<PanelTransportAddPage>();
    const auto page = *std::ranges::find_if(pages, [](const auto& each) { return each->IsActive(); });
    EXPECT_EQ(Text(page->GTargetBtn), "The Citadel");
    EXPECT_TRUE(page->GTargetBtn->IsGrey()) << "there is nothing to choose";
    // The window was opened on The Citadel, yet the origin stays open: a line from the city to
    // itself would make no sense.
    EXPECT_EQ(Text(page->GOriginBtn), "From where?");
}
