/*
 * Decides what a player sees first in a battle, driven by two server messages. The role's data
 * leads to one entry report. The city list opens the main screen and then splits: a player with a
 * city may get the tutorial or the situation, one without is led to a starting area. Two flags
 * keep the report and the situation from coming again.
 */
#include "client/session/scenes/BattleOpening.h"

#include "client/core/Session.h"
#include "client/core/network/SocketWorker.h"
#include "client/session/battlefield/BattleScene.h"
#include "client/session/battlefield/BattlefieldSwitches.h"
#include "client/session/battlefield/CurrentBattle.h"
#include "client/session/guide/GuideManager.h"
#include "client/session/player/PlayerManager.h"
#include "client/session/reports/Monitor.h"
#include "client/session/scenes/Game.h"
#include "client/ui/panels/UIManager.h"
#include "config/tables/battlefield.h"
#include "protocol/messages/ls/area.h"

#include <algorithm>

void BattleOpening::Start()
{
    SocketWorker::AddProtListener<SynRoleInfo>(this, &BattleOpening::OnSynRoleInfo);
    SocketWorker::AddProtListener<SynCityList>(this, &BattleOpening::OnSynCityList);
}

static void ReportEntry(const SynRoleInfo::Data& role)
{
    // Gang cities are left out of both sums: a gang city and two others with 2 and 3 entries in
    // terBuildIdSet give 2 cities and 5 districts.
    int32_t cities = 0, districts = 0;
    for (const Shared<CityInfo>& city : role.cities) {
        if (city->id.isGang()) continue;
        cities++;
        districts += static_cast<int32_t>(city->terBuildIdSet.size());
    }
    Monitor::EnterBattle(CurrentBattle::Id(), role.level, cities, districts, role.curArmyNum);
}

void BattleOpening::OnSynRoleInfo(const SynRoleInfo::Data& role)
{
    // The order of the tests matters: the flag is set only once the role is born, so an earlier
    // message doesn't use up the report.
    if (PlayerManager::MainPlayer()._hasBorn && !std::exchange(hasSendToMonitor, true)) ReportEntry(role);
}

static bool IsHeldByPlayer(const Shared<CityAttr>& city)
{
    return !city->id.isGang();
}

void BattleOpening::OnSynCityList(const SynCityList::Data& list)
{
    Game::Instance()->CreateMainUI();
    if (std::ranges::any_of(list.cities, IsHeldByPlayer))
        ShowSituationOnce();
    else
        AskWhereToStart(list.born);
    // Where only neighbours can be attacked, the map shows who they are.
    if (GameUtils::IsShowConnectSnapshot()) BattleScene::Current().RequestCameraViewSet();
}

// The tutorial comes first. Without a step for this battlefield, a beginner sees what it is about.
void BattleOpening::ShowSituationOnce()
{
    if (GuideManager::Instance()->CheckEnterBattleGuide() != 0) return;
    if (PlayerManager::MainPlayer()._level == 1 && std::exchange(_isShowSituation, false))
        BattleScene::Current().ShowSituation();
}

// On a battlefield that is divided into areas.
void BattleOpening::AskWhereToStart(bool born)
{
    const Battlefield* row = CurrentBattle::Row();
    if (!row || !row->areaSwitch) return;
    // The situation is then not shown when the first city appears later.
    _isShowSituation = false;
    const auto& login = Session::RoleData;
    const char* window = born ? "PanelSelectArea" : "PanelEnterSituationMapMain";
    // Here the server is asked for a place without a window, and Game::OnAreaCheckAndJoinRep moves
    // the view there.
    if (!born && login && login->teachBattle.battleId == row->id)
        SocketWorker::Instance()->SendProtocol<AreaCheckAndJoinReq>({});
    else if (!UIManager::Instance()->FindPopup(window)) // each new connection asks
        UIManager::Instance()->AddPopupPanel(window);
}
