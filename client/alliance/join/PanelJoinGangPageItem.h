/*
 * Declares the row for a lobby alliance, which adds stars and a level to what GangRow shows.
 */
#pragma once

#include "client/alliance/join/GangRow.h"
#include "protocol/messages/lobby/gang_join.h"
#include "toolkit/widgets/List.h"

// An alliance of the lobby.
class PanelJoinGangPageItem : public GangRow {
public:
    Ref<ui::List> ScoreList; // three stars
    Ref<ui::Text> LevelText;

    void SetData(int32_t index, const Shared<LobbyGangRank>& gang);

protected:
    void UpdateView() override;

private:
    Shared<LobbyGangRank> _lobbyGangRankInfo;
};
