#include "client/events/draw/PanelRandomdrawItem.h"

#include "client/ui/goods/GoodsManager.h"
#include "client/ui/goods/PanelPartGoods.h"
#include "client/ui/panels/SkeinManager.h"

#include <fmt/format.h>

PANEL(PanelRandomdrawItem, nodes(GGoodsLoader, GItemNameText, GLeftCountText), clicks(),
      controllers(goodsNum_color, rank));

void PanelRandomdrawItem::SetData(const RandomGoods& prize, int32_t leftCount)
{
    SkeinManager::CreateGLoaderObject<PanelPartGoods>(GGoodsLoader)->SetData(prize.goodsId, prize.goodsNum);
    const Goods* goods = GoodsManager::GetGoods(prize.goodsId);
    GItemNameText->SetText(goods ? goods->name() : "");
    GLeftCountText->SetText(fmt::format("{}/{}", leftCount, prize.num));
    SetPage("goodsNum_color", leftCount > 0 ? "left" : "gone");
    SetPage("rank", prize.type > 0);
}
