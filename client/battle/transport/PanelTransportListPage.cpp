/*
 * Shows the sent or the received transport lines of a city, out of one server reply that both
 * pages share. SetData stores the window, the reply and the direction; UpdateView picks the
 * matching list and fills one row per line. Rows report taps through callbacks: a deletion is
 * confirmed, sent and followed by a new request for the lines, while details open in a popup.
 */
#include "client/battle/transport/PanelTransportListPage.h"

#include "client/battle/transport/PanelTransportListPageItem.h"
#include "client/battle/transport/PanelTransportMain.h"
#include "client/battle/transport/PanelTransportRecordDetail.h"
#include "client/core/texts/Localization.h"
#include "client/ui/boxes/OkOrNo.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/panels/UIManager.h"

PANEL(PanelTransportListPage, nodes(GItemList, GCityNameText, GMyTransportText, GPromptLabel), clicks(),
      controllers(state, isSend));

void PanelTransportListPage::SetData(const Ref<PanelTransportMain>& csMain, const Shared<TransportListRes::Data>& lines,
                                     bool sends)
{
    _csMain = csMain;
    _listData = lines;
    _isSend = sends;
    SkeinPanel::SetData();
}

void PanelTransportListPage::UpdateView()
{
    enum { Lines, Locked, Empty };
    // Page 0 is for sent lines, page 1 for received ones.
    SetPage("isSend", !_isSend);
    GCityNameText->SetText(_listData->cityName());
    GMyTransportText->Fill({_listData->currTransLines, _listData->maxTransLines});
    const auto& lines = _isSend ? _listData->sendList : _listData->receiveList;
    // A lock outranks an empty list: with a nonzero code the page is Locked whatever the lists
    // hold, and the return below leaves the rows untouched.
    SetPage("state", _listData->code != 0 ? Locked : lines.empty() ? Empty : Lines);
    if (_listData->code != 0)
        return GPromptLabel->SetText(
            ui::Format(Localization::Get("PanelTransportList_Nodate"), {PanelTransportMain::GetValueLimit()}));
    GPromptLabel->SetText(Localization::Get("TRANS_NO_LINE"));
    SkeinTools::SetGListData<PanelTransportListPageItem>(
        GItemList, lines, [this](auto& item, const Shared<TransportListItemInfo>& line, int32_t index) {
            item.SetData(
                line, index + 1, _isSend, [this](const MapObjId& id) { OnDelete(id); },
                [this](const MapObjId& id) { OnDetail(id); });
        });
}

void PanelTransportListPage::OnDelete(const MapObjId& line)
{
    // The answer holds the window and the line itself, so it doesn't depend on what this page
    // shows by then.
    Confirm(
        _csMain.Get(), "WARNING", Localization::Get("TRANSPORT_LIST_CONFIRM_DELETE"),
        [window = _csMain, line] {
            // The deletion goes out first, so that the lines asked for next can already lack this
            // one.
            SocketWorker::Instance()->SendProtocol<TransListItemDelReq>(
                {.tradeCenterId = window->City(), .lineId = line});
            window->RequestLines();
        },
        OkOrNo);
}

void PanelTransportListPage::OnDetail(const MapObjId& line)
{
    UIManager::Instance()->AddPopupPanel<PanelTransportRecordDetail>()->SetData(_csMain->City(), line);
}
