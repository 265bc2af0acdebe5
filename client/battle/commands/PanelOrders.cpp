/*
 * Defines the simple orders as rows of one table: the command's name, the window, a test for when
 * it is offered and a function that opens it. PanelOrderOf turns each row into a class of its own,
 * whose CanRun asks the test about the single selected object and whose Run hands the first
 * selected one to the function and finishes. Register enters all these classes under their names
 * while the program's static objects are set up. A new order of this kind therefore needs just a
 * new row, with a new test or function if none fits.
 */
#include "client/battle/cities/PanelCityProtectMain.h"
#include "client/battle/cities/PanelHarborProtectMain.h"
#include "client/battle/commands/BuildingOrder.h"
#include "client/battle/construction/PanelFacilityBuildChooseMain.h"
#include "client/battle/map/TerrainDatabase.h"
#include "client/battle/objects/ActorManager.h"
#include "client/battle/objects/FacilityTempItem.h"
#include "client/battle/select/CommandConfig.h"
#include "client/battle/select/CommandManager.h"
#include "client/chat/friends/RoleMenu.h"
#include "client/core/Session.h"
#include "client/session/player/PlayerManager.h"
#include "client/session/player/PlayerShortcuts.h"
#include "client/ui/panels/UIManager.h"
#include "config/tables/territory.h"

#include <utility>

namespace {

// When the orders below are offered. None is selected when it is not exactly one object.
class Offered : public BuildingOrder {
public:
    static bool Always(const PickInfo*) { return true; }
    static bool Never(const PickInfo*) { return false; }
    // Unlike most tests here it says no when nothing single is selected.
    static bool ForOne(const PickInfo* one) { return one && one->IsObject(); }
    // A missing single selection passes, here and in Unless and ForShield, so these orders stay on
    // offer for several objects.
    static bool ForCapital(const PickInfo* one) { return !one || PlayerManager::Instance()->IsCapital(one->_id); }
    template <int32_t... States>
    static bool Unless(const PickInfo* one)
    {
        // The states come from the table row, so one template serves rows with different lists.
        return !one || !IsOneOf(*one, {States...});
    }
    static bool ForShield(const PickInfo* one)
    {
        // What belongs to an alliance gets no shield from here.
        return !one || (!IsOneOf(*one, {MapObjState::RUIN, MapObjState::Pacifying, MapObjState::Destroying}) &&
                        !one->_id.isGang());
    }
    // Those whose rules allow the weapon.
    static bool ForNuclearCity(const PickInfo* one)
    {
        constexpr int32_t NuclearCity = 8;
        // No selection and no rules for the place both end as null, and so as a no.
        const MapDataEditor* rules = one ? GameUtils::GetMapData(one->LogicPos2D()) : nullptr;
        return rules && rules->cityRule == NuclearCity && !IsOneOf(*one, {MapObjState::RUIN});
    }
    static bool ForNuclearCentre(const PickInfo* one)
    {
        return ForNuclearCity(one) && ActorKind::IsCenterBuildingTp(one->_armyType);
    }
    // Of the player, or of the alliance.
    static bool ForBase(const PickInfo* one)
    {
        constexpr int32_t TroopsInHouse = 4;
        // The command table must allow command 4 for this type and state too, before ownership is
        // looked at.
        if (!one || !one->IsObject() ||
            !CommandConfig::ContainsMapObjCommands(one->_armyType, one->_state, TroopsInHouse) ||
            IsOneOf(*one, {MapObjState::Buiding, MapObjState::RUIN, MapObjState::Destroying}))
            return false;
        const int64_t gang = GameUtils::GangId(), owner = one->_id.owner;
        // The test for gang > 0 matters: a player without an alliance, whose id is 0, would
        // otherwise match every object whose _gangId is 0.
        return ActorKind::IsMyId(owner) || (gang > 0 && (owner == gang || one->_gangId == gang));
    }
    // A facility on which nobody works, in view.
    template <int32_t Unfinished>
    static bool ForHalted(const PickInfo* one)
    {
        // Both states must match at once: the unfinished work, and the reserve state that marks it
        // as halted. The actor must exist too, so a facility out of view is not offered.
        return one && ActorKind::MatchState(one->_state, Unfinished) &&
               ActorKind::MatchState(one->_state, MapObjState::STATE_RESERVE1) &&
               ActorManager::Instance()->TryGetActor(one->_id);
    }
    static bool ForOthers(const PickInfo*)
    {
        // Looks at the first of the selected objects instead of the argument, so the order is
        // offered for several objects too.
        const PickInfo* first = Selector::Instance()->ActiveSelection();
        return !Session::IsTeachBattle && first && first->IsObject() && ActorKind::IsPlayerId(first->_id.owner) &&
               !ActorKind::IsMyId(first->_id.owner);
    }
};

// What they do with the first selected object. The window says with OpensWith what it wants to know.
void Open(const char* window, const PickInfo&)
{
    UIManager::Instance()->OpenPanel(window);
}

template <int32_t Tab>
void OpenTab(const char* window, const PickInfo&)
{
    // The tab is fixed in the table row, because a plain function pointer there can't carry a
    // value along.
    UIManager::Instance()->OpenPanel(window, Tab);
}

void OpenForId(const char* window, const PickInfo& pick)
{
    UIManager::Instance()->OpenPanel(window, pick._id);
}

// Only when it carries out the command.
void OpenForExecutor(const char* window, const PickInfo&)
{
    // Asks the executors, not the selection: with none or several of them no window opens, though
    // the order still finishes.
    const auto& executors = CommandManager::Instance()->_CurrentExecutor;
    if (executors.size() == 1) UIManager::Instance()->OpenPanel(window, executors.front()._id);
}

void OpenForSubBuilding(const char* window, const PickInfo& pick)
{
    // The tests in the table look at states alone, so the type is checked here; for other types
    // nothing opens.
    if (ActorKind::IsSubBuildingTp(pick._armyType)) UIManager::Instance()->OpenPanel(window);
}

void OpenCityShield(const char*, const PickInfo& city)
{
    // The window's name in the row is null for this one, since the panel is opened by its type.
    if (ActorKind::IsCenterBuildingTp(city._armyType))
        UIManager::Instance()->AddPopupPanel<PanelCityProtectMain>()->SetData(city._id, {});
}

void OpenHarbourShield(const char*, const PickInfo& harbour)
{
    if (ActorKind::IsCenterBuildingTp(harbour._armyType))
        UIManager::Instance()->AddPopupPanel<PanelHarborProtectMain>()->SetData(harbour._id, harbour._name, {});
}

template <FacilityBuildChooseType Work>
void ChooseEngineers(const char*, const PickInfo& facility)
{
    // Starting work that was halted goes through the same panel as repairs and upgrades; Work
    // tells it which of them is meant.
    UIManager::Instance()->AddPopupPanel<PanelFacilityBuildChooseMain>()->SetData(facility, Work);
}

void OpenEmotes(const char* window, const PickInfo& pick)
{
    const Ref<Actor> actor = ActorManager::Instance()->TryGetActor(pick._id);
    // Out of view the level is unknown, and 0 is passed in its place.
    UIManager::Instance()->OpenPanel(window, pick._id, actor ? actor->InstLevel() : 0, pick._weaponType);
}

// Entry is a reference to one of RoleMenu's constants: a string itself can't be a template
// argument, but a named object can.
template <const char* const& Entry>
void TurnToOwner(const char*, const PickInfo& pick)
{
    // An object with a plan names the plan's player as owner; without one the object's own id and
    // name are taken.
    RoleMenu::Role owner = pick._plan ? RoleMenu::Role{.id = pick._plan->_roleId, .name = pick._plan->_roleName}
                                      : RoleMenu::Role{.id = pick._id.owner, .name = pick._ownerName};
    owner.isFromBattle = true;
    // Without a name no menu entry is chosen, and the order just ends.
    if (!owner.name.empty()) RoleMenu::Choose(Entry, owner);
}

// For commands that are in the table but do nothing when run; it keeps run from ever being null.
void Nothing(const char*, const PickInfo&) {}

// Orders that open a window for what is selected, and are done.
struct PanelOrder {
    const char* command; // as the command table names it
    const char* window;  // none when the order opens it by itself, or needs none
    // Gets null when not exactly one object is selected, so each test must cope with that.
    bool (*isOffered)(const PickInfo* one);
    // Is called with an object, never with null; window may be null and is passed on unchecked.
    void (*run)(const char* window, const PickInfo& first);
};

using State = MapObjState;

// The order of the rows is free: class and name are both taken from the same index.
constexpr PanelOrder orders[] = {
    {"CmdActorDetail", nullptr, Offered::Never, Nothing},
    {"CmdAddFriend", nullptr, Offered::ForOthers, TurnToOwner<RoleMenu::AddFriend>},
    {"CmdBattlefieldTech", "PanelBattleTechTreeMain", Offered::ForCapital, OpenTab<0>},
    {"CmdBuildNuclear", "PanelNuclearBuildMain", Offered::ForNuclearCentre, Open},
    {"CmdChangeOwenerShip", "PanelChangeOwnerMain",
     Offered::Unless<State::Buiding, State::Leveluping, State::Destroying>, OpenForExecutor},
    {"CmdCityLogo", "PanelCityFrameDialog", Offered::ForCapital, Open},
    {"CmdCityProtect", nullptr, Offered::ForShield, OpenCityShield},
    {"CmdCommanderDetail", nullptr, Offered::ForOthers, TurnToOwner<RoleMenu::Details>},
    {"CmdContinueConstruct", nullptr, Offered::ForHalted<State::Buiding>,
     ChooseEngineers<FacilityBuildChooseType::e_continueConstruct>},
    {"CmdContinueUpgradeBuilding", nullptr, Offered::ForHalted<State::Leveluping>,
     ChooseEngineers<FacilityBuildChooseType::e_continueUpgrade>},
    {"CmdDistributOfficer", nullptr,
     Offered::Unless<State::RUIN, State::Buiding, State::Destroying, State::RebuildingToCity,
                     State::RebuildingToDistrict>,
     Nothing},
    {"CmdExpression", "PanelExpressionMain", Offered::ForOne, OpenEmotes},
    {"CmdFacilityBuildQueue", "PanelFacilityBuildQueueMain", Offered::Always, OpenForId},
    {"CmdFireNuclear", "PanelNuclearCityAttack", Offered::ForNuclearCity, Open},
    {"CmdHarborProtect", nullptr, Offered::ForShield, OpenHarbourShield},
    {"CmdMail", nullptr, Offered::ForOthers, TurnToOwner<RoleMenu::Mail>},
    {"CmdPrivateChat", nullptr, Offered::ForOthers, TurnToOwner<RoleMenu::PrivateChat>},
    {"CmdTrade", "PanelTradeExchangeMain", Offered::Unless<State::RUIN, State::Buiding, State::Destroying>,
     OpenForSubBuilding},
    {"CmdTransportList", "PanelTransportMain", Offered::Unless<State::RUIN, State::Buiding, State::Destroying>,
     OpenForSubBuilding},
    {"CmdTroopsInHouse", "PanelTroopsMain", Offered::ForBase, OpenTab<0>},
};

// The index makes each instance a type of its own, which lets every command have its own class
// although the code is shared.
template <size_t Row>
class PanelOrderOf : public BuildingOrder {
    static constexpr const PanelOrder& order = orders[Row];

public:
    bool CanRun() override { return order.isOffered(Selected()); }
    void Run() override
    {
        // CanRun may have agreed with several objects selected; the first then stands for all.
        // With none at all nothing opens, but the order must still finish.
        if (const PickInfo* first = Selector::Instance()->ActiveSelection()) order.run(order.window, *first);
        Finish();
    }
};

// The fold runs once for each index, so no row can be forgotten.
template <size_t... Rows>
bool Register(std::index_sequence<Rows...>)
{
    (engine::ComponentClass::Of<PanelOrderOf<Rows>>().Register(orders[Rows].command, {}), ...);
    // The value has no meaning; it is there so that a constant can be initialised with the call.
    return true;
}

// Initialising this constant is what makes the call happen. Nothing reads it, hence the attribute,
// but without it none of these commands would be registered.
[[maybe_unused]] const bool areRegistered = Register(std::make_index_sequence<std::size(orders)>());

}
