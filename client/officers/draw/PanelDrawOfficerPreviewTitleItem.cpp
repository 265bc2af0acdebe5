/*
 * Shows one group of a preview under its title. SetData sorts its own copy of the ids, then fills
 * either the list of officers or that of goods, depending on the type.
 */
#include "client/officers/draw/PanelDrawOfficerPreviewTitleItem.h"

#include "client/core/texts/Localization.h"
#include "client/officers/draw/PanelDrawOfficerPreviewMain.h"
#include "client/officers/draw/PanelPreviewOfficerItem.h"
#include "client/ui/goods/GoodsManager.h"
#include "client/ui/goods/PanelPartGoods.h"
#include "client/ui/panels/SkeinTools.h"
#include "config/tables/officer.h"

#include <algorithm>

PANEL(PanelDrawOfficerPreviewTitleItem, nodes(GTitlLabel, GOfficerItemList, GItemList), controllers(type_show));

void PanelDrawOfficerPreviewTitleItem::SetData(int32_t previewType, std::vector<int32_t> goodsIdList)
{
    // Compares pairs of quality and id, both descending: (5, 12) comes before (5, 9), and that
    // before (4, 30). Each id without an officer must be known to GoodsManager, since its goods
    // are read unchecked.
    std::ranges::sort(goodsIdList, std::greater(), [](int32_t id) {
        const OfficerInfoNew* officer = GoodsManager::OfficerOf(id);
        return officer ? std::pair(officer->qualityAssets, officer->id)
                       : std::pair(GoodsManager::GetGoods(id)->quality, id);
    });
    GTitlLabel->SetText(Localization::Get("DRAW_OFFICER_PREVIEW_TITLE" + std::to_string(previewType)));
    SetPage("type_show", previewType);
    // Both lists are emptied though one is filled, so that a change of type leaves no items of the
    // other kind behind.
    GOfficerItemList->ReturnItems();
    GItemList->ReturnItems();
    // Under this type each id must have an officer, as the result of OfficerOf is dereferenced.
    if (previewType == PanelDrawOfficerPreviewMain::officer)
        SkeinTools::SetGListData<PanelPreviewOfficerItem>(
            GOfficerItemList, goodsIdList,
            [](auto& item, int32_t id, int32_t) { item.SetData(*GoodsManager::OfficerOf(id)); });
    else
        SkeinTools::SetGListData<PanelPartGoods>(GItemList, goodsIdList,
                                                 [](auto& item, int32_t id, int32_t) { item.SetData(id, 0); });
    SkeinPanel::SetData();
}
