#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Button.h"
#include "toolkit/widgets/Text.h"

#include <functional>

// Tells what a repair costs before it begins, and whether buildings are to be repaired without a question.
class PanelRepairDialog : public SkeinPanel {
public:
    Ref<ui::Text> GDurabilityText, GCostText;
    Ref<ui::Button> GAutoBtn;
    Ref<ui::Node> GTipsBtn;
    void OnRepairClick(ui::Event& event);
    void OnCloseClick(ui::Event& event);

    void SetData(std::function<void()> repair, bool isGang);

protected:
    void UpdateView() override;

private:
    void SaveAndClose();

    std::function<void()> _repairCallback;
    bool _isGang = false;
};
