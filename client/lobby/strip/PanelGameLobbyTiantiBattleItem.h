#pragma once

#include "client/lobby/strip/PanelGameLobbyRoleBattleItem.h"
#include "toolkit/widgets/Text.h"

// The button for the ladder. It also tells when the next season begins.
class PanelGameLobbyTiantiBattleItem : public PanelGameLobbyRoleBattleItem {
public:
    Ref<ui::Text> State;

protected:
    void UpdateView() override;
};
