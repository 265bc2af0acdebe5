/*
 * Draws one layer of a tree as a grid of technologies. UpdateView sets the title and the lock,
 * then walks the grid row by row and looks each place up in the table with GetTreeInfo. The layer
 * index counts from 0, while the table and the text keys count from 1, hence the additions of 1.
 */
#include "client/technology/trees/PanelTreeLayer.h"

#include "client/core/ConfigSets.h"
#include "client/core/texts/Localization.h"
#include "client/technology/trees/TechTrees.h"
#include "client/ui/panels/SkeinManager.h"
#include "config/tables/tech.h"
#include "toolkit/design/Format.h"

#include <algorithm>

PANEL(PanelTreeLayer, nodes(GLayerText, GConditionText, GItemList), clicks(), controllers(Contro_IsLocked));

void PanelTreeLayer::SetData(int32_t index, ETechTreeType tree, const TechTrees& trees, TechItem::Clicked clicked)
{
    _index = index;
    _tree = tree;
    _data = &trees;
    _onSelectedCallback = std::move(clicked);
    SkeinPanel::SetData();
}

const TechTreesInfo* PanelTreeLayer::GetTreeInfo(ETechTreeType tree, int32_t layer, int32_t row, int32_t column)
{
    // Searches the whole table and takes the first match, so a place should be given to one
    // technology per tree.
    const auto& all = Config<TTechTreesInfo>()._data;
    const auto tech = std::ranges::find_if(all, [&](const TechTreesInfo& each) {
        return each.type == static_cast<int32_t>(tree) && each.branch == layer && each.vertical == row &&
               each.order == column;
    });
    return tech == all.end() ? nullptr : &*tech;
}

// As many as the largest tree has there.
int32_t PanelTreeLayer::GetRow(int32_t layer)
{
    // Stays 0 for a layer without technologies, and the grid is then empty.
    int32_t rows = 0;
    for (const TechTreesInfo& tech : Config<TTechTreesInfo>()._data)
        if (tech.branch == layer) rows = std::max(rows, tech.vertical);
    return rows;
}

void PanelTreeLayer::UpdateView()
{
    // Points needed in the tree for each layer, by index; the index must be from 0 to 3.
    static constexpr int32_t thresholds[] = {0, 30, 60, 90};
    const std::string key = "PanelTechTreeNewMain_Tree" + std::to_string(_index + 1);
    GLayerText->SetText(Localization::Get(key + "Name"));
    GConditionText->SetText(_index == 0 ? ""
                                        : ui::Format(Localization::Get(key + "NeedPoint"),
                                                     {Localization::Get("PanelTechTreeNewLab_" + NameOf(_tree))}));
    // Reaching the threshold opens the layer: at index 2, 59 points leave it locked and 60 open
    // it.
    SetPage("Contro_IsLocked", _data->PointsOf(_tree) < thresholds[_index]);
    // Takes back the items of the last draw, which would otherwise stand before the new ones.
    ReturnItems();
    for (int32_t row = 1; row <= GetRow(_index + 1); row++)
        for (int32_t column = 1; column <= GItemList->GetFlow().columns; column++) {
            const TechTreesInfo* tech = GetTreeInfo(_tree, _index + 1, row, column);
            if (!tech) {
                // The list fills its cells in order, so an empty place needs a filler or the
                // technologies behind it would move up.
                GItemList->AddItem("ui://科研/PanelTreeLayerGap");
                continue;
            }
            const auto item = SkeinManager::GListAddItemFromPool<PanelTreeLayerItem>(GItemList);
            item->SetData(*tech, *_data, _onSelectedCallback);
            // Items have to be kept to be reached again later; the gaps have no state and are left
            // out.
            Keep(item);
        }
}
