#pragma once

#include "client/ui/SkeinPanel.h"
#include "protocol/messages/lobby/tournament.h"
#include "toolkit/Loader.h"
#include "toolkit/Text.h"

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
