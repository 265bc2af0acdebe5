/*
 * Lists the probabilities of one row of the previews in two groups: the totals and the single
 * goods. Each group is parsed from the row's texts into pairs of title and value, and goes to a
 * PanelProbabilityTitleItem.
 */
#include "client/officers/draw/PanelProbabilityMain.h"

#include "client/core/ConfigSets.h"
#include "client/officers/draw/PanelProbabilityTitleItem.h"
#include "client/ui/goods/GoodsManager.h"
#include "client/ui/panels/SkeinTools.h"
#include "config/tables/Lists.h"
#include "config/tables/activity.h"
#include "config/tables/goods.h"

#include <fmt/format.h>

#include <algorithm>

PANEL(PanelProbabilityMain, nodes(GItemList), clicks(OnCloseClick));

using Lines = std::vector<PanelProbabilityMain::ProbaInfo>;

static Lines TotalOf(const ActivityDrawOfficerPreview& preview)
{
    const auto names = config::Split(preview.totalName(), '|'), values = config::Split(preview.totalVal(), '|');
    Lines lines;
    // Names and values are matched by position, and the shorter list sets the end: three names
    // with two values give two lines.
    for (size_t i = 0; i < std::min(names.size(), values.size()); i++)
        lines.push_back({names[i], values[i]});
    return lines;
}

static Lines DetailOf(const ActivityDrawOfficerPreview& preview)
{
    Lines lines;
    for (const std::string& entry : config::Split(preview.detail(), ';')) {
        const auto parts = config::Split(entry, '|'); // goods, count, probability
        // Entries with fewer than three parts or with unknown goods are left out. For goods named
        // Sword, parts 101, 5 and 2% become the title Sword*5 with the value 2%.
        const Goods* goods = parts.size() < 3 ? nullptr : GoodsManager::GetGoods(config::ReadInt(parts[0]).value_or(0));
        if (goods) lines.push_back({fmt::format("{}*{}", goods->name(), parts[1]), parts[2]});
    }
    return lines;
}

void PanelProbabilityMain::SetData(int32_t previewId)
{
    std::vector<Lines> groups; // by e_probaType
    if (const auto* preview = Config<TActivityDrawOfficerPreview>().Get(previewId))
        groups = {TotalOf(*preview), DetailOf(*preview)};
    SkeinTools::SetGListData<PanelProbabilityTitleItem>(
        GItemList, groups, [](auto& item, const Lines& lines, int32_t type) { item.SetData(type, lines); });
    SkeinPanel::SetData();
}
