/*
 * Sets up one exchange option as a number input whose limit starts at 0 and is raised later by the
 * owning dialog.
 */
#include "client/officers/bag/PanelBagSelectedExchangeItem.h"

PANEL(PanelBagSelectedExchangeItem, nodes(GoodIconLoader, InputText), clicks(OnSubtractionClick, OnAddClick));

void PanelBagSelectedExchangeItem::InitPanel(int32_t goodsId, int32_t count, std::function<void()> changed)
{
    _itemId = goodsId;
    // Stored before the base set-up, because OnNumberChanged calls it without testing for an empty
    // function.
    _changed = std::move(changed);
    GoodsOperateBase::InitPanel(goodsId, count, 0, 0, false);
}
