/*
 * Sends the executors into a base, carrier or transport of the own side. Run goes through
 * ConfirmClearQueue before the pick begins, and OnArmed then puts an icon over each container that
 * fits. A click on an icon and a tap near by both end in OnBtnEnterClick; a city, or any tap from
 * afar, goes through EnterBaseArea, which divides the units among the bases around it. SendTo
 * sends the order or queues it, and Stop takes down the listener and the icons.
 */
#include "client/battle/camera/Zoom.h"
#include "client/battle/commands/PickOrder.h"
#include "client/battle/objects/ActorManager.h"
#include "client/battle/objects/ArmyType.h"
#include "client/battle/view/PanelSceneSingleIcon.h"
#include "client/battle/view/SceneUIScaleAndRotation.h"
#include "client/core/ConfigSets.h"
#include "client/core/Session.h"
#include "client/ui/panels/SkeinManager.h"
#include "client/ui/panels/UIManager.h"
#include "config/tables/army.h"
#include "protocol/messages/ls/army_order.h"

#include <algorithm>
#include <iterator>

// Goes into a base or aboard a ship. All that would take the units in are marked on the map.
class CmdEnter : public PickOrder {
public:
    CmdEnter() : PickOrder("ENTER") {}

    void Run() override
    {
        ConfirmClearQueue([this] { PickOrder::Run(); });
    }
    void Stop() override
    {
        PickOrder::Stop();
        // The manager may already be gone when the order stops, unlike in OnArmed, which relies on
        // it.
        if (ActorManager::Instance()) ActorManager::Instance()->OnActorMoveToEnter.Remove(this, &CmdEnter::ShowIcon);
        // Destroys the object that carries the icon, not just the panel on it.
        for (const Ref<PanelSceneSingleIcon>& icon : _enterIcons)
            if (icon) icon->Owner().Destroy();
        _enterIcons.clear();
    }

protected:
    std::string Variant() const override;
    void OnArmed() override
    {
        for (const Ref<Actor>& container : GetMySideTroopBaseList())
            ShowIcon(*container);
        // The player may look for one elsewhere.
        ActorManager::Instance()->OnActorMoveToEnter.Add(this, &CmdEnter::ShowIcon);
    }
    void OnPick(MapTap& tap) override;
    // What a tap means: near by a base or a carrier, for a transport has only its icon, and from afar a city.
    bool IsFor(const PickInfo& pick) const override
    {
        if (!Zoom::IsNear()) return ActorKind::IsCenterBuildingTp(pick._armyType);
        return ArmyType::IsBase(pick._armyType) || pick._armyType == ArmyType::Carrier;
    }

private:
    static bool IsMySideTroopBase(const Actor& actor);
    static std::vector<Ref<Actor>> GetMySideTroopBaseList();
    static const char* GetEnterIconName(const Actor& container);
    // None over what takes nobody in.
    void ShowIcon(Actor& container);
    void OnBtnEnterClick(const Ref<Actor>& container);
    void EnterBaseArea(const Actor& area);
    static void SendTo(const PickInfo& unit, const MapObjId& container);

    std::vector<Ref<PanelSceneSingleIcon>> _enterIcons;
};
COMPONENT(CmdEnter);

// What the player reads fits the one unit that is selected.
std::string CmdEnter::Variant() const
{
    constexpr const char* services[] = {"", "_eArmy", "_eNavy", "_eAir", "_eSubmarine"};
    const PickInfo* active = Selector::Instance()->ActiveSelection();
    // Several units may belong to different services, so they get the general text.
    if (!active || Selector::Instance()->Selections().size() > 1) return "";
    const auto* type = Config<TCombatArmyType>().armyTypeMap.Get(active->_armyType);
    // The clamp keeps the index inside the table: 7 reads "_eSubmarine" and -1 reads the empty
    // entry. A type without configuration gets the general text too.
    return type ? services[std::clamp(type->serviceType, 0, 4)] : "";
}

bool CmdEnter::IsMySideTroopBase(const Actor& actor)
{
    constexpr int32_t containers[] = {ArmyType::LandBase,     ArmyType::NavalBase,   ArmyType::AirBase,
                                      ArmyType::GangLandBase, ArmyType::GangAirBase, ArmyType::Carrier,
                                      ArmyType::Transport};
    const PickInfo* active = Selector::Instance()->ActiveSelection();
    const bool isOwnSide = actor.IsMy() || actor.IsMyGangMember() || actor.IsMyGang();
    // Ships of a kind don't carry each other.
    const bool isSameShip = actor.IsNavy() && active && active->_armyType == actor.ArmyType();
    // The side counts by player, gang member or gang. A carrier is thus no target while the active
    // unit is of the same army type, but it is one for an aircraft.
    return isOwnSide && !isSameShip && std::ranges::count(containers, actor.ArmyType()) > 0;
}

std::vector<Ref<Actor>> CmdEnter::GetMySideTroopBaseList()
{
    std::vector<Ref<Actor>> found;
    ActorManager::Instance()->ForeachActor([&](Actor& actor) {
        if (IsMySideTroopBase(actor)) found.emplace_back(&actor);
        return false;
    });
    return found;
}

const char* CmdEnter::GetEnterIconName(const Actor& container)
{
    constexpr int32_t airfields[] = {2010, 2029}, harbour = 2009;
    // The weapon type is tested before IsNavy, so these two get their icon whatever else holds.
    // What matches neither test gets the base icon.
    if (std::ranges::count(airfields, container.WeaponType())) return "进入运输机";
    return container.IsNavy() || container.WeaponType() == harbour ? "进入运输船" : "进入基地";
}

void CmdEnter::ShowIcon(Actor& container)
{
    // The listener hands in actors that nobody has filtered, so the test is made here again.
    if (!IsMySideTroopBase(container)) return;
    const auto icon =
        UIManager::Instance()->AddSceneUI<PanelSceneSingleIcon>(&container.Owner(), ui::Host::Space::World);
    if (!icon) return;
    // The callback keeps a reference to the container, which may be gone when the icon is clicked;
    // OnBtnEnterClick tests for that.
    icon->SetData(SkeinManager::GetLocalUrl("战场主界面", GetEnterIconName(container)),
                  [this, container = Ref(&container)] { OnBtnEnterClick(container); });
    icon->Owner().Add<SceneUIScaleAndRotation>()->SetData(4, {{0, 10, -10}, {0, 20, -10}, {0, 20, -10}, {0, 20, -10}},
                                                          1);
    _enterIcons.push_back(icon);
}

void CmdEnter::OnBtnEnterClick(const Ref<Actor>& container)
{
    if (!container) return;
    // A city is not a destination itself. EnterBaseArea looks for the bases around it and finishes
    // the order on its own.
    if (container->IsCenterBuilding()) return EnterBaseArea(*container);
    for (const PickInfo& unit : Executors())
        SendTo(unit, container->Id());
    Finish();
}

void CmdEnter::OnPick(MapTap& tap)
{
    const PickInfo& pick = tap.picks.front();
    const Ref<Actor> actor = ActorManager::Instance()->TryGetActor(pick._id);
    if (!actor) return;
    // From afar the tapped actor is taken as the centre of an area without asking IsFor. If no
    // base is found around it, nothing is sent.
    if (!Zoom::IsNear())
        EnterBaseArea(*actor);
    else if (IsFor(pick))
        OnBtnEnterClick(actor);
}

// Each unit goes into the base of its own kind that belongs to the city.
void CmdEnter::EnterBaseArea(const Actor& area)
{
    Ref<Actor> land, naval, air;
    for (const Ref<Actor>& base : GetMySideTroopBaseList()) {
        const float away = glm::distance(base->TransformPosLogic(), area.TransformPosLogic());
        // The base must have the same owner as the area and lie strictly inside its scout range:
        // with a range of 50, one at 49 counts and one at 50 doesn't.
        if (base->PlayerId() != area.PlayerId() || away >= area.ScoutRange()) continue;
        const int32_t type = base->ArmyType();
        // One base is kept for each kind, and a later one in the list replaces an earlier one.
        // Carriers and transports are in the list too but match no branch.
        if (type == ArmyType::NavalBase)
            naval = base;
        else if (type == ArmyType::AirBase || type == ArmyType::GangAirBase)
            air = base;
        else if (type == ArmyType::LandBase || type == ArmyType::GangLandBase)
            land = base;
    }
    // Returns without Finish, so the order goes on and the player can pick another place.
    if (!land && !naval && !air) return;
    for (const PickInfo& unit : Executors()) {
        // What is neither navy nor air counts as land.
        const Ref<Actor>& base = ActorKind::IsNavyTp(unit._armyType)  ? naval
                                 : ActorKind::IsAirTp(unit._armyType) ? air
                                                                      : land;
        // A unit without a base of its kind stays where it is while the others go. With only a
        // naval base found, ships get an order and tanks don't.
        if (base) SendTo(unit, base->Id());
    }
    Finish();
}

void CmdEnter::SendTo(const PickInfo& unit, const MapObjId& container)
{
    // Outside of queueing the request goes out at once; otherwise it becomes an entry in the
    // unit's queue, with the player's role id.
    if (!IsQueued()) return Send<EnterReq>({.srcid = unit._id, .dstid = container});
    Queue(CommandId::Enter, unit, {.targetId = container, .roleId = Session::RoleId()});
}
