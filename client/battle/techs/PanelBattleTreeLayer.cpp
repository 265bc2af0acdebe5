/*
 * Draws one layer of a tree: its title, what it still lacks, and an item for each technology. A
 * lacking player level locks the layer without a text of its own, while too few researches in the
 * layer before lock it with the text from ConditionOf, which the main window uses for its details
 * too.
 */
#include "client/battle/techs/PanelBattleTreeLayer.h"

#include "client/core/texts/Localization.h"
#include "client/session/player/PlayerManager.h"
#include "client/ui/panels/SkeinManager.h"
#include "config/tables/tech.h"
#include "toolkit/design/Format.h"

PANEL(PanelBattleTreeLayer, nodes(GLayerText, GConditionText, GItemList), clicks(), controllers(Contro_IsLocked));

void PanelBattleTreeLayer::SetData(int32_t index, Techs techs, const BattleTechs& data, TechItem::Clicked clicked)
{
    _index = index;
    _itemDataList = std::move(techs);
    _data = &data;
    _onSelectedCallback = std::move(clicked);
    SkeinPanel::SetData();
}

std::string PanelBattleTreeLayer::ConditionOf(const BattleTechs::Unlock& unlock, int32_t layer)
{
    if (unlock.IsEnough()) return "";
    // Layer 3 with 4 of 5 researched fills 4 and 5 into the text
    // "PanelBattlefieldTechMain_Tree3Unlock".
    return ui::Format(Localization::Get("PanelBattlefieldTechMain_Tree" + std::to_string(layer) + "Unlock"),
                      {unlock.num, unlock.maxNum});
}

void PanelBattleTreeLayer::UpdateView()
{
    // Each of its technologies names the level that the player lacks.
    const bool isLevelLacking = PlayerManager::MainPlayer()._level < _itemDataList.front()->roleLevel;
    // front() needs at least one technology, which ShowLayers ensures; its level stands for the
    // whole layer.
    const std::string condition = isLevelLacking ? "" : ConditionOf(_data->UnlockOf(_index), _index);
    GLayerText->SetText(Localization::Get("PanelBattlefieldTechMain_Tree" + std::to_string(_index)));
    GConditionText->SetText(condition);
    SetPage("Contro_IsLocked", isLevelLacking || !condition.empty());
    // The items of the last drawing go back first, or the new ones would be added behind them.
    ReturnItems();
    for (const BattleTechTreesInfo* tech : _itemDataList) {
        const auto item = SkeinManager::GListAddItemFromPool<PanelBattleTreeLayerItem>(GItemList);
        item->SetData(*tech, *_data, _onSelectedCallback);
        Keep(item);
    }
}
