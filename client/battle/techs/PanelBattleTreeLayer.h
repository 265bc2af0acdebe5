#pragma once

#include "client/battle/techs/BattleTechs.h"
#include "client/battle/techs/PanelBattleTreeLayerItem.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/Text.h"

// A layer of a tree of the battlefield.
class PanelBattleTreeLayer : public SkeinPanel {
public:
    Ref<ui::Text> GLayerText, GConditionText;
    Ref<ui::List> GItemList;

    using Techs = std::vector<const BattleTechTreesInfo*>;
    void SetData(int32_t index, Techs techs, const BattleTechs& data, PanelBattleTreeLayerItem::Clicked clicked);
    void OnSelected(int32_t tech);

    // What is lacking for a layer; empty for nothing.
    static std::string ConditionOf(const BattleTechs::Unlock& unlock, int32_t layer);

protected:
    void UpdateView() override;

private:
    int32_t _index = 1;
    Techs _itemDataList;
    const BattleTechs* _data = nullptr;
    PanelBattleTreeLayerItem::Clicked _onSelectedCallback;
    int32_t selected = 0;
    std::vector<Ref<PanelBattleTreeLayerItem>> _csItemList;
};
