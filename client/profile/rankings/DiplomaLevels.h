#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "config/tables/ranking.h"
#include "toolkit/widgets/List.h"

// The levels of newcomers: each covers some places of their ranking and has a reward.
class DiplomaLevels {
public:
    // None, with a warning in the log, when no level covers the place.
    static const DiplomaRankingList* GetDiplomaRankData(int32_t rank);
    // The level above that of a place. None above the first.
    static const DiplomaRankingList* GetNextDiplomaRankData(int32_t rank);
    // How far a place has come from its own level to the next one: 0 to 100.
    static float Progress(int32_t rank, const DiplomaRankingList& level, const DiplomaRankingList& next);

    static void ShowReward(const Ref<ui::List>& list, const DiplomaRankingList& level);
};
