#pragma once

#include "client/technology/trees/LabItem.h"
#include "client/technology/trees/TechTrees.h"

// A laboratory of the lobby.
class PanelLabItem : public LabItem {
public:
    void OnFinishedClick(ui::Event& event);
    void OnPurchaseClick(ui::Event& event);

    // The callback comes when the time of its research is over.
    void SetData(int32_t index, const TechTrees& trees, std::function<void(int32_t tech)> researchFinished);

    // Asks whether a research shall end now: for free time, or for the diamonds that so many milliseconds cost.
    static void OfferQuickFinish(Ref<Component> window, const TechTrees& trees, const TechTrees::Lab& lab,
                                 int64_t paid);

protected:
    void UpdateView() override;

private:
    int32_t _index = 0;
    const TechTrees* _treeData = nullptr;
    std::function<void(int32_t)> _onResearchFinishedCallback;
};
