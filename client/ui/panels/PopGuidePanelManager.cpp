/*
 * Keeps windows hidden in two queues and shows the first of each while the screen is free. Add
 * sorts a window in and starts the routine afresh; the routine ends when both queues are empty.
 */
#include "client/ui/panels/PopGuidePanelManager.h"

#include "client/core/GameSwitches.h"
#include "client/ui/panels/UIManager.h"

Ref<PopGuidePanelManager> PopGuidePanelManager::Instance()
{
    static Ref<PopGuidePanelManager> instance;
    return GameUtils::AddManager(instance);
}

void PopGuidePanelManager::Add(Queue& queue, int order, Ref<Object> panel)
{
    if (GameUtils::Switch("PopGuidePanelManagerDisable", false)) return;
    panel->SetActive(false);
    // The lowest order goes first; windows of the same order keep the order in which they were
    // added.
    queue.emplace(order, panel);
    // Two routines would otherwise work on the same queues. The new one also waits its three
    // frames again.
    _showing.Stop();
    _showing = StartRoutine(ShowInOrder());
}

bool PopGuidePanelManager::IsScreenFree()
{
    const Ref<UIManager> manager = UIManager::Instance();
    return !manager->IsShowBg() && !manager->IsShowGuidePanel();
}

// Others may be handed over in the same moment and go first.
Routine PopGuidePanelManager::ShowInOrder()
{
    co_await Frames(3);
    while (!_lobbyPopPanels.empty() || !_battlePopPanels.empty()) {
        co_await Until(&IsScreenFree);
        for (Queue* queue : {&_lobbyPopPanels, &_battlePopPanels}) {
            if (queue->empty()) continue;
            // A window stays first, and is activated again in each round, until it is destroyed.
            // Its reference is then empty, the entry goes, and the next window follows a frame
            // later.
            const auto first = queue->begin();
            if (first->second)
                first->second->SetActive(true);
            else
                queue->erase(first);
        }
        co_await NextFrame();
    }
}
