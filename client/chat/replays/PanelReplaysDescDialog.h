#pragma once

#include "client/ui/SkeinPanel.h"
#include "toolkit/Text.h"

// What colours and signs of a replay mean.
class PanelReplaysDescDialog : public SkeinPanel {
public:
    Ref<ui::Text> GColorDescText, GRedDescText, GOrangeDescText, GGreenDescText, GBlueDescText, GGangRankText,
        GBattleValueText;
    void OnCloseClick(ui::Event&) { Close(); }

protected:
    void Start() override;
};
