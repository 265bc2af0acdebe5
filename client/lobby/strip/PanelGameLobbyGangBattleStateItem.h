#pragma once

#include "client/lobby/strip/SeasonBattleItem.h"

// The button for the war of the alliances. It also tells how their league stands.
class PanelGameLobbyGangBattleStateItem : public SeasonBattleItem {
protected:
    void UpdateView() override;
};
