#pragma once

#include "client/technology/trees/ETechTreeType.h"
#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Text.h"

#include <functional>

// A tree that the player can choose for the battle, or look at.
class PanelTechTreeSelectItem : public SkeinPanel {
public:
    Ref<ui::Text> TitleText;
    void OnSkipClick(ui::Event& event);

    struct Choice {
        ETechTreeType tree = ETechTreeType::Airman;
        int32_t points = 0;
        bool isGrey = false; // another one is chosen
        bool isSelected = false;
    };
    void SetData(const Choice& choice, std::function<void()> clicked, std::function<void()> skip);

protected:
    void Start() override;
    void UpdateView() override;

private:
    void OnClick(ui::Event&) { _clickCallback(); }

    Choice _choice;
    std::function<void()> _clickCallback, _clickSkipCallback;
};
