/*
 * Shows the load of one transport line. SetData asks the server first and draws when the reply has
 * arrived, so UpdateView can rely on _data. The total is added up while the rows are filled.
 */
#include "client/battle/transport/PanelTransportRecordDetail.h"

#include "client/battle/transport/PanelTransportListPageItem.h"
#include "client/battle/transport/PanelTransportRecordDetailItem.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/waiting/Ask.h"

PANEL(PanelTransportRecordDetail, nodes(GItemList, GTotalLoadText, GRepeatText), clicks(OnCloseClick),
      controllers(isHaveRecords));

void PanelTransportRecordDetail::SetData(const MapObjId& tradeCenter, const MapObjId& line)
{
    AskQuietly<TransListItemDetailReq, TransportListItemDetailRes>(
        this, {.tradeCenterId = tradeCenter, .lineId = line}, [this](const TransportListItemDetailRes::Data& reply) {
            _data = Share(reply);
            SkeinPanel::SetData();
        });
}

void PanelTransportRecordDetail::UpdateView()
{
    GRepeatText->SetText(PanelTransportListPageItem::RateText(_data->rate));
    // Page 1 is for an empty list, page 0 for one with goods.
    SetPage("isHaveRecords", _data->goodsList.empty());
    double total = 0;
    SkeinTools::SetGListData<PanelTransportRecordDetailItem>(
        GItemList, _data->goodsList, [&total](auto& item, const Shared<TransportListItemDetail>& goods, int32_t) {
            item.SetData(goods);
            // Counts what is left, not the whole load: 10 left at 0.25 and 4 left at 1.5 make 8.5.
            total += static_cast<double>(goods->unitWeight) * goods->leftCount;
        });
    GTotalLoadText->SetText(ui::Format("{0:0.##}", {total}));
}
