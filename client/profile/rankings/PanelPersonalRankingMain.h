#pragma once

#include "client/profile/rankings/PanelPersonalRankingItem.h"
#include "client/profile/rankings/RankingPage.h"
#include "protocol/messages/lobby/ranklist.h"

// All players by their battle score, and the player's own place.
class PanelPersonalRankingMain : public RankingPage<RoleRankListBean, PanelPersonalRankingItem> {
protected:
    void Request() override;
};
