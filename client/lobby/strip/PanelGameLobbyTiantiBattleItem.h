#pragma once

#include "client/lobby/strip/SeasonBattleItem.h"

// The button for the ladder. It also tells when the next season begins.
class PanelGameLobbyTiantiBattleItem : public SeasonBattleItem {
protected:
    void UpdateView() override;
};
