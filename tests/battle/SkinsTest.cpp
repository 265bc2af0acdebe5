/*
 * Checks the texts shown for effects and for skins. The clock starts from a fixed value and the
 * rows come from fixture content or from the test itself, so the expected strings can be worked
 * out by hand. Both tests compare what a panel displays, not the fields behind it.
 */
#include "client/battle/detail/PanelActorDetailSkinTips.h"
#include "client/battle/detail/PanelBuffItem.h"
#include "client/core/time/ServerClock.h"
#include "client/ui/panels/SkeinManager.h"
#include "client/ui/people/PanelSingleSkinTips.h"
#include "config/tables/skin.h"
#include "tests/fixtures/ClientTest.h"
#include "tests/fixtures/Content.h"
#include "tests/fixtures/PanelShowroom.h"
#include "tools/folders/Folders.h"

class SkinsTest : public ClientTest {
protected:
    SkinsTest()
    {
        ServerClock::Set(1000000);
        Content::Add(InSource("tests/fixtures/content"));
        room = Open<PanelShowroom>();
    }
    Ref<PanelShowroom> room;
};

TEST_F(SkinsTest, AnEffectTellsHowLongItLasts)
{
    const auto buff = SkeinManager::AddComponentScript<PanelBuffItem>(room->GBuff);
    // Without isEnd the time is a span in seconds; with it, a moment in milliseconds on the server
    // clock. So 1090000 lies 90000 ms after the clock's 1000000 and reads 1M, while 900000 is
    // already past.
    const struct {
        int64_t time;
        bool isEnd;
        const char* text;
    } cases[] = {{0, false, "∞"},       {BuffInfoItem::NoTime, false, ""},
                 {3600, false, "1H0M"}, {1090000, true, "1M"},
                 {900000, true, "<1M"}, {59, false, "<1M"}};
    for (const auto& each : cases) {
        buff->SetData({.IconName = "tank", .LeftTime = each.time}, each.isEnd);
        Settle();
        EXPECT_EQ(Text(buff->Panel), each.text);
    }
    // 3600 less 61 leaves 3539 seconds, which is 58 full minutes: the text has to count down
    // without new data.
    buff->SetData({.IconName = "tank", .LeftTime = 3600}, false);
    Pass(61);
    EXPECT_EQ(Text(buff->Panel), "58M");
}

TEST_F(SkinsTest, SkinsAreToldApartByTheirUnit)
{
    Content::SetRows<TTechSkinInfo>(
        {{.techId = 1, .techSkinId = 0, ._name = "Plain car", ._icon = "scoutcar"},
         {.techId = 1, .techSkinId = 8, ._name = "Night car", ._icon = "scoutcar"},
         {.techId = 2, .techSkinId = 0, ._name = "Plain tank", ._icon = "tank"},
         {.techId = 2, .techSkinId = 9, ._name = "Desert tank", ._icon = "tank", ._propertyDesc = "10% more armour"}});
    const auto text = [this](int32_t look, int32_t effect) {
        const auto tip = Open<PanelActorDetailSkinTips>(look, effect, room->GRow);
        const std::string told = Text(tip->Panel);
        if (look == 0) Picture("skins.png");
        Click(tip, "OnCloseClick");
        return told;
    };
    // Skin 0 occurs under both units, so the other skin decides: 9 belongs to techId 2, which
    // makes it the plain tank and not the plain car.
    EXPECT_EQ(text(0, 9), "Looks like  Plain tank  Fights like  Desert tank  10% more armour");
    EXPECT_EQ(text(9, 0), "Looks like  Desert tank  Fights like  Plain tank");
    // Skin 8 belongs to techId 1 and no row joins that unit with skin 9. The message about the
    // pair is announced before the tip opens, and both names stay blank.
    Expect("techSkinId=9,techId =1");
    EXPECT_EQ(text(8, 9), "Looks like  Fights like");

    UIManager::Instance()->ShowSingleSkinTips(9, room->GRow);
    Settle();
    EXPECT_EQ(Text(Opened<PanelSingleSkinTips>()->Panel), "Desert tank  10% more armour");
    Picture("skin.png");
}
