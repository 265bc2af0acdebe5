/*
 * Turns one row of the previews into a list of title items. SetData splits the row's detail text
 * into goods ids, sorts them into officers and other goods, and hands each group to a
 * PanelDrawOfficerPreviewTitleItem. The id of the row is kept, because a click on the
 * probabilities opens PanelProbabilityMain for the same row.
 */
#include "client/officers/draw/PanelDrawOfficerPreviewMain.h"

#include "client/core/ConfigSets.h"
#include "client/officers/draw/PanelDrawOfficerPreviewTitleItem.h"
#include "client/officers/draw/PanelProbabilityMain.h"
#include "client/ui/goods/GoodsManager.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/panels/UIManager.h"
#include "config/tables/Lists.h"
#include "config/tables/activity.h"

#include <algorithm>

PANEL(PanelDrawOfficerPreviewMain, nodes(GItemList), clicks(OnProbabilityClick, OnCloseClick), controllers(isNull));

void PanelDrawOfficerPreviewMain::SetData(int32_t previewId)
{
    _previewId = previewId;
    // The map is ordered by key, so the officers (0) come before the goods (1), and a kind without
    // entries gets no title at all.
    std::map<int32_t, std::vector<int32_t>> groups; // goods, by e_previewType
    if (const auto* preview = Config<TActivityDrawOfficerPreview>().Get(previewId))
        for (const std::string& entry : config::Split(preview->detail(), ';')) {
            const auto parts = config::Split(entry, '|');
            const int32_t id = config::ReadInt(parts[0]).value_or(0);
            if (parts.size() < 2 || !GoodsManager::GetGoods(id)) continue;
            auto& group = groups[GoodsManager::OfficerOf(id) ? officer : goods];
            if (std::ranges::count(group, id) == 0) group.push_back(id);
        }
    // Page 1 is for a filled list and page 0 for an empty one.
    SetPage("isNull", !groups.empty());
    SkeinTools::SetGListData<PanelDrawOfficerPreviewTitleItem>(
        GItemList, groups, [](auto& item, const auto& group, int32_t) { item.SetData(group.first, group.second); });
    SkeinPanel::SetData();
}

void PanelDrawOfficerPreviewMain::OnProbabilityClick(ui::Event&)
{
    UIManager::Instance()->AddPopupPanel<PanelProbabilityMain>()->SetData(_previewId);
}
