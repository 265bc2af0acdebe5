/*
 * Fills one row of a line's load from the entry given with SetData: name, type, unit weight, total
 * count and remaining count.
 */
#include "client/battle/transport/PanelTransportRecordDetailItem.h"

#include "client/ui/goods/CostList.h"

PANEL(PanelTransportRecordDetailItem, nodes(GNameText, GTypeText, GWeightText, GQuanlityText, GRemainingText));

void PanelTransportRecordDetailItem::SetData(const Shared<TransportListItemDetail>& detailInfo)
{
    _detailInfo = detailInfo;
    SkeinPanel::SetData();
}

void PanelTransportRecordDetailItem::UpdateView()
{
    GNameText->SetText(_detailInfo->name());
    GTypeText->SetText(Global::GetGoodsTypeString(_detailInfo->type.value));
    // Weight of a single piece; the total of the list multiplies it by the remaining count.
    GWeightText->SetText(ui::Format("{0:0.##}", {_detailInfo->unitWeight}));
    GQuanlityText->SetText(std::to_string(_detailInfo->totalCount));
    GRemainingText->SetText(std::to_string(_detailInfo->leftCount));
}
