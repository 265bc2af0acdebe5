/*
 * Shows a slot of the bag as free, next in line or filled, and passes the position of its goods
 * back when the player deletes them.
 */
#include "client/shop/custom/PanelCustomGiftPopSlotItem.h"

#include "client/ui/goods/PanelPartGoods.h"
#include "client/ui/panels/SkeinManager.h"

PANEL(PanelCustomGiftPopSlotItem, nodes(GItemLoader), clicks(OnDelClick), controllers(state));

void PanelCustomGiftPopSlotItem::SetData(std::optional<CustomGoodsBean> goods, bool isNext,
                                         std::function<void(int32_t)> deleted)
{
    _customGoodsBean = std::move(goods);
    _isNext = isNext;
    _delCallback = std::move(deleted);
    SkeinPanel::SetData();
}

void PanelCustomGiftPopSlotItem::UpdateView()
{
    enum { Free, Next, Filled };
    // Goods win over _isNext. The enum's values, 0 to 2, are the pages of the controller.
    SetPage("state", _customGoodsBean ? Filled : _isNext ? Next : Free);
    if (_customGoodsBean)
        SkeinManager::CreateGLoaderObject<PanelPartGoods>(GItemLoader)
            ->SetData(_customGoodsBean->goodsId, _customGoodsBean->goodsNum);
}

void PanelCustomGiftPopSlotItem::OnDelClick(ui::Event&)
{
    // A slot without goods has no position to give back, so the click does nothing.
    if (_customGoodsBean) _delCallback(_customGoodsBean->pos);
}
