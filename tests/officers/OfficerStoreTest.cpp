/*
 * Buys an officer for real money while the payment is slow, and checks that two attempts lead to
 * one payment, one callback and one card. Each attempt closes its window before the payment is
 * answered, so the result has to arrive without it.
 */
#include "client/core/ConfigSets.h"
#include "client/officers/PanelOfficerDetailMain.h"
#include "client/ui/panels/SkeinManager.h"
#include "client/ui/people/PanelAcquireOfficerDialog.h"
#include "config/tables/officer.h"
#include "tests/fixtures/Content.h"
#include "tests/fixtures/WithStore.h"

TEST_F(WithStore, AnOfficerIsPaidForOnceAndArrivesThoughTheWindowIsGone)
{
    SkeinManager::LoadPackage(SkeinManager::Icons);
    const auto item = Share(GemItemBean{.itemId = 901, ._waresId = "a", .price = 5, .type = Catalogue::Officer});
    server.Answer<GetGemShopReq>(GetGemShopRep::Data{.gemItems = {item}});
    Catalogue::Instance()->RequestProducts();
    // The products arrive later than the request, and the window needs the price of "a".
    Wait([] { return Catalogue::MapProductInfo.contains("a"); });
    Content::SetRows<TOfficerInfoNew>({{.id = 1, ._name = "Ada", .dollar = 5, .qualityAssets = 5}});

    int told = 0;
    const auto buy = [&] {
        const auto window = Open<PanelOfficerDetailMain>("EUR 4.99", item, *Config<TOfficerInfoNew>().Get(1), 1, 10,
                                                         false, Shared<OfficerInfo>(), [&told](bool) { told++; });
        // The row of officer 1 must be set before this, as it is dereferenced when the window
        // opens.
        EXPECT_EQ(Text(window->GDollarBtn), "EUR 4.99");
        ui::Event click;
        window->OnUSDClick(click);
        UIManager::Instance()->RemovePopupPanel<PanelOfficerDetailMain>();
    };
    payments.isSlow = true;
    buy();
    buy();
    // The answer may be released only after the payment has been asked for.
    Wait([this] { return payments.IsAsked(); });
    payments.AnswerAtLast();
    EXPECT_TRUE(Wait([this] { return IsOpen<PanelAcquireOfficerDialog>(); }));
    EXPECT_EQ(told, 1);
    EXPECT_EQ(payments.Paid(), 1);
}
