#pragma once

#include "client/battle/techs/BattleTechs.h"
#include "client/battle/techs/PanelBattleTreeLayerItem.h"
#include "client/technology/trees/TechLayer.h"

// A layer of a tree of the battlefield.
class PanelBattleTreeLayer : public TechLayer {
public:
    using Techs = std::vector<const BattleTechTreesInfo*>;
    void SetData(int32_t index, Techs techs, const BattleTechs& data, TechItem::Clicked clicked);

    // What is lacking for a layer; empty for nothing.
    static std::string ConditionOf(const BattleTechs::Unlock& unlock, int32_t layer);

protected:
    void UpdateView() override;

private:
    int32_t _index = 1;
    Techs _itemDataList;
    const BattleTechs* _data = nullptr;
    TechItem::Clicked _onSelectedCallback;
};
