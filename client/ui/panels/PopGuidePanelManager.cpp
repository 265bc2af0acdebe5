#include "client/ui/panels/PopGuidePanelManager.h"

#include "client/core/GameSwitches.h"
#include "client/core/Session.h"
#include "client/ui/panels/UIManager.h"
#include "client/ui/panels/Waiting.h"
#include "engine/Clock.h"
#include "toolkit/stage/Touch.h"

Ref<PopGuidePanelManager> PopGuidePanelManager::Instance()
{
    static Ref<PopGuidePanelManager> instance;
    return GameUtils::AddManager(instance);
}

void PopGuidePanelManager::Add(Queue& queue, int order, Ref<Object> panel)
{
    if (GameUtils::Switch("PopGuidePanelManagerDisable", false)) return;
    panel->SetActive(false);
    queue.emplace(order, panel);
    _showing.Stop();
    _showing = StartRoutine(ShowInOrder());
}

bool PopGuidePanelManager::IsScreenFree() const
{
    const Ref<UIManager> manager = UIManager::Instance();
    return !manager->IsShowBg() && !manager->IsShowGuidePanel() && !_scene && _order.expired();
}

bool PopGuidePanelManager::MayInterrupt() const
{
    return IsScreenFree() && (!Session::Battle || IsPlayerResting());
}

// Whoever waits, watches a scene or reads a window goes on right behind it, also when no tap has ended it.
void PopGuidePanelManager::Update()
{
    const int before = std::exchange(_touches, ui::Touch::Count());
    const bool isBusy = before != _touches || !IsScreenFree() || Waiting::IsAny() || UIManager::Instance()->Popuping();
    _rested = isBusy ? 0 : _rested + Clock::FrameTime();
}

// Others may be handed over in the same moment and go first.
Routine PopGuidePanelManager::ShowInOrder()
{
    co_await Frames(3);
    while (!_lobbyPopPanels.empty() || !_battlePopPanels.empty()) {
        co_await Until([this] { return IsScreenFree(); });
        for (Queue* queue : {&_lobbyPopPanels, &_battlePopPanels}) {
            if (queue->empty()) continue;
            const auto first = queue->begin();
            if (first->second)
                first->second->SetActive(true);
            else
                queue->erase(first);
        }
        co_await NextFrame();
    }
}
