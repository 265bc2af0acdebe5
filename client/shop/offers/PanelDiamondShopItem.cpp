/*
 * Draws one gem pack and passes a tap on it to the callback that came with the bean, so the row
 * itself knows nothing of paying.
 */
#include "client/shop/offers/PanelDiamondShopItem.h"

#include "client/core/texts/Localization.h"
#include "client/shop/pay/Catalogue.h"
#include "client/ui/panels/ShowIcon.h"

PANEL(PanelDiamondShopItem, nodes(GFirstBuyText, GNormalNumText, GPriceText, GIconLoader), clicks(OnBuyGoodsClick),
      controllers(First, sign));

void PanelDiamondShopItem::SetData(const Shared<GemItemBean>& itemBean, Chosen onBuyCallback)
{
    _itemBean = itemBean;
    _onBuyCallback = std::move(onBuyCallback);
    SkeinPanel::SetData();
}

void PanelDiamondShopItem::UpdateView()
{
    ShowIcon(GIconLoader, _itemBean->icon());
    // The condition is true when there is no gift for a first purchase; the text below is then
    // "+0".
    SetPage("First", _itemBean->firstGiftGem == 0);
    GFirstBuyText->SetText("+" + std::to_string(_itemBean->firstGiftGem));
    GNormalNumText->SetText(Localization::Rich("ShopTextColor", {_itemBean->gem}));
    SetPage("sign", _itemBean->isHot);
    GPriceText->SetText(Catalogue::PriceText(*_itemBean));
}

void PanelDiamondShopItem::OnBuyGoodsClick(ui::Event&)
{
    // Called without a test: an empty std::function would throw here.
    _onBuyCallback(_itemBean);
}
