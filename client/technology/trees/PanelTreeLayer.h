#pragma once

#include "client/technology/trees/ETechTreeType.h"
#include "client/technology/trees/PanelTreeLayerItem.h"
#include "toolkit/widgets/List.h"

// A layer of a tree: a grid of technologies.
class PanelTreeLayer : public SkeinPanel {
public:
    Ref<ui::Text> GLayerText, GConditionText;
    Ref<ui::List> GItemList;

    // Layers count from 0.
    void SetData(int32_t index, ETechTreeType tree, const TechTrees& trees, PanelTreeLayerItem::Clicked clicked);
    void OnSelected(int32_t tech);
    // After a change of levels.
    void Refresh();

    // The one at a place, counted from 1, or none.
    static const TechTreesInfo* GetTreeInfo(ETechTreeType tree, int32_t layer, int32_t row, int32_t column);

protected:
    void UpdateView() override;

private:
    static int32_t GetRow(int32_t layer);

    int32_t _index = 0;
    ETechTreeType _tree = ETechTreeType::Airman;
    const TechTrees* _data = nullptr;
    PanelTreeLayerItem::Clicked _onSelectedCallback;
    int32_t selected = 0;
    std::vector<Ref<PanelTreeLayerItem>> _csItemList;
};
