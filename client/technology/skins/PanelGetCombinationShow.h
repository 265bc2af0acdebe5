#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/RichText.h"

// A set of skins that the player has just opened.
class PanelGetCombinationShow : public SkeinPanel {
public:
    Ref<ui::Text> CombinationName;
    Ref<ui::RichText> CombinationEffectDesc;
    void OnCloseClick(ui::Event&) { Close(); }

    void SetData(int32_t combinationId);

protected:
    void UpdateView() override;

private:
    int32_t _combinationId = 0;
};
