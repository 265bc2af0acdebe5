#pragma once

#include "client/ui/SkeinPanel.h"
#include "toolkit/Loader.h"
#include "toolkit/Text.h"

namespace qv {
struct BattlepassReward;
}

// A level of a season's pass with its rewards.
class PanelSeasonRewardItem : public SkeinPanel {
public:
    Ref<ui::Text> GLevelText;
    Ref<ui::Loader> GFreeItemLoader, GNormmalBuyLoader, GEpicBuyLoader;

    enum RewardState { Locked, Claimed, Claimable, None };
    // What the role has of the pass.
    struct Progress {
        int32_t level = 1;
        int32_t buyState = 0;       // EBattlepassBuyState
        int32_t receivedState = -1; // of this level: the highest track whose reward was taken
    };
    // The tracks: 0 for everybody, 1 and 2 for buyers.
    static RewardState GetRewardState(const BattlepassReward& reward, int32_t track, const Progress& progress);
    static bool HasClaimable(const BattlepassReward& reward, const Progress& progress);

    void SetData(const BattlepassReward& reward, const Progress& progress, std::function<void()> claim);
};
