#pragma once

#include "client/battle/missions/BattleMissionManager.h"
#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/List.h"

// All missions of the battle: how far they are, and what they bring.
class PanelBattleMissions : public SkeinPanel {
public:
    Ref<ui::List> MissionItemList; // one item a group
    void OnCloseClick(ui::Event&) { Close(); }

protected:
    void Start() override;
    void UpdateView() override;
    void OnDestroy() override;

private:
    // False when it has none.
    bool AddGroup(BattleMissionManager::Group group);
};
