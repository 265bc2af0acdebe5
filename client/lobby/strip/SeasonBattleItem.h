#pragma once

#include "client/lobby/strip/PanelGameLobbyRoleBattleItem.h"
#include "toolkit/widgets/Button.h"

// A battle button that also tells of its season.
class SeasonBattleItem : public PanelGameLobbyRoleBattleItem {
public:
    Ref<ui::Text> State;
    Ref<ui::Button> Tip;
    void OnTipClick(ui::Event& event) { event.Stop(); }

protected:
    // How long it is until `next`, in the words of `text`. The tip says why nobody can fight; none while one can.
    void ShowSeason(int64_t next, const char* text, const char* tip);
};
