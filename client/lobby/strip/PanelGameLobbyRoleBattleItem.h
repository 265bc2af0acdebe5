#pragma once

#include "client/lobby/strip/PanelGameLobbyBattleStateData.h"
#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Text.h"

// The button for personal battles: the battle that the role has there, how it stands, and what a tap does. The other
// battle buttons are of this kind too.
class PanelGameLobbyRoleBattleItem : public SkeinPanel {
public:
    Ref<ui::Text> Time1, Time2, BattleName, BattleId;

    void SetData(const Shared<PanelGameLobbyBattleStateData>& data);

protected:
    void UpdateView() override;

    Shared<PanelGameLobbyBattleStateData> _data;

private:
    void ShowTimes();
};
