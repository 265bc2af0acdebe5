/*
 * Keeps the last reply of a season's player ranking, which the view is drawn from.
 */
#pragma once

#include "client/profile/rankings/Places.h"
#include "client/profile/seasons/SeasonRanking.h"
#include "protocol/messages/lobby/ranklist.h"

// The players of a season.
class PanelSeasonRoleRank : public SeasonRanking {
public:
    void OnBtnInfo(ui::Event& event);

protected:
    void RequestSeason(int32_t season) override;
    void UpdateView() override;

private:
    void OnLobbyRoleRanklistRep(const LobbyRoleRanklistRep::Data& reply);

    Places<RoleRankListBean> _places;
    // Counts from 1; below that the player has no place and _selfRankInfo is not read.
    int32_t _selfRankPosition = 0;
    Shared<RoleRankListBean> _selfRankInfo;
};
