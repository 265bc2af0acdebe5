/*
 * Declares the tournament row, which holds its own copy of the entry.
 */
#pragma once

#include "client/profile/rankings/RankingItem.h"
#include "protocol/messages/lobby/tournament.h"
#include "toolkit/widgets/Loader.h"

// An alliance in the tournament's ranking.
class PanelTournamentRankItem : public RankingItem {
public:
    Ref<ui::Text> GRankText, GChangeText, GGangNameText, GNameText, GChampionCountText, GTotalCityText, GCupNumText;
    Ref<ui::Loader> GGangFlagLoader;

    void SetData(const TournamentGangScoreRankInfo& gang, int32_t battleId);

protected:
    void UpdateView() override;

private:
    TournamentGangScoreRankInfo _bean;
    // Kept beside the bean because UpdateView needs it to choose the "Cup_Type" page.
    int32_t _battleId = 0;
};
