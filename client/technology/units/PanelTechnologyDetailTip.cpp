/*
 * Lists the figures of a unit type at one level, sorted into four lists, each with its gain at a
 * target level if one is given. UpdateView walks a fixed table of rows, reads each value through
 * PanelTechnologyDetail::GetLevelData, and has GainOf and TitleOf work out the gain and the
 * heading.
 */
#include "client/technology/units/PanelTechnologyDetailTip.h"

#include "client/core/ConfigSets.h"
#include "client/core/texts/Localization.h"
#include "client/technology/UnitTechs.h"
#include "client/technology/units/NumEffect.h"
#include "client/technology/units/PanelTechnologyDetail.h"
#include "config/tables/army.h"
#include "config/tables/weapon.h"

#include <fmt/format.h>

PANEL(PanelTechnologyDetailTip, nodes(FirepowerList, SurvivalList, MobilityList, TransportList), clicks(OnCloseClick));

void PanelTechnologyDetailTip::SetData(int32_t curLevel, int32_t weaponId, int32_t toLevel)
{
    _curLevel = curLevel;
    _weaponId = weaponId;
    _toLevel = toLevel;
    SkeinPanel::SetData();
}

// What a troop of that level has more; a whole number.
static int32_t GainOf(TECHDEBLOCK_POWER power, float value, int32_t toLevel)
{
    // Level 0 means no target, so no row is looked up; a level without a row also ends in a gain
    // of 0.
    const auto* level = toLevel > 0 ? Config<TArmyUpLevelCost>().Get(toLevel) : nullptr;
    if (!level || power > TECHDEBLOCK_POWER::Weight) return 0;
    // The cast cuts off the fraction: a value of 250 with a factor of 0.25 gives 62.5, shown as
    // +62. The comparisons rely on the order of TECHDEBLOCK_POWER.
    return static_cast<int32_t>(value * (power <= TECHDEBLOCK_POWER::Defense ? level->factor : level->weight));
}

// What it counts as for those who attack it, and what it moves on.
static std::string TitleOf(TECHDEBLOCK_POWER power, const char* title, const CombatWeaponInfo& weapon)
{
    const CombatArmyType* army = UnitTechs::ArmyOf(weapon.id);
    std::string key;
    // Only two rows get a kind: a defenceType of 2 looks up DEFENCE_TYPE_2 and puts the text in
    // brackets after the title. If there is no army row or no such text, the plain title stays.
    if (army && power == TECHDEBLOCK_POWER::Defense) key = fmt::format("DEFENCE_TYPE_{}", army->defenceType);
    if (army && power == TECHDEBLOCK_POWER::Speed) key = fmt::format("MOVE_TYPE_{}", army->pathType);
    std::string kind;
    const bool isKnown = !key.empty() && Localization::GetById(key, kind);
    return isKnown ? fmt::format("{} ({})", Localization::Get(title), kind) : Localization::Get(title);
}

void PanelTechnologyDetailTip::UpdateView()
{
    const CombatWeaponInfo* weapon = Config<TCombatWeaponInfo>().Get(_weaponId);
    // The rows below dereference the weapon, so an unknown id leaves the lists untouched.
    if (!weapon) return;
    using enum TECHDEBLOCK_POWER;
    // Rows appear in a list in the order they have here. To show another figure, add it with its
    // list and title; Move and Firepower have no row.
    static constexpr struct {
        TECHDEBLOCK_POWER power;
        Ref<ui::List> PanelTechnologyDetailTip::*list;
        const char* title;
    } rows[] = {
        {Infantry, &PanelTechnologyDetailTip::FirepowerList, "ACTOR_DETAIL_INFANTRY_ATTACK"},
        {Vehicle, &PanelTechnologyDetailTip::FirepowerList, "ACTOR_DETAIL_VEHICLE_ATTACK"},
        {Armor, &PanelTechnologyDetailTip::FirepowerList, "ACTOR_DETAIL_ARMOR_ATTACK"},
        {Building, &PanelTechnologyDetailTip::FirepowerList, "ACTOR_DETAIL_BUILDING_ATTACK"},
        {Ship, &PanelTechnologyDetailTip::FirepowerList, "ACTOR_DETAIL_SHIP_ATTACK"},
        {Aircraft, &PanelTechnologyDetailTip::FirepowerList, "ACTOR_DETAIL_AIR_ATTACK"},
        {Sub, &PanelTechnologyDetailTip::FirepowerList, "OFFIER_DETAIL_SUB"},
        {HP, &PanelTechnologyDetailTip::SurvivalList, "ACTOR_DETAIL_DURABILITY"},
        {Defense, &PanelTechnologyDetailTip::SurvivalList, "ACTOR_DETAIL_DEFENSE_VALUE"},
        {Range, &PanelTechnologyDetailTip::MobilityList, "ACTOR_DETAIL_RANGE"},
        {Sight, &PanelTechnologyDetailTip::MobilityList, "ACTOR_DETAIL_VIEW"},
        {Speed, &PanelTechnologyDetailTip::MobilityList, "ACTOR_DETAIL_MOVE_SPEED"},
        {Load, &PanelTechnologyDetailTip::TransportList, "TECHNOLOGY_LOAD"},
        {Weight, &PanelTechnologyDetailTip::TransportList, "TECHNOLOGY_WEIGHT"},
    };
    // All lists are emptied before any is filled, or a second update would double the rows.
    for (const auto& list : {FirepowerList, SurvivalList, MobilityList, TransportList})
        list->ReturnItems();
    for (const auto& [power, list, title] : rows) {
        const auto row = (this->*list)->AddItem();
        const float value = PanelTechnologyDetail::GetLevelData(_curLevel, power, *weapon);
        const int32_t gain = GainOf(power, value, _toLevel);
        row->GetChild("Title")->SetText(TitleOf(power, title, *weapon));
        // Anything below 0.001, thus also 0, counts as something the unit can't do and is shown as
        // a dash. A gain of 0 leaves its field empty.
        row->GetChild("Value")->SetText(value < 0.001f ? "--" : NumEffect::Write(value));
        row->GetChild("Gain")->SetText(gain > 0 ? fmt::format("+{}", gain) : "");
    }
}
