/*
 * Ties a technology's config row to the battle's research state, so that the item can draw itself
 * anew from both.
 */
#pragma once

#include "client/technology/trees/TechItem.h"

class BattleTechs;
namespace qv {
struct BattleTechTreesInfo;
}

// A technology of the battlefield.
class PanelBattleTreeLayerItem : public TechItem {
public:
    void SetData(const BattleTechTreesInfo& techData, const BattleTechs& techs, Clicked clicked);

protected:
    void UpdateView() override;

private:
    // Both pointers are borrowed and set by SetData before anything is drawn.
    const BattleTechTreesInfo* _techData = nullptr;
    const BattleTechs* _data = nullptr;
};
