#pragma once

#include "client/ui/panels/OpensWith.h"
#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/lobby/ranklist.h"
#include "toolkit/widgets/List.h"

// The seasons in which a role was ranked, the oldest first.
class PanelSeasonHistory : public SkeinPanel, public OpensWith<int64_t> {
public:
    Ref<ui::List> SeasonList;
    void OnCloseClick(ui::Event&) { Close(); }

    void SetData(int64_t roleId) override;

private:
    void OnLobbyCompetitionRoleRanklistHistoryRep(const LobbyCompetitionRoleRanklistHistoryRep::Data& reply);
};
