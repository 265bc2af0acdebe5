/*
 * Shows the icon, amount and weight of one loaded kind of goods, and runs the given callback when
 * its delete button is clicked.
 */
#include "client/battle/transport/PanelTransportAddItem.h"

#include "client/battle/transport/TransportCargo.h"
#include "client/ui/goods/GoodsManager.h"
#include "client/ui/panels/ShowIcon.h"
#include "config/tables/goods.h"

PANEL(PanelTransportAddItem, nodes(GIconLoader, GValueText, GWeightText), clicks(OnDeleteClick));

void PanelTransportAddItem::SetData(const TransportAddItem& info, std::function<void()> onErase)
{
    _info = info;
    _erase = std::move(onErase);
    SkeinPanel::SetData();
}

void PanelTransportAddItem::UpdateView()
{
    const Goods* goods = GoodsManager::GetGoods(_info.goodsId);
    // Goods without a config entry get an empty icon path, but still show their number and weight.
    ShowIcon(GIconLoader, goods ? goods->icon() : "");
    GValueText->SetText(std::to_string(_info.num));
    GWeightText->SetText(TransportCargo::WeightText(_info));
}

// The list is drawn anew meanwhile.
void PanelTransportAddItem::OnDeleteClick(ui::Event&)
{
    // Runs a copy, because the redraw may set new data on this item and replace _erase during the
    // call.
    const auto answer = _erase;
    answer();
}
