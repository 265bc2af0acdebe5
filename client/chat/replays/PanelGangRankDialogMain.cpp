/*
 * Shows alliances in a popup list, one row for each record. The order is the caller's, as nothing
 * is sorted here.
 */
#include "client/chat/replays/PanelGangRankDialogMain.h"

#include "client/chat/replays/PanelGangRankDialogItem.h"
#include "client/ui/panels/SkeinTools.h"

PANEL(PanelGangRankDialogMain, nodes(GItemList), clicks(OnCloseClick));

void PanelGangRankDialogMain::SetData(const std::vector<Shared<LogicGangRankInfo>>& gangRankInfoList)
{
    _gangRankInfoList = gangRankInfoList;
    SkeinPanel::SetData();
}

void PanelGangRankDialogMain::UpdateView()
{
    // The row's index isn't used, because the record brings its own rank.
    SkeinTools::SetGListData<PanelGangRankDialogItem>(
        GItemList, _gangRankInfoList,
        [](PanelGangRankDialogItem& item, const auto& gang, int32_t) { item.SetData(gang); });
}
