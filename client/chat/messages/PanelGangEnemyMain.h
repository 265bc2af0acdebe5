#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/lobby/push.h"
#include "protocol/messages/lobby/ranklist.h"
#include "toolkit/widgets/List.h"

// Who fights the player's alliance most, and what these enemies have done: a page of the message centre.
class PanelGangEnemyMain : public SkeinPanel {
public:
    Ref<ui::Container> GTabCom;
    Ref<ui::List> GEnemyList, GEnemyLogList;

protected:
    void OnEnable() override;
    void Start() override;
    void SendProtocol() override;
    void UpdateView() override;

private:
    void OnRecvGangEnemyListRes(const LobbyEnemyRanklistRep::Data& reply);
    void OnRecvEnemyLogsRes(const LobbyPushInfoRep::Data& reply);

    std::vector<Shared<EnemyRankListBean>> _gangEnemyList;
    std::vector<Shared<LobbyPushInfo>> _enemyLogList;
};
