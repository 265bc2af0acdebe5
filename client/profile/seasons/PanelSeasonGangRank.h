/*
 * Declares the alliance page of the season ranking, which keeps the last reply so that the view
 * can be drawn from it.
 */
#pragma once

#include "client/profile/rankings/Places.h"
#include "client/profile/seasons/SeasonRanking.h"
#include "protocol/messages/lobby/ranklist.h"

// The alliances of a season.
class PanelSeasonGangRank : public SeasonRanking {
protected:
    void RequestSeason(int32_t season) override;
    void UpdateView() override;

private:
    void OnLobbyGangRanklistRep(const LobbyGangRanklistRep::Data& reply);

    Places<GangRankListBean> _places;
    // Counted from 1. At 0 there is no place, and _selfGangRankInfo is not used.
    int32_t _selfGangRankPosition = 0;
    Shared<GangRankListBean> _selfGangRankInfo;
};
