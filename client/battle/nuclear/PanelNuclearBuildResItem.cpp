#include "client/battle/nuclear/PanelNuclearBuildResItem.h"

#include "client/core/texts/Localization.h"
#include "client/ui/goods/GoodsManager.h"
#include "client/ui/panels/ShowIcon.h"
#include "config/tables/goods.h"
#include "toolkit/design/Format.h"

PANEL(PanelNuclearBuildResItem, nodes(GGoodsName, GProcessValue, GGoodsIcon));

void PanelNuclearBuildResItem::SetData(int32_t goodsId, int64_t collected, int64_t needed)
{
    const Goods* goods = GoodsManager::GetGoods(goodsId);
    GGoodsName->SetText(
        ui::Format(Localization::Get("BATTLE_NUCLEAR_BUILD_RESOURCE_GOODSNAME"), {goods ? goods->name() : "??"}));
    ShowIcon(GGoodsIcon, goods ? goods->icon() : "");
    // Reaching the need is enough for the second text: 99 of 100 takes the first, 100 of 100 the
    // one ending in MAX.
    GProcessValue->SetText(Localization::Rich(collected < needed ? "BATTLE_NUCLEAR_BUILD_RESOURCE_VALUE"
                                                                 : "BATTLE_NUCLEAR_BUILD_RESOURCE_VALUE_MAX",
                                              {collected, needed}));
}
