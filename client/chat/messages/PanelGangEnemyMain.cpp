#include "client/chat/messages/PanelGangEnemyMain.h"

#include "client/chat/messages/PanelEnemyLogItem.h"
#include "client/chat/messages/PanelGangEnemyItem.h"
#include "client/chat/messages/PanelPushMessages.h"
#include "client/core/ConfigSets.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/settings.h"

#include <map>

PANEL(PanelGangEnemyMain, nodes(GTabCom, GEnemyList, GEnemyLogList), clicks(), controllers(tabType, Tips));

void PanelGangEnemyMain::OnEnable()
{
    Ask<LobbyEnemyRanklistReq, LobbyEnemyRanklistRep>(this, {}, &PanelGangEnemyMain::OnRecvGangEnemyListRes);
    Ask<LobbyPushInfoReq, LobbyPushInfoRep>(this, {}, &PanelGangEnemyMain::OnRecvEnemyLogsRes);
}

void PanelGangEnemyMain::Start()
{
    GTabCom->GetController("tab")->onChange.Add(this, [this](ui::Event&) { TryUpdateView(); });
    SetStart();
}

void PanelGangEnemyMain::OnRecvGangEnemyListRes(const LobbyEnemyRanklistRep::Data& reply)
{
    std::map<int32_t, Shared<EnemyRankListBean>> byRank;
    for (const auto& [rank, gang] : reply.gangRankListMap)
        byRank[rank] = gang;
    _gangEnemyList.clear();
    for (const auto& [rank, gang] : byRank)
        _gangEnemyList.push_back(gang);
    SetData();
}

void PanelGangEnemyMain::OnRecvEnemyLogsRes(const LobbyPushInfoRep::Data& reply)
{
    _enemyLogList.clear();
    for (const auto& message : reply.lobbyPushInfoList) {
        const PushSwitch* kind = Config<TPushSwitch>().Get(message->type);
        if (kind && kind->sysMail == static_cast<int32_t>(PushMsgGroup::GangEnemy)) _enemyLogList.push_back(message);
    }
    SetData();
}

void PanelGangEnemyMain::UpdateView()
{
    const bool isLog = GTabCom->GetController("tab")->GetSelectedIndex() == 1;
    SetPage("tabType", isLog);
    SetPage("Tips", isLog ? (_enemyLogList.empty() ? "noLog" : "some") : _gangEnemyList.empty() ? "noEnemy" : "some");
    SkeinTools::SetGListData<PanelGangEnemyItem>(
        GEnemyList, _gangEnemyList,
        [](PanelGangEnemyItem& item, const auto& gang, int32_t index) { item.SetData(index, gang); });
    SkeinTools::SetGListData<PanelEnemyLogItem>(
        GEnemyLogList, _enemyLogList, [](PanelEnemyLogItem& item, const auto& log, int32_t) { item.SetData(log); });
}
