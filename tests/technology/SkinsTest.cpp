/*
 * Checks the skin collection, the sets of skins, the goods that unlock a skin and the skin in
 * which a unit is drawn. The fixture scripts the lobby's answers for techs, bag, atlas and sets
 * before a window opens, since opening a page sends its requests. A test that changes something
 * puts the new answers in place first, clicks, and then reads the lists again. Skins with an end
 * are given in fractions of an hour and run out while the test lets time pass.
 */
#include "client/core/loading/ResourceLoader.h"
#include "client/technology/TechDataManager.h"
#include "client/technology/TroopSkinManager.h"
#include "client/technology/skins/PanelGetCombinationShow.h"
#include "client/technology/skins/PanelGetSkinShow.h"
#include "client/technology/skins/PanelSelectSkinFromPackage.h"
#include "client/technology/skins/PanelSkinCombination.h"
#include "client/technology/skins/PanelTechSkinAtlas.h"
#include "client/technology/units/PanelTechnology.h"
#include "client/ui/waiting/Waiting.h"
#include "config/tables/goods.h"
#include "config/tables/skin.h"
#include "protocol/messages/lobby/gang_tech.h"
#include "tests/technology/TechnologyTest.h"

using testing::HasSubstr;
using testing::StartsWith;

class SkinsTest : public TechnologyTest {
protected:
    SkinsTest()
    {
        server.Answer<LobbyTechInfoTreeReq>(LobbyTechInfoTreeRep::Data());
        server.Answer<LobbyBagListReq>(Bag({{2005, 4}, {2007, 1}}));
        server.Answer<LobbySkinAtlasReq>(Atlas({{Winter, -1}, {Night, In(1.5)}}));
        server.Answer<LobbySkinCombinationSelectReq>(LobbySkinCombinationSelectRes::Data());
    }

    static LobbyBagListRep::Data Bag(const std::map<int32_t, int32_t>& goods)
    {
        LobbyBagListRep::Data bag;
        for (const auto& [id, num] : goods)
            bag.itemList.push_back(Share(OfficerBagBean{.itemId = id, .itemNum = num}));
        return bag;
    }
    // Puts all the skins under the Tank. The value of a skin is the time of its end in
    // milliseconds, or -1 for one that is owned for good.
    static LobbySkinAtlasRes::Data Atlas(const Map<int32_t, int64_t>& skins)
    {
        return {.skinAtlasList = {Share(SkinAtlasBean{.techId = Tank, .skinMap = skins})}};
    }
    // Opens the window on a tab and returns the page that sits on the object of one of its
    // containers. The container is named by a pointer to member, so one helper serves the atlas
    // and the sets.
    template <class Page>
    Ref<Page> OpenPage(int32_t tab, Ref<ui::Container> PanelTechnology::*place)
    {
        const auto window = Open<PanelTechnology>(tab);
        return ((*window).*place)->Owner().template Get<Page>();
    }
};

// On a slow line.
TEST_F(SkinsTest, WhoeverLeavesTheCollectionWhileItLoadsGoesOnAtOnce)
{
    // Without an answer the page goes on waiting, which is the state in which the window is taken
    // away. Its end must also end the waiting, or the player would be stuck behind it.
    server.Ignore<LobbySkinAtlasReq>();
    for (const int32_t tab : {e_skinAtlas, e_skinCombination}) {
        const auto window = Open<PanelTechnology>(tab);
        Settle();
        EXPECT_TRUE(Waiting::IsAny());
        window->Owner().Destroy();
        Settle();
        EXPECT_FALSE(Waiting::IsAny());
    }
}

// Four parts of five don't make the desert tank.
TEST_F(SkinsTest, TheCollectionShowsWhatCanBeUnlocked)
{
    const auto atlas = OpenPage<PanelTechSkinAtlas>(e_skinAtlas, &PanelTechnology::TechSkinAtlas);
    // What can be unlocked comes first and is chosen from the start, hence the name of the Winter
    // tank below.
    EXPECT_THAT(Texts(atlas->GDefaultItemList),
                testing::ElementsAre(StartsWith("Can be unlocked"), StartsWith("Owned"), StartsWith("Locked")));
    EXPECT_EQ(atlas->GSkinName->GetText(), "Winter tank");
    Picture("skin_atlas.png");

    server.Answer<LobbyExchangeGoodsReq>(LobbyExchangeGoodsRep::Data());
    // The atlas that is asked for after the exchange has the new skin in it. It must be in place
    // before the click, or the list would still offer the skin.
    server.Answer<LobbySkinAtlasReq>(Atlas({{Winter, -1}, {Night, In(1.5)}, {WinterTank, -1}}));
    Click(atlas, "OnUnlockedClick");
    const auto goods = Opened<PanelSelectSkinFromPackage>();
    // The bag has two kinds of goods, but the four of 2005 are not offered for this skin: 2007
    // alone is left.
    EXPECT_EQ(goods->GItemList->CountChildren(), 1);
    Picture("skin_goods.png");
    Click(goods, "OnUseClick");
    EXPECT_EQ(server.Last<LobbyExchangeGoodsReq>()->goodId, 2007);
    EXPECT_TRUE(IsOpen<PanelGetSkinShow>());
    EXPECT_FALSE(IsOpen<PanelSelectSkinFromPackage>());
    EXPECT_THAT(Texts(atlas->GDefaultItemList), testing::ElementsAre(StartsWith("Owned"), StartsWith("Locked")));
    Picture("skin_won.png");
}

TEST_F(SkinsTest, GoodsAreForTheSkinThatTheyNameWhole)
{
    // Skin 11 is looked for. "5,112" begins with the same characters but names skin 112, so goods
    // 1 must not appear; goods 3 fit but are not in the bag. That leaves goods 2 and 4.
    Content::SetRows<TGoods>({{.id = 1, ._vKey = "skin", ._vVals = "5,112"},
                              {.id = 2, ._vKey = "skin", ._vVals = "5,11"},
                              {.id = 3, ._vKey = "skin", ._vVals = "5,11"},
                              {.id = 4, ._vKey = "skin", ._vVals = "5,11"}});
    server.Answer<LobbyBagListReq>(Bag({{1, 1}, {2, 4}, {4, 9}}));
    const auto goods = Open<PanelSelectSkinFromPackage>(11, [] {});
    EXPECT_EQ(goods->GItemList->CountChildren(), 2);

    EXPECT_EQ(goods->GUseNumInput->GetText(), "1");
    // Goods 4, of which there are nine: Max goes to 9, and one more click on Add must not go
    // beyond.
    ClickItem(goods->GItemList, 1);
    Click(goods, "OnMaxClick");
    Click(goods, "OnAddClick");
    EXPECT_EQ(goods->GUseNumInput->GetText(), "9");
    ClickItem(goods->GItemList, 0); // as many of these, as far as there are
    Click(goods, "OnUseClick");
    // Nine were chosen, but there are only four of goods 2, so four are sent.
    EXPECT_EQ(server.Last<LobbyExchangeGoodsReq>()->goodNum, 4);
}

TEST_F(SkinsTest, WhatIsWonIsToldInColours)
{
    const std::string effect = "[color=#ff0000]+5%[/color]";
    Content::SetRows<TTechSkinInfo>({{.techId = Tank, .techSkinId = Desert, ._propertyDesc = effect}});
    Content::SetRows<TSkinSet>({{.id = 1, ._effectDesc = effect}});
    // Of the 26 characters of the effect three are to be seen, "+5%". Were the marks printed as
    // text, the line would be far wider, so its width tells whether they were read as colour.
    constexpr float WithItsMarks = 200;
    EXPECT_LT(Open<PanelGetSkinShow>(Desert)->SkinDescription->GetTextSize().x, WithItsMarks);
    EXPECT_LT(Open<PanelGetCombinationShow>(1)->CombinationEffectDesc->GetTextSize().x, WithItsMarks);
}

TEST_F(SkinsTest, ACollectionIsAskedForOnceWhenASkinEnds)
{
    // 0.001 hours are 3.6 seconds, so the skin ends within the 10 seconds that pass below.
    server.Answer<LobbySkinAtlasReq>(Atlas({{Desert, In(0.001)}}));
    OpenPage<PanelTechSkinAtlas>(e_skinAtlas, &PanelTechnology::TechSkinAtlas);
    // Opening the page has already asked, so the count is taken here and compared with afterwards.
    // As the answer still names the ended skin, a page that asked at each sight of it would never
    // stop.
    const int asked = server.Count<LobbySkinAtlasReq>();
    Pass(10); // the lobby goes on telling the same
    EXPECT_EQ(server.Count<LobbySkinAtlasReq>(), asked + 1);
}

TEST_F(SkinsTest, ASetIsOpenedOnceAllItsSkinsAreOwnedForGood)
{
    // Night is the one skin here with an end, so having it is not enough for a set: "Desert storm"
    // carries no mark.
    server.Answer<LobbySkinAtlasReq>(Atlas({{Winter, -1}, {WinterTank, -1}, {Desert, -1}, {Night, In(40)}}));
    const auto sets = OpenPage<PanelSkinCombination>(e_skinCombination, &PanelTechnology::TechSkinCombination);
    EXPECT_THAT(Texts(sets->GItemList), testing::ElementsAre(HasSubstr("Can be activated"), "Desert storm"));
    Picture("skin_sets.png");
    ClickItem(sets->GItemList, 1);
    EXPECT_EQ(Text(sets->GSkinCombinationName), "Desert storm");
    ClickItem(sets->GItemList, 0);
    // The lobby answers with the sets that are active now; the first one changes from "Can be
    // activated" to "Active".
    server.Answer<LobbySkinCombinationOpenReq>(LobbySkinCombinationOpenRes::Data{.skinCombinationList = {1}});
    Click(sets, "OnGetClick");
    EXPECT_EQ(Opened<PanelGetCombinationShow>()->CombinationName->GetText(), "Winter war");
    EXPECT_THAT(Texts(sets->GItemList), testing::ElementsAre(HasSubstr("Active"), "Desert storm"));
    Picture("skin_set.png");
}

TEST_F(SkinsTest, UnitsAreDrawnInTheSkinThatTheyShow)
{
    const auto skins = TroopSkinManager::Instance();
    skins->Init();
    Settle();
    EXPECT_EQ(skins->GetTroopCurrSkinID(Tank), 0);
    // The unit has the effect of one skin and the look of another. It is drawn by showSkinId, so
    // the texture is that of the Winter tank, while the end time belongs to Desert.
    server.Send(LobbyTechInfoTreeRep::Data{
        .techList = {Share(LobbyRoleTechBean{
            .weaponId = Tank, .skinId = Desert, .showSkinId = WinterTank, .skinEffectiveTime = In(0.001)})}});
    Settle();
    EXPECT_EQ(TroopSkinManager::GetTroopSkinArtPrefixTextureName(Tank, skins->GetTroopCurrSkinID(Tank)), "tank_winter");
    EXPECT_TRUE(skins->IsDiffEffectAndShow(Tank));
    EXPECT_EQ(skins->GetServerTroopItemInfoById(Tank, Desert)->expiryState, ExpiryState::LimitTime);
    // The lobby is asked once, a little after the end.
    Pass(8);
    // The skin ended after 3.6 seconds. At 8 seconds nothing has been asked yet, at 10 it has.
    EXPECT_EQ(server.Count<LobbyTechSkinInfoReq>(), 0);
    Pass(2);
    EXPECT_EQ(server.Count<LobbyTechSkinInfoReq>(), 1);
    // No answer has been set for this request, and even a long silence must not make it ask again.
    Pass(70);
    EXPECT_EQ(server.Count<LobbyTechSkinInfoReq>(), 1);
    // An answer without any skins: Desert is gone, although it was known before as one with an
    // end.
    server.Send(LobbyTechSkinInfoRep::Data{.techId = Tank});
    Settle();
    EXPECT_EQ(skins->GetServerTroopItemInfoById(Tank, Desert)->expiryState, ExpiryState::NotOwned);
}
