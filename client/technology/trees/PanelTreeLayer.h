#pragma once

#include "client/technology/trees/ETechTreeType.h"
#include "client/technology/trees/PanelTreeLayerItem.h"
#include "client/technology/trees/TechLayer.h"

// A layer of a tree of the lobby: a grid of technologies.
class PanelTreeLayer : public TechLayer {
public:
    // Layers count from 0.
    void SetData(int32_t index, ETechTreeType tree, const TechTrees& trees, TechItem::Clicked clicked);

    // The one at a place, counted from 1, or none.
    static const TechTreesInfo* GetTreeInfo(ETechTreeType tree, int32_t layer, int32_t row, int32_t column);

protected:
    void UpdateView() override;

private:
    static int32_t GetRow(int32_t layer);

    int32_t _index = 0;
    ETechTreeType _tree = ETechTreeType::Airman;
    const TechTrees* _data = nullptr;
    TechItem::Clicked _onSelectedCallback;
};
