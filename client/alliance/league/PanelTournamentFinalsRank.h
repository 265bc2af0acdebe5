#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/lobby/tournament.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/Text.h"

// The best alliances of a finished season on one battlefield.
class PanelTournamentFinalsRank : public SkeinPanel {
public:
    Ref<ui::List> GItemList;
    void OnCloseClick(ui::Event&) { Close(); }

    void SetData(int32_t season, int32_t battleId);

protected:
    void UpdateView() override;

private:
    int32_t _battleId = -1;
    Shared<LobbyLeagueMatchHistoryRankRep::Data> _data;
};
