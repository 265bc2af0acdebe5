/*
 * Fills two lists behind one pair of tabs: the ranking of enemy alliances and the log of their
 * deeds. Each has its own request, and the answers may come in either order, so each handler
 * replaces just its own vector and then calls UpdateAfterProtocol. The log takes one step more, as
 * it waits for the texts of its battlefields' maps.
 */
#include "client/chat/messages/PanelGangEnemyMain.h"

#include "client/chat/messages/PanelEnemyLogItem.h"
#include "client/chat/messages/PanelGangEnemyItem.h"
#include "client/chat/messages/PanelPushMessages.h"
#include "client/core/ConfigSets.h"
#include "client/core/texts/Localization.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/battlefield.h"
#include "config/tables/settings.h"

#include <map>

PANEL(PanelGangEnemyMain, nodes(GTabCom, GEnemyList, GEnemyLogList), clicks(), controllers(tabType, Tips));

void PanelGangEnemyMain::OnEnable()
{
    // A later opening starts at the first tab again; the test leaves GTabCom untouched while
    // IsStart() is false.
    if (IsStart()) GTabCom->GetController("tab")->SetSelectedIndex(0);
    SetProtocol();
    SetData();
}

// What is known already shows meanwhile.
void PanelGangEnemyMain::SendProtocol()
{
    AskQuietly<LobbyEnemyRanklistReq, LobbyEnemyRanklistRep>(this, {}, &PanelGangEnemyMain::OnRecvGangEnemyListRes);
    AskQuietly<LobbyPushInfoReq, LobbyPushInfoRep>(this, {}, &PanelGangEnemyMain::OnRecvEnemyLogsRes);
}

void PanelGangEnemyMain::Start()
{
    // Changing tabs redraws from what is held and asks for nothing.
    GTabCom->GetController("tab")->onChange.Add(this, [this](ui::Event&) { TryUpdateView(); });
    SetStart();
}

void PanelGangEnemyMain::OnRecvGangEnemyListRes(const LobbyEnemyRanklistRep::Data& reply)
{
    // A std::map iterates by ascending key, so the list is in rank order whatever order the reply
    // had. Rows then number themselves by position: ranks 2, 5 and 9 show as 1, 2 and 3.
    std::map<int32_t, Shared<EnemyRankListBean>> byRank;
    for (const auto& [rank, gang] : reply.gangRankListMap)
        byRank[rank] = gang;
    _gangEnemyList.clear();
    for (const auto& [rank, gang] : byRank)
        _gangEnemyList.push_back(gang);
    UpdateAfterProtocol();
}

// Their deeds name places and people in the words of the map.
void PanelGangEnemyMain::OnRecvEnemyLogsRes(const LobbyPushInfoRep::Data& reply)
{
    std::vector<Shared<LobbyPushInfo>> deeds;
    std::vector<const Battlefield*> battlefields;
    for (const auto& message : reply.lobbyPushInfoList) {
        const PushSwitch* kind = Config<TPushSwitch>().Get(message->type);
        // Messages of an unknown kind or of another group are left out.
        if (!kind || kind->sysMail != static_cast<int32_t>(PushMsgGroup::GangEnemy)) continue;
        deeds.push_back(message);
        // A deed whose battlefield isn't in the table is still listed; there is just no map to
        // load for it.
        if (const Battlefield* battlefield = Config<TBattlefield>().Get(message->battleId))
            battlefields.push_back(battlefield);
    }
    // The old log stays until the maps are loaded. The deeds travel in the callback as a copy, and
    // the page may be gone by then, hence the test of its Ref.
    Localization::Instance()->LoadMaps(std::move(battlefields), [page = Ref(this), deeds] {
        if (!page) return;
        page->_enemyLogList = deeds;
        page->UpdateAfterProtocol();
    });
}

void PanelGangEnemyMain::UpdateView()
{
    const bool isLog = GTabCom->GetController("tab")->GetSelectedIndex() == 1;
    SetPage("tabType", isLog);
    const bool isEmpty = isLog ? _enemyLogList.empty() : _gangEnemyList.empty();
    // The hint follows the open tab: an empty log gives "noLog" even when there are enemies in the
    // ranking.
    SetPage("Tips", !isEmpty ? "some" : isLog ? "noLog" : "noEnemy");
    // Both lists are filled whichever tab is open, so the hidden one is up to date as well.
    SkeinTools::SetGListData<PanelGangEnemyItem>(
        GEnemyList, _gangEnemyList,
        [](PanelGangEnemyItem& item, const auto& gang, int32_t index) { item.SetData(index, gang); });
    SkeinTools::SetGListData<PanelEnemyLogItem>(
        GEnemyLogList, _enemyLogList, [](PanelEnemyLogItem& item, const auto& log, int32_t) { item.SetData(log); });
}
