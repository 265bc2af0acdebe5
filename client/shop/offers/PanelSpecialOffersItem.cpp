/*
 * Draws one gift bag: name, picture and price come from the store's bean, the bonus and the limit
 * from the bag in the config that belongs to it.
 */
#include "client/shop/offers/PanelSpecialOffersItem.h"

#include "client/core/texts/Localization.h"
#include "client/shop/pay/Catalogue.h"
#include "client/ui/Countdown.h"
#include "client/ui/panels/ShowIcon.h"
#include "config/tables/shop.h"

PANEL(PanelSpecialOffersItem, nodes(GNameText, GPercentText, GLimitDescText, GPriceText, GTimeText, GIconLoader),
      clicks(), controllers(sign, Quota));

void PanelSpecialOffersItem::SetData(const Shared<GemItemBean>& itemBean, std::function<void()> whenEnded)
{
    _itemBean = itemBean;
    _ended = std::move(whenEnded);
    SkeinPanel::SetData();
}

void PanelSpecialOffersItem::UpdateView()
{
    // The bean must have a gift bag. GetValidGiftBagProto drops those without one before rows are
    // made.
    const LobbyGiftbag& bag = *Catalogue::GetGiftBag(*_itemBean);
    ShowIcon(GIconLoader, _itemBean->icon());
    GNameText->SetText(Localization::Rich("ShopTextColor", {_itemBean->name()}));
    GPercentText->SetText(bag.bonus());
    GLimitDescText->SetText(bag.limitDesc());
    SetPage("Quota", bag.limitDesc().empty() ? "none" : "limited");
    GPriceText->SetText(Catalogue::PriceText(*_itemBean));
    const int64_t end = Catalogue::GetEndTime(*_itemBean);
    SetPage("sign", end > 0);
    // An end of 0 or less means no time limit. Rows come from a pool, so a countdown for a former
    // bag may still run on this text and has to be stopped.
    if (end > 0)
        Countdown::Show(GTimeText, end, _ended, Countdown::InLargestPart);
    else
        Countdown::Stop(GTimeText);
}
