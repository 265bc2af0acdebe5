#pragma once

#include "client/core/Manager.h"

#include <map>

// Who comes first when several windows want to open by themselves.
enum class LobbyPopPanelOrder {
    PanelActivityGuide,
    PanelSeasonGuide,
    PanelConditionGiftEnterBtn,
    PanelCadetChangeDialog,
};
enum class BattlePopPanelOrder {
    PanelTaskComplete,
    PanelTechTreeSelectMain,
    PanelConditionGiftEnterBtn,
    PanelBattleLevelUpMain,
    PanelDailyRewardMain,
    PanelSevendaysLoginMain,
};

// Windows that open by themselves wait here for each other, and for the tutorial and the loading screen. A feature
// opens its window as usual and hands it over; it is hidden until its turn comes.
class PopGuidePanelManager : public Component {
public:
    static Ref<PopGuidePanelManager> Instance();

    // Neither the tutorial nor the loading screen.
    static bool IsScreenFree();

    void AddLobbyPopPanel(LobbyPopPanelOrder order, Ref<Object> panel) { Add(_lobbyPopPanels, int(order), panel); }
    void AddBattlePopPanel(BattlePopPanelOrder order, Ref<Object> panel) { Add(_battlePopPanels, int(order), panel); }

private:
    using Queue = std::multimap<int, Ref<Object>>;

    void Add(Queue& queue, int order, Ref<Object> panel);
    Routine ShowInOrder();

    Queue _lobbyPopPanels;
    Queue _battlePopPanels;
    Routine _showing;
};
