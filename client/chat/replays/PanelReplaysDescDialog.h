#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Text.h"

// What colours and signs of a replay mean.
class PanelReplaysDescDialog : public SkeinPanel {
public:
    Ref<ui::Text> GColorDescText, GRedDescText, GOrangeDescText, GGreenDescText, GBlueDescText, GGangRankText,
        GBattleValueText;
    void OnCloseClick(ui::Event&) { Close(); }

protected:
    void Start() override;
};
