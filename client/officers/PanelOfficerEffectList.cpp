/*
 * Turns one property of an officer into lines of figures at the current, next and highest level.
 * SetData looks up the three rows and runs them through the Stats table, where AddLines drops the
 * stats that have nothing to show and names the others. A stat may become one line, or one for
 * each weapon it works against. The finished lines go to PanelOfficerEffectItem.
 */
#include "client/officers/PanelOfficerEffectList.h"

#include "client/core/ConfigSets.h"
#include "client/core/texts/Localization.h"
#include "client/ui/panels/SkeinTools.h"
#include "config/tables/Lists.h"
#include "config/tables/officer.h"
#include "config/tables/weapon.h"
#include "engine/Log.h"

#include <algorithm>

PANEL(PanelOfficerEffectList, nodes(GTitleText, GItemList));

namespace {

using Row = OfficerPropertyNew;
using Line = PanelOfficerEffectItem::Line;

// Decides which figures deserve a line. A penalty such as -10 is shown under NotZero and left out
// under Positive.
enum class Shown { Positive, NotZero };
// Says whether the stat's name may carry the morale note; with Never it doesn't, whatever the row
// says.
enum class Morale { Counts, Never };

// One kind of figure: how to read it from a row, and how to name and picture it. The defaults suit
// a plain stat, so a table entry spells out only what differs.
struct Stat {
    float (*value)(const Row& row);
    const char *text, *icon;
    Shown shown = Shown::Positive;
    Morale morale = Morale::Counts;
    // Of a stat that may count against some weapons alone: the text for each of them.
    const char* (*weaponText)(const Row& row) = nullptr;
};

// Each member gets its own function of one common type, whatever the member's number type. That
// lets the table hold them side by side, and lets AddLines recognise a stat by its pointer.
template <auto field>
float Value(const Row& row)
{
    return static_cast<float>(row.*field);
}

const char* DefenceText(const Row&)
{
    return "OFFICER_DETAIL_aP_DEFENCE";
}
// The text depends on the row as well as the stat: attrType 1 takes one key, any other value the
// second.
const char* AttackText(const Row& row)
{
    return row.attrType == 1 ? "OFFICER_DETAIL_aV_ATTACK" : "OFFICER_DETAIL_aP_ATTACK";
}

// The order here is the order of the lines on the screen. The two defence stats share text and
// icon but are read separately, so a row with both gives two lines.
constexpr Stat Stats[] = {
    {Value<&Row::infantryFactor>, "ACTOR_DETAIL_INFANTRY_ATTACK", "tech_to_hum", Shown::NotZero},
    {Value<&Row::vehicleFactor>, "ACTOR_DETAIL_VEHICLE_ATTACK", "tech_to_vehicle", Shown::NotZero},
    {Value<&Row::armorFactor>, "ACTOR_DETAIL_ARMOR_ATTACK", "tech_to_tank", Shown::NotZero},
    {Value<&Row::buildFactor>, "ACTOR_DETAIL_BUILDING_ATTACK", "tech_to_building"},
    {Value<&Row::airFactor>, "ACTOR_DETAIL_AIR_ATTACK", "tech_to_air"},
    {Value<&Row::shipFactor>, "ACTOR_DETAIL_SHIP_ATTACK", "tech_to_ship"},
    {Value<&Row::hpFactor>, "OFFICER_DISTRIBUTE_ARMY_HP", "tech_to_hp"},
    {Value<&Row::moveSpeed>, "ACTOR_DETAIL_MOVE_SPEED", "tech_move"},
    {Value<&Row::viewRadius>, "ACTOR_DETAIL_VIEW", "tech_view"},
    {Value<&Row::maxFood>, "ACTOR_DETAIL_MAX_CARRY_FOOD", "tech_food"},
    {Value<&Row::maxBullet>, "ACTOR_DETAIL_MAX_CARRY_BULLET", "tech_bullet"},
    {Value<&Row::maxFuel>, "ACTOR_DETAIL_MAX_CARRY_OIL", "tech_fuel"},
    {Value<&Row::foodFactor>, "ACTOR_DETAIL_CARRY_FOOD", "tech_food"},
    {Value<&Row::bulletFactor>, "ACTOR_DETAIL_CARRY_BULLET", "tech_bullet"},
    {Value<&Row::fuelFactor>, "ACTOR_DETAIL_CARRY_OIL", "tech_fuel"},
    {Value<&Row::defenceVal>, "OFFIER_DETAIL_DEFENCE", "tech_to_defence", Shown::Positive, Morale::Counts, DefenceText},
    {Value<&Row::targetDefenceVal>, "OFFIER_DETAIL_DEFENCE", "tech_to_defence", Shown::Positive, Morale::Counts,
     DefenceText},
    {Value<&Row::loadFactor>, "TRANSPORT_LABEL_WEIGHT", "tech_load"},
    {Value<&Row::attackRange>, "Officer_Detail_Attact_Range", "tech_attack"},
    {Value<&Row::transportMaxLoad>, "Officer_Detail_Max_Load", "tech_max_load"},
    {Value<&Row::rebuildTime>, "Officer_Detail_Rebuild_Time", "tech_rebuild_time"},
    {Value<&Row::rebuildHpFactor>, "Officer_Detail_Rebuild_HP", "tech_rebuild_hp"},
    {Value<&Row::repairHp>, "Officer_Detail_RepairHp", "tech_repair_hp"},
    {Value<&Row::money>, "Officer_Detail_Money", "tech_money"},
    {Value<&Row::oil>, "Officer_Detail_Oil", "tech_oil"},
    {Value<&Row::steel>, "Officer_Detail_Steel", "tech_steel"},
    {Value<&Row::rubber>, "Officer_Detail_Rubber", "tech_rubber"},
    {Value<&Row::people>, "Officer_Detail_People", "tech_people"},
    {Value<&Row::moraleFactor>, "Officer_Detail_MoraleFactor", "tech_moraleFactor"},
    {Value<&Row::attackVal>, "Officer_Detail_AttackVal", "tech_attackVal", Shown::Positive, Morale::Counts, AttackText},
    {Value<&Row::moraleLossFactor>, "Officer_Detail_MoraleLossFactor", "tech_moraleLossFactor"},
    {Value<&Row::gangOfficerPara>, "Officer_Detail_GangOfficerPara", "tech_gangOfficerPara"},
    {Value<&Row::expandTime>, "Officer_Detail_AddTroopSupplySpeed", "tech_none", Shown::Positive, Morale::Never},
    {Value<&Row::expandCost>, "Officer_Detail_ReduceSupplyConsumeSpeed", "tech_none", Shown::Positive, Morale::Never},
    {Value<&Row::loadTimeCost>, "Officer_Detail_LoadTimeCost", "tech_none", Shown::Positive, Morale::Never},
};

std::string NameOf(const Stat& stat, const Row& row)
{
    const bool needsMorale = stat.morale == Morale::Counts && static_cast<int32_t>(row.morale) == 1;
    return Localization::Get(stat.text) + (needsMorale ? Localization::Get("PanelOfficerDetailItem_Morale") : "");
}

// A type that can't be read is looked up as 0. When no weapon is found the line still appears,
// named with "Missing", and the log tells which type it was.
std::string NameOfWeapon(const char* text, const std::string& type)
{
    const auto* weapon = Config<TCombatWeaponInfo>().Get(config::ReadInt(type).value_or(0));
    if (!weapon) Log::Error("Can't find weaponType:{}", type);
    return ui::Format(Localization::Get(text), {weapon ? weapon->name() : "Missing"});
}

// The current row alone decides the attribute type, the weapons and the morale note; the next and
// highest rows only supply figures.
void AddLines(std::vector<Line>& lines, const Stat& stat, const Row& current, const Row& next, const Row& highest)
{
    constexpr int32_t Percent = 2; // attrType
    const float values[] = {stat.value(current), stat.value(next), stat.value(highest)};
    // One level out of the three is enough: figures of 0, 0 and 5 give a line, so the player sees
    // an effect that begins only at a higher level.
    if (std::ranges::none_of(values, [&](float it) { return stat.shown == Shown::NotZero ? it != 0 : it > 0; })) return;
    const bool isGangOfficerPara = stat.value == Value<&Row::gangOfficerPara>;
    Line line{stat.icon, "", values[0], values[1], values[2], current.attrType == Percent, isGangOfficerPara};
    // With weapons "3,8" the same figures are added twice, once under each weapon's name and
    // without the morale note. A stat that has a weapon text but no weapons in the row falls back
    // to its general name.
    if (stat.weaponText && !current.targetweaponType().empty())
        for (const std::string& type : config::Split(current.targetweaponType(), ',')) {
            line.name = NameOfWeapon(stat.weaponText(current), type);
            lines.push_back(line);
        }
    else {
        line.name = NameOf(stat, current);
        lines.push_back(line);
    }
}

}

void PanelOfficerEffectList::SetData(const std::string& name, int32_t id, int32_t level, int32_t nextLevel,
                                     int32_t maxLevel)
{
    // A row is found by property and level together, so each of the three levels needs its own
    // row.
    const auto rowAt = [id](int32_t at) { return Config<TOfficerPropertyNew>().Get({.propertyId = id, .level = at}); };
    const Row *current = rowAt(level), *next = rowAt(nextLevel), *highest = rowAt(maxLevel);
    GTitleText->SetText(name);
    std::vector<Line> lines;
    if (current && next && highest)
        for (const Stat& stat : Stats)
            AddLines(lines, stat, *current, *next, *highest);
    // The list is set even when a row was missing and no lines were made, so it gets an empty set
    // of lines instead of being skipped.
    SkeinTools::SetGListData<PanelOfficerEffectItem>(GItemList, lines,
                                                     [](auto& item, const Line& line, int32_t) { item.SetData(line); });
    SkeinPanel::SetData();
}
