/*
 * Draws one row of goods and passes its clicks to the callback given in SetData. The values are
 * stored before the base's SetData, since UpdateView reads them.
 */
#include "client/battle/affairs/PanelAffairBuyQueueItem.h"

#include "client/ui/goods/GoodsManager.h"
#include "client/ui/goods/PanelPartGoods.h"
#include "client/ui/panels/SkeinManager.h"

PANEL(PanelAffairBuyQueueItem, nodes(Name, Des, goods), clicks(OnBuyClick, OnUseClick), controllers(IsPay));

void PanelAffairBuyQueueItem::SetData(int32_t goodId, int32_t num, std::function<void()> callback)
{
    _goodId = goodId;
    _num = num;
    _callback = std::move(callback);
    SkeinPanel::SetData();
}

void PanelAffairBuyQueueItem::UpdateView()
{
    // A count of 0 turns the row to its paying page.
    SetPage("IsPay", _num == 0);
    SkeinManager::CreateGLoaderObject<PanelPartGoods>(goods)->SetData(_goodId, _num);
    const Goods* row = GoodsManager::GetGoods(_goodId);
    // Goods without a config row get blank texts.
    Name->SetText(row ? row->name() : "");
    Des->SetText(row ? row->description() : "");
}
