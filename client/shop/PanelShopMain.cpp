/*
 * Shows a page for each kind of goods behind numbered tabs and hides the tabs that are closed at
 * the moment. SetData remembers which tab to open, Start creates the pages and listens for
 * catalogue changes, and OnTabChanged fills the page that was chosen. The tab number ties this
 * together: it is the enum value, the key in _shopPages and the name of the button under TabCom.
 */
#include "client/shop/PanelShopMain.h"

#include "client/core/ConfigSets.h"
#include "client/core/time/ServerClock.h"
#include "client/core/time/UtilityTools.h"
#include "client/session/reports/Monitor.h"
#include "client/shop/custom/PanelShopCustomGiftMain.h"
#include "client/shop/gifts/PanelDrawOfficerShop.h"
#include "client/shop/goods/PanelActivityGoodsShopMain.h"
#include "client/shop/goods/PanelBattlePassGoodsShopMain.h"
#include "client/shop/goods/PanelSkinShopMain.h"
#include "client/shop/offers/PanelCrazyGoodMain.h"
#include "client/shop/offers/PanelDiamondShopMain.h"
#include "client/shop/offers/PanelSpecialOffersMain.h"
#include "client/shop/officers/PanelOfficersShopMain.h"
#include "client/ui/goods/PanelTitleResource.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/shop.h"

PANEL(PanelShopMain, nodes(TabCom, Tab0, TitleResourceCom), clicks(OnCloseClick));

void PanelShopMain::SetData(int32_t showTab)
{
    // Stored before the base class runs, so that Start and UpdateView find the new tab.
    _showTab = showTab;
    SkeinPanel::SetData();
}

void PanelShopMain::Start()
{
    SkeinManager::AddComponentScript<PanelTitleResource>(TitleResourceCom)->SetData();
    _shopPages[e_diamondShop] = AddTab<PanelDiamondShopMain>(e_diamondShop);
    _shopPages[e_valuePack] = AddTab<PanelCrazyGoodMain>(e_valuePack);
    _shopPages[e_limitedStates] = AddTab<PanelGiftShopMain>(e_limitedStates);
    _shopPages[e_specialOffers] = AddTab<PanelSpecialOffersMain>(e_specialOffers);
    _shopPages[e_customGift] = AddTab<PanelShopCustomGiftMain>(e_customGift);
    _shopPages[e_drawOfficerStore] = AddTab<PanelDrawOfficerShop>(e_drawOfficerStore);
    _shopPages[e_officers] = AddTab<PanelOfficersShopMain>(e_officers);
    _shopPages[e_premiumStore] = AddTab<PanelGoodsShopMain>(e_premiumStore);
    _shopPages[e_skinStore] = AddTab<PanelSkinShopMain>(e_skinStore);
    _shopPages[e_battlePassGoodsStore] = AddTab<PanelBattlePassGoodsShopMain>(e_battlePassGoodsStore);
    _shopPages[e_activityGoodsStore] = AddTab<PanelActivityGoodsShopMain>(e_activityGoodsStore);
    Catalogue::Changed().Add(this, [this] { RefreshTabState(); });
    _tabController->SetSelectedIndex(_showTab);
    InitTabs();
    SetStart();
}

void PanelShopMain::OnCloseClick(ui::Event&)
{
    Close();
    AskAgain(NetChannelType::Lobby);
}

void PanelShopMain::UpdateView()
{
    RefreshTabState();
    _tabController->SetSelectedIndex(_showTab);
}

void PanelShopMain::OnTabChanged()
{
    const int32_t tab = _tabController->GetSelectedIndex();
    // Kept so that a later UpdateView stays on the tab the player chose.
    _showTab = tab;
    if (const auto page = _shopPages.find(tab); page != _shopPages.end()) page->second->SetData();
    Monitor::SetChangePayStore(std::to_string(tab));
}

// --- Which tabs there are

// The shops of battle passes and activities are open for a time. What is no date is no bound.
static const LobbyShopShowTypeTime* GetTimes(int32_t tab)
{
    constexpr int32_t BattlePassGoods = 4, ActivityGoods = 5;
    // Any tab but the battle pass one gets the activity row, so callers must pass one of these
    // two.
    const int32_t shop = tab == PanelShopMain::e_battlePassGoodsStore ? BattlePassGoods : ActivityGoods;
    return Config<TLobbyShopShowTypeTime>().Get(shop);
}

static bool CheckGoodsShopInTime(const LobbyShopShowTypeTime& times)
{
    const int64_t now = ServerClock::Calendar();
    // An unreadable date is replaced by now, which makes its comparison true. Both bounds are
    // inclusive: a shop from 100 to 200 is open at 200 and closed at 201.
    return UtilityTools::ReadDate(times.startTime()).value_or(now) <= now &&
           now <= UtilityTools::ReadDate(times.endTime()).value_or(now);
}

bool PanelShopMain::IsOpen(int32_t tab) const
{
    const auto page = _shopPages.find(tab);
    if (page == _shopPages.end()) return false;
    // Relies on the two timed shops being last in the enum. Without a config row such a shop stays
    // closed.
    if (tab >= e_battlePassGoodsStore) {
        const LobbyShopShowTypeTime* times = GetTimes(tab);
        return times && CheckGoodsShopInTime(*times);
    }
    // Only a page that is also a ShopPage can report that it has nothing to sell; others stay
    // open.
    const auto offers = page->second.As<ShopPage>();
    return !offers || offers->IsHaveGift();
}

Ref<ui::Node> PanelShopMain::GetButton(int32_t tab) const
{
    // The name is the number in digits: e_battlePassGoodsStore has the value 9, so its button is
    // "9".
    return TabCom->GetChild(std::to_string(tab));
}

void PanelShopMain::RefreshTabState()
{
    for (int32_t tab = e_diamondShop; tab <= e_activityGoodsStore; tab++)
        GetButton(tab)->SetVisible(IsOpen(tab));
    for (const int32_t tab : {e_battlePassGoodsStore, e_activityGoodsStore})
        if (const LobbyShopShowTypeTime* times = GetTimes(tab)) GetButton(tab)->SetText(times->name());
}
