#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/lobby/push.h"
#include "protocol/messages/lobby/ranklist.h"
#include "toolkit/widgets/List.h"

#include <optional>

// Who fights the player's alliance most, and what these enemies have done: a page of the message centre.
class PanelGangEnemyMain : public SkeinPanel {
public:
    Ref<ui::Container> GTabCom;
    Ref<ui::List> GEnemyList, GEnemyLogList;

protected:
    void OnEnable() override;
    void Start() override;
    void UpdateView() override;

private:
    void OnRecvGangEnemyListRes(const LobbyEnemyRanklistRep::Data& reply);
    void OnRecvEnemyLogsRes(const LobbyPushInfoRep::Data& reply);

    using Gangs = std::vector<Shared<EnemyRankListBean>>;
    using Logs = std::vector<Shared<LobbyPushInfo>>;
    // None before the lobby has told.
    std::optional<Gangs> _gangEnemyList;
    std::optional<Logs> _enemyLogList;
};
