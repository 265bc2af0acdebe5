/*
 * Draws one row of the deals list: SetData keeps the bean and hands over to SkeinPanel, and
 * UpdateView reads all it shows from that bean, so one must be set before the row is drawn.
 */
#include "client/shop/offers/PanelCrazyGoodItem.h"

#include "client/core/texts/Localization.h"
#include "client/shop/pay/Catalogue.h"
#include "client/ui/panels/ShowIcon.h"

PANEL(PanelCrazyGoodItem, nodes(GNormalNumText, GTitleDescText, GPriceText, GIconLoader), clicks(),
      controllers(content, sign));

void PanelCrazyGoodItem::SetData(const Shared<GemItemBean>& itemBean)
{
    _itemBean = itemBean;
    SkeinPanel::SetData();
}

void PanelCrazyGoodItem::UpdateView()
{
    ShowIcon(GIconLoader, _itemBean->icon());
    const bool isQueue = _itemBean->itemId == Catalogue::EXECUTE_EXTRA_QUEUE_ID;
    // Without gems the deal counts as gold: gem 0 and gold 500 give the page "gold" and the number
    // 500. The queue has a page of its own, but its number is still picked by this test.
    const bool isGold = _itemBean->gem < 1;
    SetPage("content", isQueue ? "queue" : isGold ? "gold" : "gems");
    GNormalNumText->SetText(Localization::Rich("ShopTextColor", {isGold ? _itemBean->gold : _itemBean->gem}));
    const std::string title = isQueue ? Localization::Get("PanelExecuteQueue_DetailInStore") : _itemBean->name();
    GTitleDescText->SetText(Localization::Rich("ShopTextColor", {title}));
    SetPage("sign", _itemBean->isHot);
    GPriceText->SetText(Catalogue::PriceText(*_itemBean));
}
