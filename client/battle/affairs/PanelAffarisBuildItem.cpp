/*
 * Draws one row of the building list, either a standing building or an offer for a new one.
 * UpdateView works in layers: DrawStanding or DrawNew sets the basic state, DrawCentreState may
 * replace it with the trouble of the centre, and work on the building itself replaces both. Each
 * layer goes through Show, so the last call decides the page and the condition text. ShowIconOf is
 * also used by other panels of these buildings.
 */
#include "client/battle/affairs/PanelAffarisBuildItem.h"

#include "client/battle/affairs/CommonInfoManager.h"
#include "client/battle/construction/PanelConstructsItem.h"
#include "client/battle/objects/ActorKind.h"
#include "client/core/ConfigSets.h"
#include "client/core/texts/Localization.h"
#include "client/ui/goods/Costs.h"
#include "client/ui/panels/ShowIcon.h"
#include "config/tables/territory.h"
#include "config/tables/weapon.h"
#include "protocol/messages/common/map_object.h"
#include "toolkit/widgets/Button.h"

#include <algorithm>

PANEL(PanelAffarisBuildItem, nodes(Name, Level, BuildingState, Condition, Icon, Hp),
      controllers(Contr_ConstructState, isBuild, FunctionIcon_State, StateIcon, Durability_IsShow));

void PanelAffarisBuildItem::Start()
{
    // The listener reads _select at the time of the click, so a later SetData needs no new
    // listener.
    Panel->onClick.Add(this, [this](ui::Event&) { _select(); });
    SetStart();
}

void PanelAffarisBuildItem::SetData(const BuildRow& row, const CentreBuildings& buildings, bool isSelected,
                                    std::function<void()> select)
{
    _row = row;
    _buildings = buildings;
    _isSelected = isSelected;
    _select = std::move(select);
    SkeinPanel::SetData();
}

void PanelAffarisBuildItem::ShowIconOf(const Ref<ui::Loader>& icon, int32_t weaponType, int32_t specialRule)
{
    const auto* kind = Config<TCombatWeaponInfo>().Get(weaponType);
    std::string name = kind ? kind->artPrefix() : "";
    // A special icon replaces the usual one only for a centre building whose rule names one.
    // Callers pass -1 when no rule applies.
    if (specialRule > 0 && kind && ActorKind::IsCenterBuildingTp(kind->armyType))
        if (const auto* rules = Config<TSpecialCityRules>().Get(specialRule))
            if (const std::string special = rules->iconId(); !special.empty()) name = special;
    ShowIcon(icon, name);
}

void PanelAffarisBuildItem::Show(State state, const std::string& condition)
{
    // In a special city this page wins over any state passed in.
    SetPage("Contr_ConstructState", _buildings.IsSpecialCity ? Special : state);
    // Written on every call, so a later Show without a condition clears the text of an earlier
    // one.
    Condition->SetText(ui::Marked{condition});
}

void PanelAffarisBuildItem::UpdateView()
{
    Panel.As<ui::Button>()->SetSelected(_isSelected);
    Panel->SetTouchable(!_row.IsLocked());
    // The city's rule applies to standing buildings only; an offer keeps its usual icon.
    ShowIconOf(Icon, _row.weaponType, _row.building ? _buildings.SpecialCityRuleId : -1);
    SetPage("isBuild", bool(_row.building));
    if (_row.building)
        DrawStanding(*_row.building);
    else
        DrawNew(*_row.offer);
    DrawCentreState();
    const std::string work = _row.building ? _buildings.WorkOn(*_row.building) : "";
    // This has to come last: work under way outranks both the building's own state and that of the
    // centre.
    if (work.empty()) return;
    Show(Working);
    BuildingState->SetText(work);
}

void PanelAffarisBuildItem::DrawNew(const CreateUnitInfo& building)
{
    Name->SetText(ActorKind::GetArmyTypeString(building.type));
    // This depends on the costs alone, while the page below follows the state sent by the server.
    // A building can be allowed and still lack resources.
    BuildingState->SetText(Localization::Get(IsEnough(_row.costs) ? "AFFAIRS_CAN_BUILD" : "AFFAIRS_LACKING"));
    const int32_t state = building.state.value;
    const std::string condition = PanelConstructsItem::GetConditionDesc(building.conditions);
    // An offer that can be built shares its page with work under way.
    Show(state == ToBuildState::can ? Working : state == ToBuildState::locked ? Locked : Cannot, condition);
    SetPage("StateIcon", 0);
    SetPage("Durability_IsShow", 0);
    // Page 1 is for offers; FunctionOf never returns it.
    SetPage("FunctionIcon_State", !_buildings.IsSpecialCity);
}

// The sign of what it makes, or that it is busy.
static int32_t FunctionOf(const CurrBuildInfo& building)
{
    enum { None, Busy = 2, Goods, Units = 5 };
    constexpr int32_t busy[] = {MapObjState::Buiding, MapObjState::Leveluping, MapObjState::Destroying,
                                MapObjState::RebuildingToCity};
    // Checked first, so a building that is being upgraded shows as busy whatever it makes.
    if (std::ranges::any_of(busy, [&](int32_t state) { return ActorKind::MatchState(building.state, state); }))
        return Busy;
    constexpr int32_t MakesGoods = 60, MakesUnits = 61;
    const auto& marks = CommonInfoManager::Instance()->GetWeaponProductIds();
    const auto mark = marks.find(building.weapType);
    if (mark == marks.end() || (mark->second != MakesGoods && mark->second != MakesUnits)) return None;
    // The page after each sign is for a building that is producing: mark 60 gives 3 when idle and
    // 4 when at work, mark 61 gives 5 and 6.
    return (mark->second == MakesGoods ? Goods : Units) + (building.isProduce > 0);
}

void PanelAffarisBuildItem::DrawStanding(const CurrBuildInfo& building)
{
    Name->SetText(building.name());
    Level->Fill({building.level});
    Hp->SetMax(building.maxHp);
    Hp->SetValue(building.currHp);
    // The bar appears only once the building is damaged.
    SetPage("Durability_IsShow", building.currHp != building.maxHp);
    SetPage("StateIcon", ActorKind::MatchState(building.state, MapObjState::Repairing));
    SetPage("FunctionIcon_State", _buildings.IsSpecialCity ? 0 : FunctionOf(building));

    const std::string condition = PanelConstructsItem::GetConditionDesc(building.conditions);
    // The first match wins: a ruin waits even at its top level, and the top level is tested before
    // growth.
    if (ActorKind::MatchState(building.state, MapObjState::RUIN))
        Show(Waits, Localization::Get(_buildings.IsCentre(_row) ? "BuildingStatus_Wait_5" : "BuildingStatus_Wait_3"));
    else if (_row.isAtMaxLevel)
        Show(MaxLevel);
    else if (_row.CanGrow() && !_buildings.CannotUpgrade)
        Show(CanGrow);
    else
        Show(condition.empty() ? Cannot : Waits, condition);
}

// What happens to the centre holds up all that stands around it.
void PanelAffarisBuildItem::DrawCentreState()
{
    const Shared<CurrBuildInfo>& centre = _buildings.Centre();
    // The centre's own row already shows its state, and without a centre nothing is held up.
    if (!centre || _buildings.IsCentre(_row)) return;
    // Being a ruin is only the starting point; what the centre is doing now replaces this text, so
    // a ruin being destroyed shows "BuildingStatus_15".
    const char* text = ActorKind::MatchState(centre->state, MapObjState::RUIN) ? "BuildingStatus_12" : nullptr;
    switch (centre->currState.type) {
    case MapObjState::Destroying:
        text = "BuildingStatus_15";
        break;
    case MapObjState::RebuildingToCity:
    case MapObjState::RebuildingToDistrict:
        text = "BuildingStatus_18";
        break;
    case MapObjState::Pacifying:
        text = "BuildingStatus_16";
        break;
    default:
        break;
    }
    if (text) Show(Waits, Localization::Get(text));
}
