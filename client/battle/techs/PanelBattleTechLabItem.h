#pragma once

#include "client/battle/techs/BattleTechs.h"
#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/ProgressBar.h"
#include "toolkit/widgets/Text.h"

#include <functional>

// A laboratory of the battlefield: to be bought, empty, or at work.
class PanelBattleTechLabItem : public SkeinPanel {
public:
    Ref<ui::Loader> GIconLoader;
    Ref<ui::Text> GTimeText;
    Ref<ui::ProgressBar> GTimeBar;
    void OnFinishedClick(ui::Event&) { OfferFinish(*_data, _data->GetLab(_index).tech); }
    void OnPurchaseClick(ui::Event& event);

    // Counted from 0. The callback comes when the time of its research is over.
    void SetData(int32_t index, const BattleTechs& techs, std::function<void()> researchFinished);

    // Asks whether a research shall end now, for crystals.
    static void OfferFinish(const BattleTechs& techs, int32_t tech);

protected:
    void UpdateView() override;

private:
    int32_t _index = 0;
    const BattleTechs* _data = nullptr;
    std::function<void()> _onResearchFinishedCallback;
};
