/*
 * Shows goods that can be chosen, and hands the stored position to the owner's callback when the
 * panel is clicked.
 */
#include "client/shop/custom/PanelCustomGiftPopGoodsItem.h"

#include "client/ui/goods/PanelPartGoods.h"
#include "client/ui/panels/SkeinManager.h"

PANEL(PanelCustomGiftPopGoodsItem, nodes(GItemLoader), clicks(), controllers(state));

void PanelCustomGiftPopGoodsItem::SetData(int32_t pos, const config::GoodsCount& goods,
                                          std::function<void(int32_t)> tapped)
{
    _pos = pos;
    _goods = goods;
    _tapped = std::move(tapped);
    SkeinPanel::SetData();
}

void PanelCustomGiftPopGoodsItem::Start()
{
    // Reads _tapped and _pos at the click, so a pooled row with new data needs no new handler.
    Panel->onClick.Add(this, [this](ui::Event&) { _tapped(_pos); });
    SetStart();
}

void PanelCustomGiftPopGoodsItem::UpdateView()
{
    SkeinManager::CreateGLoaderObject<PanelPartGoods>(GItemLoader)->SetData(_goods.goodsId, _goods.count, false);
}
