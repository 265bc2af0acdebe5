#pragma once

#include "client/core/Manager.h"

#include <map>
#include <memory>
#include <utility>

// Who comes first when several windows want to open by themselves.
enum class LobbyPopPanelOrder {
    PanelActivityGuide,
    PanelSeasonGuide,
    PanelConditionGiftEnterBtn,
    PanelCadetChangeDialog,
};
enum class BattlePopPanelOrder {
    PanelTechTreeSelectMain,
    PanelConditionGiftEnterBtn,
    PanelBattleLevelUpMain,
    PanelDailyRewardMain,
    PanelSevendaysLoginMain,
};

// Windows that open by themselves wait here for each other, and for the tutorial, the loading screen, scenes and orders
// that need a tap. A feature opens its window as usual and hands it over; it is hidden until its turn comes.
class PopGuidePanelManager : public Component {
public:
    static Ref<PopGuidePanelManager> Instance();

    // A scene lasts for as long as this object.
    void WaitFor(const Ref<Object>& scene) { _scene = scene; }
    // Until this is gone, the player's next tap has its target on the map.
    void WaitForTap(std::weak_ptr<const void> order) { _order = std::move(order); }
    bool IsScreenFree() const;
    // Whoever has just tapped in a battle reaches for the next button, and a window would take that tap.
    bool MayInterrupt() const;
    // He taps nothing just now.
    bool IsPlayerResting() const { return _rested >= Rest; }

    void AddLobbyPopPanel(LobbyPopPanelOrder order, Ref<Object> panel) { Add(_lobbyPopPanels, int(order), panel); }
    void AddBattlePopPanel(BattlePopPanelOrder order, Ref<Object> panel) { Add(_battlePopPanels, int(order), panel); }

protected:
    void Update() override;

private:
    static constexpr float Rest = 2.5f; // seconds in which he could tap, and didn't
    using Queue = std::multimap<int, Ref<Object>>;

    void Add(Queue& queue, int order, Ref<Object> panel);
    Routine ShowInOrder();

    Queue _lobbyPopPanels;
    Queue _battlePopPanels;
    Ref<Object> _scene;
    std::weak_ptr<const void> _order;
    Routine _showing;
    int _touches = 0;
    float _rested = Rest;
};
