/*
 * Declares a row of the final ranking, which keeps a shared record of the alliance and the
 * battlefield id that its cup depends on until UpdateView draws them.
 */
#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/lobby/tournament.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/Text.h"

class PanelTournamentFinalsRankItem : public SkeinPanel {
public:
    Ref<ui::Text> GRankText, GGangNameText, GCupText;
    Ref<ui::Loader> GGangLoader;

    void SetData(const Shared<TournamentGangScoreRankInfo>& info, int32_t battleId);

protected:
    void UpdateView() override;

private:
    Shared<TournamentGangScoreRankInfo> _info;
    int32_t _battleId = 0;
};
