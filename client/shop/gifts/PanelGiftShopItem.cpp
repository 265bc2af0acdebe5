/*
 * Draws a gift bag from two sources: the bean gives the name, icon and popularity, while its
 * config row gives the bonus and the limit text.
 */
#include "client/shop/gifts/PanelGiftShopItem.h"

#include "client/core/texts/Localization.h"
#include "client/shop/pay/Catalogue.h"
#include "client/ui/panels/ShowIcon.h"
#include "config/tables/shop.h"

PANEL(PanelGiftShopItem, nodes(GIconLoader, GNameText, GPercentText, GLimitDescText, GPriceText), clicks(),
      controllers(Quota, sign));

void PanelGiftShopItem::SetData(Shared<GemItemBean> bag)
{
    _itemBean = std::move(bag);
    SkeinPanel::SetData();
}

void PanelGiftShopItem::UpdateView()
{
    // Used without a null check, so SetData may only be given bags that have a config row.
    const LobbyGiftbag& row = *Catalogue::GetGiftBag(*_itemBean);
    SetPage("sign", _itemBean->isHot);
    ShowIcon(GIconLoader, _itemBean->icon());
    GNameText->SetText(Localization::Rich("ShopTextColor", {_itemBean->name()}));
    GPercentText->SetText(row.bonus());
    SetPage("Quota", row.limitDesc().empty());
    GLimitDescText->SetText(row.limitDesc());
    GPriceText->SetText(Catalogue::PriceText(*_itemBean));
}
