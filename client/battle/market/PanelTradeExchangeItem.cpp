/*
 * Fills one row of the market list with the cost, the ware and its title, and passes a click on to
 * the owner of the list. The row sends no request itself; it hands back the ware it was given.
 */
#include "client/battle/market/PanelTradeExchangeItem.h"

#include "client/core/texts/Localization.h"
#include "client/ui/goods/GoodsManager.h"
#include "client/ui/goods/PanelPartGoods.h"
#include "client/ui/panels/SkeinManager.h"

PANEL(PanelTradeExchangeItem, nodes(GTitleText, GConsumeGoodLoader, GTargetGoodLoader), clicks(OnExchangeClick),
      controllers(Mask_IsShow, Value_IsShow));

void PanelTradeExchangeItem::SetData(const Ware& info, std::function<void(const Ware&)> chosen)
{
    _info = info;
    _clickCallback = std::move(chosen);
    SkeinPanel::SetData();
}

void PanelTradeExchangeItem::UpdateView()
{
    const auto show = [](const Ref<ui::Loader>& loader, int32_t goods, int32_t count) {
        // A loader may yield no part, and then that picture is left out.
        if (const auto part = SkeinManager::CreateGLoaderObject<PanelPartGoods>(loader)) part->SetData(goods, count);
    };
    show(GConsumeGoodLoader, _info->costId, _info->costNumber);
    show(GTargetGoodLoader, _info->goodsId, _info->goodsNumber);
    const Goods* goods = GoodsManager::GetGoods(_info->goodsId);
    // Goods that are not in the tables give a title with an empty name.
    GTitleText->SetText(ui::Format(Localization::Get("TRADE_RANDOM_STORE_ITEM_TITLE"), {goods ? goods->name() : ""}));
    SetPage("Mask_IsShow", _info->wasBought);
    SetPage("Value_IsShow", _info->mark > 0);
}

void PanelTradeExchangeItem::OnExchangeClick(ui::Event&)
{
    _clickCallback(_info);
}
