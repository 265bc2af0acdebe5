/*
 * Draws one supply offer and runs the given callback when it is tapped. SetData stores the offer,
 * the money at hand and the callback, and UpdateView turns them into name, icon, tooltip and
 * costs; the owner decides what a tap does.
 */
#include "client/battle/production/PanelProduceSupplyItem.h"

#include "client/core/texts/Localization.h"
#include "client/ui/goods/Costs.h"
#include "client/ui/goods/GoodsManager.h"
#include "client/ui/panels/ShowIcon.h"
#include "config/GoodType.h"
#include "config/tables/goods.h"
#include "toolkit/design/Format.h"

PANEL(PanelProduceSupplyItem, nodes(GNameText, GIconLoader, GConsumeList, GDescBtn), controllers(ErrorText_Change));

void PanelProduceSupplyItem::Start()
{
    // Reads the member at the time of the tap, so a callback from a later SetData takes effect
    // without another listener.
    Panel->onClick.Add(this, [this](ui::Event&) { _clickCallback(); });
    GDescBtn->onClick.Add(this, [](ui::Event& event) { event.Stop(); }); // who reads orders nothing
    SetStart();
}

void PanelProduceSupplyItem::SetData(const Shared<SupplyProductItem>& item, int32_t totalMoney,
                                     std::function<void()> click)
{
    _itemData = item;
    _totalMoney = totalMoney;
    _clickCallback = std::move(click);
    SkeinPanel::SetData();
}

void PanelProduceSupplyItem::UpdateView()
{
    // Without a row the name, icon and tooltip get empty texts; the costs still show, as they come
    // from the offer.
    const Goods* row = GoodsManager::GetGoods(_itemData->goodsId);
    GNameText->SetText(ui::Format(Localization::Get("MAKE_SUPPLY_UNIT"), {_itemData->num, row ? row->name() : ""}));
    ShowIcon(GIconLoader, row ? row->icon() : "");
    GDescBtn->SetTooltip(row ? row->explain() : "");
    const std::vector<ConsumeData> costs{{.ConsumeCount = _itemData->costTime},
                                         {GT_MONEY, _itemData->costMoney, _totalMoney}};
    ShowCosts(GConsumeList, costs);
    SetPage("ErrorText_Change", !IsEnough(costs));
}
