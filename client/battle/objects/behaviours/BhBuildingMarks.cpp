/*
 * Works out which marks a building shows and hands them to its presenter. The hooks lead to
 * CheckBuildingState, which derives level-up, repair and trade marks afresh from the actor, the
 * config tables and the player's data. A city's queues are kept in the marks of its centre
 * building: TakeQueue stores the server's report there, and the other buildings read it through
 * HasFreeQueue. The panel for work in progress is separate and follows the server's reports alone,
 * until the building dies.
 */
#include "client/battle/objects/behaviours/BhBuildingMarks.h"

#include "client/battle/camera/Zoom.h"
#include "client/battle/objects/ActorManager.h"
#include "client/battle/objects/BuildingGroup.h"
#include "client/battle/view/PanelBuildingStateShown.h"
#include "client/battle/view/Presenter.h"
#include "client/battle/view/SceneUIScaleAndRotation.h"
#include "client/core/ConfigSets.h"
#include "client/core/Session.h"
#include "client/core/time/ServerClock.h"
#include "client/core/time/UtilityTools.h"
#include "client/session/battlefield/CurrentBattle.h"
#include "client/session/player/PlayerManager.h"
#include "client/ui/panels/UIManager.h"
#include "config/tables/battlefield.h"
#include "config/tables/building.h"
#include "engine/device/Preferences.h"
#include "protocol/messages/ls/army_building.h"

#include <fmt/format.h>

#include <algorithm>
#include <limits>

using State = MapObjState;

constexpr int32_t Market = 407;
constexpr int32_t People = 2; // of a city's goods

bool BhBuildingMarks::HasAnyState(std::initializer_list<int32_t> states) const
{
    return std::ranges::any_of(states, [this](int32_t state) { return _actor.HasState(state); });
}

void BhBuildingMarks::CheckBuildingState() const
{
    const auto presenter = _actor.CurrentPresenter().As<Presenter>();
    // Out of view the marks are left as they are; HandleOnVisible runs this again when that
    // changes.
    if (!presenter || !_actor.IsVisible() || !_actor.IsBuilding()) return;
    // Its place stays known for a moment after its end.
    const bool hasMarks = Zoom::IsNear() && !_actor.HasState(State::DEAD);
    // Each mark is set on every pass, to false as well, so that one which no longer applies goes
    // away.
    presenter->ShowLevelUp(hasMarks && CheckBuildingCanLevelUp());
    presenter->ShowRepair(hasMarks && NeedsRepair());
    presenter->ShowBusinessNew(hasMarks && OffersAnything());
}

// --- It can grow

bool BhBuildingMarks::CheckBuildingCanLevelUp() const
{
    if (!IsOurs() || HasAnyState({State::Leveluping, State::Repairing, State::RUIN, State::Buiding, State::Destroying}))
        return false;
    const auto* display = Config<TBuildingStateDisplay>().Get(_actor.WeaponType());
    // The lookup below adds 1 to the level, which would overflow from the largest int32_t.
    const bool isTop = _actor.InstLevel() == std::numeric_limits<int32_t>::max(); // whatever a server may say
    if (!display || display->levelup != 1 || !Session::EnterBattleData || isTop) return false;
    // The price is that of the next level: a building of level 3 needs the row for level 4, and
    // without such a row there is no mark.
    const BuildingCost* cost = Config<TBuildingCost>().Get(
        {.battlefieldId = CurrentBattle::Id(), .buildingId = _actor.WeaponType(), .level = _actor.InstLevel() + 1});
    const auto city = PlayerManager::Instance()->GetOwnerCityInfo(_actor.Id());
    return cost && city && CanPay(*cost, *city) && HasFreeQueue(city->id) && AllowsCentre(*cost, *city);
}

bool BhBuildingMarks::CanPay(const BuildingCost& cost, const CityInfo& city) const
{
    const PlayerInfo& player = PlayerManager::MainPlayer();
    // What the city doesn't know of it has enough of.
    const auto has = [&](int32_t goods, float amount) {
        const Shared<ResInfo>* stock = city.resMap.Get(goods);
        // A negative stock counts as 0: with -5 in store an amount of 0 is still met, one of 10 is
        // not.
        return !stock || float(std::max((*stock)->num, 0)) >= amount;
    };
    return player._level >= cost.roleLevel && float(player._money) >= cost.costMoney && has(People, cost.costPeople) &&
           std::ranges::all_of(cost.Goods(), [&](const auto& each) { return has(each.goodsId, float(each.count)); });
}

bool BhBuildingMarks::HasFreeQueue(const MapObjId& city) const
{
    const Ref<Actor> centre = ActorManager::Instance()->TryGetActor(city);
    const auto* marks = centre ? centre->Find<BhBuildingMarks>() : nullptr;
    // Without the centre's marks its queues are unknown, and that alone doesn't hold the mark
    // back.
    if (!marks) return true;
    const auto* settings = Config<TInitGConfig>().Get(CurrentBattle::Id());
    const int32_t queues = settings ? settings->BuildQueues(centre->WeaponType()) : 0;
    const auto& waiting = marks->WaitQueueIds;
    // Room to build or room to wait is enough, except for a building that waits already. With 2
    // queues, both busy, and 1 place to wait, an empty waiting list still says yes; with another
    // building in it, 1 < 1 fails and the answer is no.
    return (marks->_queueNum < queues || int32_t(waiting.size()) < marks->WaitQueueNum) &&
           !std::ranges::count(waiting, _actor.Id());
}

bool BhBuildingMarks::AllowsCentre(const BuildingCost& cost, const CityInfo& city) const
{
    // A centre is measured by the city's own data, another building by the type and level of its
    // centre. When no centre is found the answer is no.
    if (_actor.IsCenterBuilding()) return cost.AllowsCentre(city.type, city.level);
    const Ref<Actor> centre = BuildingGroup::GetActorCenterBuilding(_actor);
    return centre && cost.AllowsCentre(centre->WeaponType(), centre->InstLevel());
}

// --- It needs repair, or has new offers

bool BhBuildingMarks::NeedsRepair() const
{
    if (!IsOurs() || HasAnyState({State::Repairing, State::RUIN, State::Buiding, State::Destroying})) return false;
    const auto* display = Config<TBuildingStateDisplay>().Get(_actor.WeaponType());
    const MapObjAttr& attr = _actor.Attr().objAttr;
    return display && display->repair == 1 && attr.curHp < attr.maxHp;
}

bool BhBuildingMarks::OffersAnything() const
{
    return _actor.ArmyType() == Market && _actor.IsMy() &&
           !HasAnyState({State::RUIN, State::Buiding, State::Destroying}) && HasNewOffers(_actor.Id());
}

// The window keeps when they change.
bool BhBuildingMarks::HasNewOffers(const MapObjId& market)
{
    const int32_t battle = Session::EnterBattleData ? Session::EnterBattleData->id : 0;
    const std::string change =
        Preferences::GetText(fmt::format("{}{}{}TradeRefreshTime", battle, market.owner, market.instance));
    const int64_t now = ServerClock::Calendar();
    // No stored date means new offers. One that can't be read is replaced by now, and as now is
    // not later than itself, that gives no mark.
    return change.empty() || now > UtilityTools::ReadDate(change).value_or(now);
}

// --- What the server tells of its work

void BhBuildingMarks::RefreshBuildingStateShown(const BuildingStateShown& state)
{
    if (_actor.IsCenterBuilding())
        TakeQueue(state);
    else if (_actor.ArmyType() != Market)
        ShowState(state.shown > 0 && _actor.IsVisible() && Zoom::IsNear());
    CheckBuildingState(); // the player's purse may have changed alone
}

// All buildings of a city share its queues.
void BhBuildingMarks::TakeQueue(const BuildingStateShown& state)
{
    // The ids come grouped by owner and are laid out flat: owner 7 with instances 1 and 2 becomes
    // {7, 1}, {7, 2}. The comparison below depends on their order, too.
    std::vector<MapObjId> waiting;
    for (const auto& [owner, instances] : state.waitQueueIds)
        for (const int32_t instance : instances->id)
            waiting.push_back({.owner = owner, .instance = instance});
    const bool same = state.queueNum == _queueNum && state.waitQueueNum == WaitQueueNum && waiting == WaitQueueIds;
    // An unchanged report stops here and spares the walk through the whole group.
    if (same) return;
    _queueNum = state.queueNum;
    WaitQueueNum = state.waitQueueNum;
    WaitQueueIds = std::move(waiting);
    // The new numbers must be stored by now, because the checks below read them back through
    // HasFreeQueue.
    std::vector<Ref<Actor>> group;
    BuildingGroup::GetAllBuildingsInGroup(_actor, true, group);
    for (const Ref<Actor>& building : group)
        if (const auto* marks = building->Find<BhBuildingMarks>()) marks->CheckBuildingState();
}

void BhBuildingMarks::ShowState(bool shows)
{
    if (!shows) {
        // The reference isn't reset: the tests here count on it being empty once its object is
        // destroyed.
        if (_panelBuildingStateShown) _panelBuildingStateShown->Owner().Destroy();
        return;
    }
    // Reports may repeat; a panel that is already up stays, and no second one is added.
    if (_panelBuildingStateShown) return;
    _panelBuildingStateShown =
        UIManager::Instance()->AddSceneUI<PanelBuildingStateShown>(&_actor.Owner(), ui::Host::Space::World);
    if (!_panelBuildingStateShown) return;
    _panelBuildingStateShown->SetData(_actor.ArmyType());
    // A carrier is higher.
    const float over = _actor.IsBuilding() ? 5 : 15;
    // A building gets the heights 5 and 10, anything else 15 and 20.
    _panelBuildingStateShown->Owner().Add<SceneUIScaleAndRotation>()->SetData(2, {{0, over, 0}, {0, over + 5, 0}},
                                                                              0.6f);
}
