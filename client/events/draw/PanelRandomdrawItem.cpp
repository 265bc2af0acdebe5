/*
 * Shows one prize of the pool with its stock: 3 left of 5 reads "3/5".
 */
#include "client/events/draw/PanelRandomdrawItem.h"

#include "client/ui/goods/PanelPartGoods.h"
#include "client/ui/panels/SkeinManager.h"

#include <fmt/format.h>

PANEL(PanelRandomdrawItem, nodes(GGoodsLoader, GLeftCountText), clicks(), controllers(goodsNum_color, rank));

void PanelRandomdrawItem::SetData(const RandomGoods& prize, int32_t leftCount)
{
    SkeinManager::CreateGLoaderObject<PanelPartGoods>(GGoodsLoader)->SetData(prize.goodsId, prize.goodsNum);
    GLeftCountText->SetText(fmt::format("{}/{}", leftCount, prize.num));
    SetPage("goodsNum_color", leftCount > 0 ? "left" : "gone");
    // A type above 0 marks a grand prize, by the same test that the pool uses.
    SetPage("rank", prize.type > 0);
}
