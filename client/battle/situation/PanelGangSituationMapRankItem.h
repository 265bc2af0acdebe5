#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/ls/situation.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/ProgressBar.h"
#include "toolkit/widgets/Text.h"

// An alliance of the battlefield: its score, and its colour on the map.
class PanelGangSituationMapRankItem : public SkeinPanel {
public:
    Ref<ui::Text> GRankText, GGangNameText, GScoreText;
    Ref<ui::Loader> GGangFlag;
    Ref<ui::ProgressBar> GGangProgress;

    // The rank counts from 1.
    void SetData(int32_t rank, int32_t highestScore, Colour colour, const GangSituationMapBean& gang);
};
