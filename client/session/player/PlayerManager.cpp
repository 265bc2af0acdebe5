#include "client/session/player/PlayerManager.h"

#include "client/core/ConfigSets.h"
#include "client/core/GameSwitches.h"
#include "client/core/Session.h"
#include "client/core/loading/ResourceLoader.h"
#include "client/core/network/SocketWorker.h"
#include "client/session/battlefield/BattleScene.h"
#include "client/session/battlefield/BattlefieldSwitches.h"
#include "client/session/guide/GuideManager.h"
#include "client/session/reports/Monitor.h"
#include "client/session/scenes/Game.h"
#include "client/ui/PlayerState.h"
#include "client/ui/panels/UIManager.h"
#include "config/tables/battlefield.h"
#include "protocol/messages/ls/area.h"

#include <algorithm>

COMPONENT(PlayerManager);

Ref<PlayerManager> PlayerManager::_instance;
std::unique_ptr<PlayerInfo> PlayerManager::_mainPlayer = std::make_unique<PlayerInfo>();

void PlayerManager::OnCreate()
{
    _instance = this;
    _mainPlayer = std::make_unique<PlayerInfo>();
    OnSynMainPlayer.Add(this, [] { PlayerState::PurseChanged().Raise(); });
    SocketWorker::AddProtListener<SynRoleInfo>(this, &PlayerManager::OnSynRoleInfo);
    SocketWorker::AddProtListener<SynCityList>(this, &PlayerManager::OnSynCityList);
    SocketWorker::AddProtListener<SynRoleInfoDynamic>(this, &PlayerManager::OnSynRoleInfoDynamic);
    SocketWorker::AddProtListener<EnterBattleFromLobbyRep>(this, &PlayerManager::OnEnterBattleFromLobbyRep);
}

void PlayerManager::OnEnterBattleFromLobbyRep(const EnterBattleFromLobbyRep::Data& reply)
{
    FirstWinID = reply.firstWinId;
}

void PlayerManager::OnSynRoleInfo(const SynRoleInfo::Data& role)
{
    PlayerInfo& player = MainPlayer();
    const LevelUp change{player._level,          role.level,         player._maxArmyNum, role.maxArmyNum,
                         player._maxLeaderPower, role.maxLeaderPower};
    player.Take(role);
    if (player._hasBorn && !std::exchange(hasSendToMonitor, true)) ReportEntry(role);
    if (change.oldLevel != 0 && change.oldLevel != change.level) OnLevelUp.Raise(change);
    if (!std::exchange(_initialized, true)) OnInitialized.Raise();
    OnSynMainPlayer.Raise();
    BattleScene::Current().RequestBuildingStateUpdate();
}

void PlayerManager::ReportEntry(const SynRoleInfo::Data& role)
{
    int32_t cities = 0, districts = 0;
    for (const Shared<CityInfo>& city : role.cities) {
        if (city->id.isGang()) continue;
        cities++;
        districts += static_cast<int32_t>(city->terBuildIdSet.size());
    }
    Monitor::EnterBattle(Session::EnterBattleData->battleId, role.level, cities, districts, role.curArmyNum);
}

void PlayerManager::OnSynRoleInfoDynamic(const SynRoleInfoDynamic::Data& changes)
{
    PlayerInfo& player = MainPlayer();
    for (const auto& [key, amount] : changes.infos) {
        if (key == SynRoleInfoDynamic::Diamond) player.setDiamond(amount);
        if (key == SynRoleInfoDynamic::Money) player._money = amount;
        if (key == SynRoleInfoDynamic::Crystal) player._crystal = amount;
        if (key != SynRoleInfoDynamic::Gold) continue;
        player._gold = amount;
        if (Session::RoleData) Session::RoleData->money = amount;
    }
    if (!changes.infos.empty()) OnSynMainPlayer.Raise();
}

// --- Cities

void PlayerManager::StartCheckSynCityList()
{
    cityListWatch.Stop();
    cityListWatch = After(GameUtils::Switch("WaitSysCityListTime", 90.0f),
                          [] { ResourceLoader::SendErrorReport(5, "SynCityList timeout"); });
}

static bool IsHeldByPlayer(const Shared<CityAttr>& city)
{
    return !city->id.isGang();
}

void PlayerManager::OnSynCityList(const SynCityList::Data& list)
{
    cityListWatch.Stop();
    Game::Instance()->CreateMainUI();
    if (list.roleId == MainPlayer()._id) MainPlayer().Take(list);
    if (std::ranges::any_of(list.cities, IsHeldByPlayer))
        ShowSituationOnce();
    else
        AskWhereToStart(list.born);
    // Where only neighbours can be attacked, the map shows who they are.
    if (GameUtils::IsShowConnectSnapshot()) BattleScene::Current().RequestCameraViewSet();
}

// The tutorial comes first. Without a step for this battlefield, a beginner sees what it is about.
void PlayerManager::ShowSituationOnce()
{
    if (GuideManager::Instance()->CheckEnterBattleGuide() != 0) return;
    if (MainPlayer()._level == 1 && std::exchange(_isShowSituation, false)) BattleScene::Current().ShowSituation();
}

// On a battlefield that is divided into areas.
void PlayerManager::AskWhereToStart(bool born)
{
    const Battlefield* row = Config<TBattlefield>().Get(Session::EnterBattleData->battleId);
    if (!row || !row->areaSwitch) return;
    _isShowSituation = false;
    const auto& login = Session::RoleData;
    if (!born && login && login->teachBattle.battleId == row->id)
        SocketWorker::Instance()->SendProtocol<AreaCheckAndJoinReq>({});
    else if (!areaWindow)
        areaWindow = UIManager::Instance()->AddPopupPanel(born ? "PanelSelectArea" : "PanelEnterSituationMapMain");
}

// --- Look-ups

bool PlayerManager::IsCapital(const MapObjId& id) const
{
    return id.owner == MainPlayer()._id && id.instance == MainPlayer()._capitalId;
}

bool PlayerManager::HasCapital() const
{
    return !MainPlayer()._citiesMine.empty() && MainPlayer()._capitalId > 0;
}

Shared<CityAttr> PlayerManager::GetCapitalCityAttr() const
{
    return GetCityAttr({MainPlayer()._id, MainPlayer()._capitalId});
}

Shared<CityAttr> PlayerManager::GetCityAttr(const MapObjId& id) const
{
    const auto& cities = MainPlayer()._citiesMine;
    const auto found = std::ranges::find_if(cities, [&](const Shared<CityAttr>& city) { return city->id == id; });
    return found == cities.end() ? nullptr : *found;
}

static bool Holds(const CityInfo& city, int32_t building)
{
    const auto has = [building](const std::vector<int32_t>& buildings) {
        return std::ranges::count(buildings, building) > 0;
    };
    return has(city.affiliatedBuilds) || std::ranges::any_of(city.terBuildIdSet, [&](const Shared<TerInfo>& territory) {
               return territory->centerBuildingId == building || has(territory->affiliatedBuilds);
           });
}

Shared<CityInfo> PlayerManager::GetOwnerCityInfo(const MapObjId& buildingId) const
{
    const PlayerInfo& player = MainPlayer();
    const bool isOurs = buildingId.owner == player._id || buildingId.owner == player._ganId;
    for (const auto& city : player._cityinfos)
        if (city->id == buildingId ||
            (isOurs && city->id.owner == buildingId.owner && Holds(*city, buildingId.instance)))
            return city;
    return {};
}
