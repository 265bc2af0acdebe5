/*
 * A gift bag card that lists the catalogue's goods unchanged. The base does the rest and calls
 * ShowGoods only once it has found the bag's row; its IsReady stays true here, so nothing has to
 * be chosen before buying.
 */
#include "client/events/sales/PanelEventsGiftStoreItem.h"

#include "client/shop/pay/Catalogue.h"
#include "client/ui/goods/PanelPartGoods.h"
#include "client/ui/panels/SkeinTools.h"

PANEL(PanelEventsGiftStoreItem,
      nodes(GTitleText, GDescText, GPercentText, GEndTimeText, GBuyCountLimitText, GGoodsList, GBuyBtn, GBgLoader),
      clicks(OnBuyItemClick), controllers(ShowLeftTime, ShowBuyCount, HasPercent));

void PanelEventsGiftStoreItem::ShowGoods()
{
    SkeinTools::SetGListData<PanelPartGoods>(GGoodsList, Catalogue::GetGoods(*_bean),
                                             [](auto& item, const ShowInfo& goods, int32_t) { item.SetData(goods); });
}
