#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/RichText.h"

// Asks before something is paid in crystals, and tells how many the player lacks.
class PanelConsumeCrystalDialog : public SkeinPanel {
public:
    Ref<ui::RichText> GContentText;
    Ref<ui::Text> GCostText;
    Ref<ui::Text> GScoreCostText, GTargetCostText; // what is exchanged, and for what
    void OnConfirmClick(ui::Event& event);
    void OnCancelClick(ui::Event&) { Close(); }

    void SetData(const ui::Argument& content, int32_t cost, std::function<void()> confirm);

protected:
    void UpdateView() override;

private:
    ui::Marked _content;
    int32_t _cost = 0;
    std::function<void()> _actionConfirm;
};
