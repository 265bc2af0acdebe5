#pragma once

#include "client/lobby/strip/PanelGameLobbyRoleBattleItem.h"
#include "toolkit/widgets/Text.h"

// The button for the war of the alliances. It also tells how their league stands.
class PanelGameLobbyGangBattleStateItem : public PanelGameLobbyRoleBattleItem {
public:
    Ref<ui::Text> State;

protected:
    void UpdateView() override;

private:
    void UpdateSeasonInfo();
};
