/*
 * Shows one facility as a row: its level, points, place, current work, and what stands in the way
 * of its next level. The state is first turned into a page by WorkOf; only an idle, useful
 * facility then has its conditions for an upgrade examined. PointsOf can be used without a row,
 * and the facility page sums it for its tabs. A click on the row selects, while the find button
 * shows the facility on the map.
 */
#include "client/battle/affairs/PanelInternalAffarisFacilityItem.h"

#include "client/battle/affairs/PanelInternalAffaris.h"
#include "client/battle/construction/FacilityPoints.h"
#include "client/battle/objects/ActorKind.h"
#include "client/core/ConfigSets.h"
#include "client/core/texts/Localization.h"
#include "client/core/texts/NumberText.h"
#include "client/session/battlefield/BattlefieldSwitches.h"
#include "client/session/battlefield/CurrentBattle.h"
#include "client/ui/panels/ShowIcon.h"
#include "client/ui/panels/UIManager.h"
#include "config/tables/building.h"
#include "config/tables/weapon.h"
#include "protocol/messages/common/kinds.h"
#include "protocol/messages/common/map_object.h"
#include "toolkit/design/Format.h"

#include <cmath>

PANEL(PanelInternalAffarisFacilityItem,
      nodes(FacilityName, FacilityLevel, FacilityPoint, FacilityCondition, FacilityPos, Icon, Hp), clicks(OnFindClick),
      controllers(Contr_ConstructState, Durability_IsShow, InvalidIcon_IsShow));

// Pages of what it is at.
enum State { Plain, Lacking, Ready = 3, Builds = 5, Upgrades, Repairs, BuildingHalted, UpgradeHalted, Vanishes };

// One state value can match several of these at once, such as an upgrade together with
// STATE_RESERVE1, so it is matched and not compared for equality.
static bool Is(const FacilityBuildInfo& facility, int32_t state)
{
    return ActorKind::MatchState(facility.state, state);
}

static State WorkOf(const FacilityBuildInfo& facility)
{
    // Only building and upgrading have a halted page; for the other work this mark changes
    // nothing.
    const bool isHalted = Is(facility, MapObjState::STATE_RESERVE1);
    // The first match wins, so the order ranks the work: a facility that matches both Destroying
    // and Repairing shows Vanishes. A halted upgrade gives UpgradeHalted, which is page 9.
    if (Is(facility, MapObjState::Buiding)) return isHalted ? BuildingHalted : Builds;
    if (Is(facility, MapObjState::Leveluping)) return isHalted ? UpgradeHalted : Upgrades;
    if (Is(facility, MapObjState::Destroying)) return Vanishes;
    return Is(facility, MapObjState::Repairing) ? Repairs : Plain;
}

static bool HasNextLevel(const FacilityBuildInfo& facility)
{
    // The costs are kept per battle, type and level, so a missing row means that there is no
    // further level. For a facility at level 3 the row of level 4 is looked up.
    return Config<TBuildingCost>().Get({CurrentBattle::Id(), facility.weapType, facility.level + 1});
}

// What the next level still needs.
static std::string MissingFor(const FacilityBuildInfo& facility)
{
    std::string text;
    for (const Shared<UnLockCondition>& condition : facility.conditions) {
        // Conditions already met are left out. The others are appended one after another with
        // nothing put between them.
        if (condition->state) continue;
        const auto* weapon = Config<TCombatWeaponInfo>().Get(condition->id);
        // The building's name comes from the configuration, so this text needs a known weapon as
        // well as the right type.
        if (condition->type.value == UnLockType::build && weapon)
            text += ui::Format(Localization::Get("PanelMilitaryInstallationsItem_Condition"),
                               {weapon->name(), condition->level});
        if (condition->type.value == UnLockType::roleRank)
            text += ui::Format(Localization::Get("UNITINFO_NEED_RANKLEVEL"), {condition->level});
    }
    return text;
}

static std::string WhyUseless(const FacilityBuildInfo& facility)
{
    if (facility.facilityAvailable == EFacilityAvailable::INVALID_RELATION)
        return Localization::Get("UIInternalAffarisFacilityItem_InvalidTips1");
    if (facility.facilityAvailable == EFacilityAvailable::INVALID_OUT_OF_CONTROL)
        return Localization::Get("UIInternalAffarisFacilityItem_InvalidTips2");
    return "";
}

int32_t PanelInternalAffarisFacilityItem::PointsOf(const FacilityBuildInfo& facility)
{
    // The match adds 1 while an upgrade runs: a facility at level 3 that is being upgraded costs
    // the points of level 4.
    return FacilityPoints::CostOf(facility.weapType, facility.level + Is(facility, MapObjState::Leveluping));
}

void PanelInternalAffarisFacilityItem::SetData(const Shared<FacilityBuildInfo>& facility, std::function<void()> select)
{
    CenterBuildInfo = facility;
    _select = std::move(select);
    SkeinPanel::SetData();
}

void PanelInternalAffarisFacilityItem::Start()
{
    Panel->onClick.Add(this, [this](ui::Event&) { _select(); });
    SetStart();
}

void PanelInternalAffarisFacilityItem::UpdateView()
{
    const FacilityBuildInfo& facility = *CenterBuildInfo;
    const auto* weapon = Config<TCombatWeaponInfo>().Get(facility.weapType);
    FacilityName->SetText(facility.name());
    FacilityLevel->SetText(LevelText(facility.level));
    FacilityPoint->SetText(std::to_string(PointsOf(facility)));
    ShowIcon(Icon, weapon ? weapon->artPrefix() : "");
    // Rounds to the nearest whole number before converting, so that the position shows no
    // fractions.
    const auto coordinate = [](float along) { return UIManager::LogicPosToUIPos(std::nearbyint(along)); };
    FacilityPos->SetText(
        ui::Format(Localization::Get("SITUATION_MAP_PLACE"), {coordinate(facility.pos.x), coordinate(facility.pos.y)}));
    Hp->SetMax(facility.maxHp);
    Hp->SetValue(facility.currHp);

    const bool isUseful = facility.facilityAvailable == EFacilityAvailable::NORMAL;
    State state = WorkOf(facility);
    std::string condition = WhyUseless(facility);
    // Work in progress keeps its page, and a useless facility keeps its reason. At the top level
    // the page stays Plain with no text.
    if (state == Plain && isUseful && HasNextLevel(facility)) {
        // Nothing is lost by overwriting the text, since WhyUseless gives an empty one for a
        // useful facility. An empty result here means Ready, so MissingFor decides the page as
        // well as the text.
        condition = MissingFor(facility);
        state = condition.empty() ? Ready : Lacking;
    }
    FacilityCondition->SetText(ui::Marked{condition});
    SetPage("Contr_ConstructState", state);
    SetPage("InvalidIcon_IsShow", !isUseful);
    // Tests the state itself and not the chosen page, so the mark is set for a repair even where
    // WorkOf ranks other work above it.
    SetPage("Durability_IsShow", Is(facility, MapObjState::Repairing));
}

void PanelInternalAffarisFacilityItem::OnFindClick(ui::Event& event)
{
    // Keeps the click from also selecting the row.
    event.Stop();
    const FacilityBuildInfo& facility = *CenterBuildInfo;
    PanelInternalAffaris::ShowOnMap(
        PickInfo::OfRecord(facility.mapObjId, facility.name(), facility.weapType, facility.state, facility.pos));
}
