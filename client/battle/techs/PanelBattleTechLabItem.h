#pragma once

#include "client/battle/techs/BattleTechs.h"
#include "client/technology/trees/LabItem.h"

// A laboratory of the battlefield.
class PanelBattleTechLabItem : public LabItem {
public:
    void OnFinishedClick(ui::Event&) { OfferFinish(Ref(this), *_data, _data->GetLab(_index).tech); }
    void OnPurchaseClick(ui::Event& event);

    // Counted from 0. The callback comes when the time of its research is over.
    void SetData(int32_t index, const BattleTechs& techs, std::function<void()> researchFinished);

    // Asks whether a research shall end now, for crystals.
    static void OfferFinish(Ref<Component> window, const BattleTechs& techs, int32_t tech);

protected:
    void UpdateView() override;

private:
    int32_t _index = 0;
    const BattleTechs* _data = nullptr;
    std::function<void()> _onResearchFinishedCallback;
};
