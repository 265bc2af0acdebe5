/*
 * Keeps one shared PlayerInfo in step with the servers and passes each change on. OnCreate has to
 * run first, since it makes a fresh PlayerInfo and registers the listeners. A full role message
 * replaces the state and can raise the level-up and first-arrival signals; a dynamic one changes
 * single amounts; a city list counts for the own role alone. The look-ups at the end read the same
 * PlayerInfo, so they answer from whatever message came last.
 */
#include "client/session/player/PlayerManager.h"

#include "client/core/GameSwitches.h"
#include "client/core/Session.h"
#include "client/core/loading/ResourceLoader.h"
#include "client/core/network/SocketWorker.h"
#include "client/session/battlefield/BattleScene.h"
#include "client/ui/PlayerState.h"
#include "engine/object/Class.h"

#include <algorithm>

COMPONENT(PlayerManager);

Ref<PlayerManager> PlayerManager::_instance;
// Made before a manager exists, so that MainPlayer() can dereference it without a check.
std::unique_ptr<PlayerInfo> PlayerManager::_mainPlayer = std::make_unique<PlayerInfo>();

void PlayerManager::OnCreate()
{
    _instance = this;
    // Starts the new manager with empty state. The old object is destroyed here, so a reference
    // taken from MainPlayer() earlier must not be kept beyond this point.
    _mainPlayer = std::make_unique<PlayerInfo>();
    // Ties the purse to the player: whoever raises OnSynMainPlayer, SynMainPlayer() included, also
    // makes the windows read the purse again.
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
    // Has to be filled before Take, while the player still holds the old values.
    const LevelUp change{player._level,          role.level,         player._maxArmyNum, role.maxArmyNum,
                         player._maxLeaderPower, role.maxLeaderPower};
    player.Take(role);
    // An old level of 0 means that no role had arrived yet. So 0 to 5 on entry is silent, while 5
    // to 6 raises with oldLevel 5 and level 6.
    if (change.oldLevel != 0 && change.oldLevel != change.level) OnLevelUp.Raise(change);
    // exchange returns the former flag and sets it in one step, so this fires once for each
    // manager. It comes after Take and before OnSynMainPlayer, so its listeners already find the
    // role's data.
    if (!std::exchange(_initialized, true)) OnInitialized.Raise();
    OnSynMainPlayer.Raise();
    BattleScene::Current().RequestBuildingStateUpdate();
}

void PlayerManager::OnSynRoleInfoDynamic(const SynRoleInfoDynamic::Data& changes)
{
    PlayerInfo& player = MainPlayer();
    for (const auto& [key, amount] : changes.infos) {
        if (key == SynRoleInfoDynamic::Diamond) player.setDiamond(amount);
        if (key == SynRoleInfoDynamic::Money) player._money = amount;
        if (key == SynRoleInfoDynamic::Crystal) player._crystal = amount;
        // The test is turned round: every key but Gold ends its turn here, and the two lines below
        // serve Gold alone.
        if (key != SynRoleInfoDynamic::Gold) continue;
        player._gold = amount;
        // The purse reads its gold from the lobby's RoleData and not from _gold. Without this copy
        // it would go on showing the old amount.
        if (Session::RoleData) Session::RoleData->money = amount;
    }
    // One signal for the whole batch, after the last amount is stored; an empty message raises
    // none.
    if (!changes.infos.empty()) OnSynMainPlayer.Raise();
}

// --- Cities

void PlayerManager::StartCheckSynCityList()
{
    // Ends an earlier watch, so that a repeated call starts the wait anew. It lasts 90 unless the
    // switch gives another time.
    _cityListWatch.Stop();
    _cityListWatch = After(GameUtils::Switch("WaitSysCityListTime", 90.0f),
                           [] { ResourceLoader::SendErrorReport(5, "SynCityList timeout"); });
}

void PlayerManager::OnSynCityList(const SynCityList::Data& list)
{
    // The watch ends with whichever list comes, even one for another role, which the next line
    // then leaves out.
    _cityListWatch.Stop();
    if (list.roleId == MainPlayer()._id) MainPlayer().Take(list);
}

// --- Look-ups

bool PlayerManager::IsCapital(const MapObjId& id) const
{
    // Both halves must match: the same instance number under another owner is a different object.
    return id.owner == MainPlayer()._id && id.instance == MainPlayer()._capitalId;
}

bool PlayerManager::HasCapital() const
{
    return !MainPlayer().CitiesMine().empty() && MainPlayer()._capitalId > 0;
}

Shared<CityAttr> PlayerManager::GetCapitalCityAttr() const
{
    return GetCityAttr({MainPlayer()._id, MainPlayer()._capitalId});
}

Shared<CityAttr> PlayerManager::GetCityAttr(const MapObjId& id) const
{
    // Held in a local, so that the search and the comparison with end() work on the same list.
    const auto cities = MainPlayer().CitiesMine();
    const auto found = std::ranges::find_if(cities, [&](const Shared<CityAttr>& city) { return city->id == id; });
    return found == cities.end() ? nullptr : *found;
}

// A building can belong to a city in three ways: attached to the city itself, as the centre of one
// of its territories, or attached to such a territory. The lists hold bare instance numbers, so
// the caller has to compare the owners first.
static bool Holds(const CityInfo& city, int32_t building)
{
    const auto has = [building](const std::vector<int32_t>& buildings) {
        return std::ranges::count(buildings, building) > 0;
    };
    return has(city.affiliatedBuilds) || std::ranges::any_of(city.terBuildIdSet, [&](const Shared<TerInfo>& territory) {
               return territory->centerBuildingId == building || has(territory->affiliatedBuilds);
           });
}

// Matches either the city's own id or a building that the city holds. For the player 7, building
// {7, 40} finds city {7, 3} when 40 is in one of that city's lists. An id of a foreign owner can
// match by the first way alone.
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
