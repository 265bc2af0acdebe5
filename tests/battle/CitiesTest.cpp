/*
 * Drives two city windows against a scripted server: one hands a village to another city, the
 * other chooses a city's emblem. Answers are set up before the window opens or a button is
 * clicked, since those steps send the requests. Both tests go through a refusal first and then a
 * success in the same window.
 */
#include "client/battle/cities/PanelChangeOwnerMain.h"
#include "client/battle/cities/PanelCityFrameDialog.h"
#include "config/tables/territory.h"
#include "protocol/messages/lobby/officer_bag.h"
#include "protocol/messages/ls/common.h"
#include "tests/fixtures/Content.h"
#include "tests/fixtures/InBattle.h"

class CitiesTest : public InBattle {};

TEST_F(CitiesTest, AVillageGoesToAnotherCity)
{
    const auto city = [](int32_t instance, const char* name) {
        return Share(OwnerCityInfo{.id = Id(Me, instance), ._name = name, .level = 3, .distance = 12, .affiliated = 2});
    };
    server.Answer<VillageOwnerInfoReq>(VillageOwnerInfoRes::Data{
        .id = Id(Me, 4), .curCityId = Id(Me, 1), .cities = {city(1, "Highfort"), city(2, "Newport")}});
    const auto window = Open<PanelChangeOwnerMain>(Id(Me, 4));
    EXPECT_EQ(Texts(window->GCityList),
              (Lines{"Highfort  Lv.3  Camps  2  Distance  12", "Newport  Lv.3  Camps  2  Distance  12"}));
    EXPECT_EQ(Text(window->GCurOwnerText), "Highfort");
    // The city that owns the village already is no valid choice, so the button stays grey until
    // another is picked.
    EXPECT_EQ(window->Panel->GetController("Btn_Gray")->GetSelectedPage(), "on");
    ClickItem(window->GCityList, 1);
    Picture("change_owner.png");
    // The same choice is submitted twice: code 1101 leaves the window open with a notice, 0 closes
    // it without one.
    for (const int32_t code : {1101, 0}) {
        server.Answer<VillageOwnerChangeReq>(VillageOwnerChangeRes::Data{.code = code});
        Click(window, "OnSubmitClick");
        Settle();
        EXPECT_EQ(server.Last<VillageOwnerChangeReq>()->newCityId, Id(Me, 2));
        EXPECT_EQ(server.Last<VillageOwnerChangeReq>()->oldCityId, Id(Me, 1));
        EXPECT_EQ(IsOpen<PanelChangeOwnerMain>(), code != 0);
        EXPECT_EQ(TakeNotice().empty(), code == 0) << "a refusal says why";
    }
}

TEST_F(CitiesTest, AnEmblemIsChosen)
{
    Content::SetRows<TCityLogo>({{.id = 2, ._name = "Star", ._icon = "star", .sort = 5},
                                 {.id = 3, ._name = "Gear", ._icon = "gear", .sort = 2},
                                 {.id = 4, ._name = "Crown", ._icon = "crown", .flag = 1, .sort = 9}});
    // The numbers are the time left in milliseconds: 90,000,000 are 25 hours, shown as 1D1H. A
    // negative one means for ever, and 0 shows dashes. Emblem 99 has no row in the table and is
    // left out of the list.
    server.Answer<OpenCityLogoListReq>(
        OpenCityLogoListRep::Data{.cityLogo = {{2, -5}, {3, 90'000'000}, {4, 0}, {99, -1}}, .usingCityLogo = 3});
    server.Answer<SaveCityLogoReq>(SaveCityLogoRep::Data{.code = 1101});
    const auto window = Open<PanelCityFrameDialog>();
    EXPECT_EQ(Texts(window->ItemList), (Lines{"Crown  Left: --", "Gear  Left: 1D1H", "Star  Left: for ever"}));
    Picture("emblems.png");
    Click(window, "OnSaveClick");
    Settle();
    EXPECT_EQ(server.Last<SaveCityLogoReq>()->iconId, 3) << "the one in use is chosen already";
    EXPECT_TRUE(IsOpen<PanelCityFrameDialog>());
    // Takes the refusal's notice away before the next try.
    TakeNotice();
    ClickItem(window->ItemList, 2);
    server.Answer<SaveCityLogoReq>(SaveCityLogoRep::Data{});
    Click(window, "OnSaveClick");
    Settle();
    EXPECT_EQ(server.Last<SaveCityLogoReq>()->iconId, 2);
    EXPECT_FALSE(IsOpen<PanelCityFrameDialog>());
}
