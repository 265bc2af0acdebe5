#include "client/shop/gifts/PanelGiftShopItem.h"

#include "client/core/Localization.h"
#include "client/shop/GemShop.h"
#include "client/ui/ShowIcon.h"
#include "config/tables/shop.h"
#include "toolkit/Format.h"

PANEL(PanelGiftShopItem, nodes(GIconLoader, GNameText, GPercentText, GLimitDescText, GPriceText), clicks(),
      controllers(Quota, sign));

void PanelGiftShopItem::SetData(Shared<GemItemBean> bag)
{
    _itemBean = std::move(bag);
    SkeinPanel::SetData();
}

void PanelGiftShopItem::UpdateView()
{
    const LobbyGiftbag& row = *GemShop::GetGiftBag(*_itemBean);
    SetPage("sign", _itemBean->isHot);
    ShowIcon(GIconLoader, _itemBean->icon());
    GNameText->SetText(ui::Format(Localization::Get("ShopTextColor"), {_itemBean->name()}));
    GPercentText->SetText(row.bonus());
    SetPage("Quota", row.limitDesc().empty());
    GLimitDescText->SetText(row.limitDesc());
    GPriceText->SetText(GemShop::PriceText(*_itemBean));
}
