#pragma once

#include "client/names.h"
#include "engine/object/Component.h"
#include "protocol/messages/lobby/ranklist.h"

// What has happened to a player's places while he was away: he is told when he comes to the lobby, whose screen has
// this.
class RankingNews : public Component {
protected:
    void Start() override;

private:
    Routine TellInLobby();
    void CheckShowSeasonPop();
    void OnLobbyNoobRankChangeRep(const LobbyNoobRankChangeRep::Data& change);
    void OnLobbySeasonEndRankRep(const LobbySeasonEndRankRep::Data& reached);

    int32_t _seasonEndPoppId = 0;
};
