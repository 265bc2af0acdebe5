#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/Text.h"

class SeasonPass;
namespace qv {
struct BattlepassReward;
}

// A level of a season's pass with its rewards.
class PanelSeasonRewardItem : public SkeinPanel {
public:
    Ref<ui::Text> GLevelText;
    Ref<ui::Loader> GFreeItemLoader, GNormmalBuyLoader, GEpicBuyLoader;

    void SetData(const BattlepassReward& at, const SeasonPass& pass, std::function<void()> claim);
};
