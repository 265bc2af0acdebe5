#pragma once

#include "client/profile/rankings/PanelLeagueRankingItem.h"
#include "client/profile/rankings/RankingPage.h"
#include "protocol/messages/lobby/ranklist.h"

// All alliances by their battle score, and the place of the player's own.
class PanelLeagueRankingMain : public RankingPage<GangRankListBean, PanelLeagueRankingItem> {
protected:
    void Request() override;
};
