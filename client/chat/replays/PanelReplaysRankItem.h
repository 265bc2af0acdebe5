#pragma once

#include "client/chat/replays/Replay.h"
#include "client/ui/panels/SkeinPanel.h"
#include "engine/maths/Colour.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/ProgressBar.h"
#include "toolkit/widgets/Text.h"

// How an alliance stands at the moment that plays.
class PanelReplaysRankItem : public SkeinPanel {
public:
    Ref<ui::Text> GRankText, GGangNameText, GScoreText;
    Ref<ui::Loader> BadgeLoader;
    Ref<ui::ProgressBar> GScoreBar;

    // The place counts from 0; the bar is full at this score.
    void SetData(int32_t rankIndex, int32_t maxScoreRange, const Replay::Gang& gang, Colour colour);

protected:
    void UpdateView() override;

private:
    int32_t _rankIndex = 0, _maxScoreRange = 1;
    Replay::Gang _rankData;
    Colour _colour;
};
