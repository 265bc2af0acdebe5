#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/ProgressBar.h"
#include "toolkit/widgets/Text.h"

#include <functional>

class TechTrees;

// A laboratory: to be bought, empty, or at work.
class PanelLabItem : public SkeinPanel {
public:
    Ref<ui::Loader> GIconLoader;
    Ref<ui::Text> GTimeText;
    Ref<ui::ProgressBar> GTimeBar;
    void OnFinishedClick(ui::Event& event);
    void OnPurchaseClick(ui::Event& event);

    // The callback comes when the time of its research is over.
    void SetData(int32_t index, const TechTrees& trees, std::function<void(int32_t tech)> researchFinished);

    // Asks whether a research shall end now, for free time or diamonds.
    static void OfferQuickFinish(const TechTrees& trees, int32_t tech);

protected:
    void UpdateView() override;

private:
    int32_t _index = 0;
    const TechTrees* _treeData = nullptr;
    std::function<void(int32_t)> _onResearchFinishedCallback;
};
