#pragma once

#include "client/ui/SkeinPanel.h"
#include "toolkit/Button.h"

#include <functional>

// What the player needs less often: it folds out beside the commands.
class PanelBattleFunctionBtn : public SkeinPanel {
public:
    Ref<ui::Button> GTechTreeBtn;
    void OnLaterClick(ui::Event& event);

    void SetData(std::function<void()> close) { _closeCallback = std::move(close); }

protected:
    void Start() override;

private:
    void OnTechTreeFreeTimeChanged();

    std::function<void()> _closeCallback;
};
