#include "client/shop/offers/PanelDiamondShopItem.h"

#include "client/core/time/UtilityTools.h"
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
    const int32_t bonus = Catalogue::GemsOf(*_itemBean) - _itemBean->gem;
    SetPage("First", bonus == 0 ? "none" : _itemBean->firstGiftGem != 0 ? "first" : "always");
    GFirstBuyText->SetText("+" + UtilityTools::GetFormatNum(bonus));
    GNormalNumText->SetText(UtilityTools::GetFormatNum(_itemBean->gem));
    SetPage("sign", _itemBean->isHot);
    GPriceText->SetText(Catalogue::PriceText(*_itemBean));
}

void PanelDiamondShopItem::OnBuyGoodsClick(ui::Event&)
{
    _onBuyCallback(_itemBean);
}
