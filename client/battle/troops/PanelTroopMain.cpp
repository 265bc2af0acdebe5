/*
 * Fills the detail window of a unit or building on the map. UpdateView draws the shared parts
 * first, then the values of a troop or else of a building, and last the rows and texts about
 * skills, effects and technology. The relation to the player decides how much is shown: an enemy's
 * troop gets few base rows, and cargo stays hidden for enemies and neutrals. The helpers for rows
 * build plain lists, which CreateRowInfo puts on screen. Main values come from _data, while morale
 * and kills come from _shortcutInfoRes and are left out without it.
 */
#include "client/battle/troops/PanelTroopMain.h"

#include "client/battle/detail/ObjectLook.h"
#include "client/battle/detail/StockRows.h"
#include "client/battle/objects/ActorKind.h"
#include "client/battle/objects/DiplomacyManager.h"
#include "client/battle/troops/PanelTroopPropItem.h"
#include "client/core/ConfigSets.h"
#include "client/core/texts/Localization.h"
#include "client/core/time/TimeText.h"
#include "client/session/battlefield/CurrentBattle.h"
#include "client/ui/panels/SkeinManager.h"
#include "config/tables/Lists.h"
#include "config/tables/building.h"
#include "config/tables/skill.h"
#include "config/tables/tech.h"
#include "config/tables/weapon.h"
#include "toolkit/design/Format.h"

PANEL(PanelTroopMain,
      nodes(NameText, LevelText, IconLoader, BuffList, GDescBtn, PropItemList, BaseInfoList, OtherInfoList,
            SupplyInfoList, SpecialInfoList, GTransportList, GLoaderList, MilitaryInfoText, GroupInfoText),
      clicks(OnCloseClick),
      controllers(Contro_tab, Contro_IsBuff, Contro_IsRebel, SkinMirage_Show, Contro_SpecialInfo, Contro_Military,
                  Contro_GroupInfo, transport, Load));

void PanelTroopMain::UpdateView()
{
    DetailPanelBase::UpdateView();
    LevelText->SetText(std::to_string(_data->level));
    const DiplomacyType relation = _object.GetDiplomacy();
    SetPage("Contro_IsRebel", relation == DiplomacyType::Enemy);
    SetPage("SkinMirage_Show", ObjectLook::IsSkinBorrowed(_object._id));
    if (const CombatWeaponInfo* weapon = GetWeapon()) DrawProperties(*weapon);
    // Emptied here because neither branch below may apply, and rows of the object shown before
    // would otherwise remain. The enemy's description is added after the branches, so it stands
    // under the values.
    BaseInfoList->ReturnItems();
    // An own facility is both: its values as a troop are those that count.
    if (!_data->armedForces.empty())
        DrawForces(*_data->armedForces.front(), relation);
    else if (!_data->commonBuildingInfo.empty())
        DrawBuilding(*_data->commonBuildingInfo.front());
    if (const std::string text = GetDescription(); relation == DiplomacyType::Enemy && !text.empty())
        BaseInfoList->AddItem(SkeinManager::GetLocalUrl("详情界面", "PanelTroopDesc"))
            ->GetChild<ui::RichText>("title")
            ->SetText(ui::Marked{text});

    CreateRowInfo(SpecialInfoList, SpecialRows());
    // The page follows the attack map and not the rows made above.
    SetPage("Contro_SpecialInfo", !_data->attackMap.empty());
    const std::string facility = FacilityText();
    MilitaryInfoText->SetText(ui::Marked{facility});
    SetPage("Contro_Military", !facility.empty());
    GroupInfoText->SetText(ui::Marked{TechText()});
    SetPage("Contro_GroupInfo", !_data->techMap.empty());
}

// Each property is paired with the weapon's own rating from the table, so these values are those
// of the weapon type and not of this unit's present state.
void PanelTroopMain::DrawProperties(const CombatWeaponInfo& weapon)
{
    PropItemList->ReturnItems();
    const auto add = [this](PanelTroopPropItem::Property property, int32_t stage) {
        SkeinManager::GListAddItemFromPool<PanelTroopPropItem>(PropItemList)->SetData(property, stage);
    };
    add(PanelTroopPropItem::AirAttack, weapon.assessAtkAir);
    add(PanelTroopPropItem::LandAttack, weapon.assessAtkArmy);
    add(PanelTroopPropItem::SeaAttack, weapon.assessAtkNavy);
    add(PanelTroopPropItem::Defence, weapon.assessDefence);
    add(PanelTroopPropItem::Speed, weapon.assessSpeed);
    add(PanelTroopPropItem::HitPoints, weapon.assessHp);
}

void PanelTroopMain::DrawForces(const PArmedForcesInfo& info, DiplomacyType relation)
{
    // Secret covers more than the enemy: a neutral's base rows are shown in full, but not what it
    // carries.
    const bool isEnemy = relation == DiplomacyType::Enemy, isSecret = isEnemy || relation == DiplomacyType::Neutral;
    CreateRowInfo(BaseInfoList, BaseRows(info, isEnemy));
    CreateRowInfo(OtherInfoList, OtherRows(info));
    CreateRowInfo(SupplyInfoList, SupplyRows(info));
    // Both pages are set before the return below, so that a window which last showed an own
    // carrier doesn't keep its cargo pages for a foreign one.
    SetPage("transport", info.hasStorageInfo && !isSecret);
    SetPage("Load", info.hasCarrierInfo && !isSecret);
    if (isSecret) return;
    DrawCargo(info);
    CreateRowInfo(GLoaderList, LoadRows(info));
}

// Of an enemy's: it opens the same window.
void PanelTroopMain::DrawBuilding(const PCommonBuildingInfo& info)
{
    // The window is titled for troops by default use, so a building puts its own title in.
    Panel->GetChild<ui::Text>("WindowTitle")->SetText(Localization::Get("DETAIL_BUILDING"));
    CreateRowInfo(BaseInfoList, {RowInfo::Heading("ACTOR_DETAIL_PROPERTY"),
                                 RowInfo::OfMost("ACTOR_DETAIL_DURABILITY", info.curDurability, info.maxDurability,
                                                 info.extDurability),
                                 RowInfo::OfMost("ACTOR_DETAIL_LEVEL", _data->level, _data->maxLevel, 0)});
}

// Gives null both when the reply hasn't come and when it lacks the key. The result points into the
// reply, so it may be used only as long as _shortcutInfoRes holds that reply.
const PostBoy* PanelTroopMain::FindAttribute(int32_t key) const
{
    if (_shortcutInfoRes)
        for (const auto& each : _shortcutInfoRes->attrs)
            if (each->key == key) return each.get();
    return nullptr;
}

RowInfos PanelTroopMain::BaseRows(const PArmedForcesInfo& info, bool isEnemy) const
{
    RowInfos rows;
    // An enemy's rows are the heading, the units and, if known, the morale; the return below keeps
    // attack, defence, range and speed out.
    if (isEnemy) rows.push_back(RowInfo::Heading("ACTOR_DETAIL_PROPERTY"));
    rows.push_back(RowInfo::OfMost("ACTOR_DETAIL_UNITS", info.curUnits, info.maxUnits, info.extUnits));
    if (const PostBoy* morale = FindAttribute(ShortcutInfoRes::Moral))
        rows.push_back(RowInfo::Of("ACTOR_DETAIL_MORALE", ObjectLook::ShareOf(*morale)));
    if (isEnemy) return rows;
    const PAttackInfo& attack = _data->attackInfo;
    return rows + AttackRows() +
           RowInfos{
               RowInfo::Attack("OFFIER_DETAIL_SUB", attack.curSubAttack, attack.maxSubAttack, attack.extSubAttack)} +
           DefenceRows() +
           RowInfos{RowInfo::Of("ACTOR_DETAIL_RANGE", static_cast<float>(info.normalRange),
                                static_cast<float>(info.extRange)),
                    RowInfo::Of("ACTOR_DETAIL_MOVE_SPEED", info.normalMoveSpeed, info.extMoveSpeed)};
}

RowInfos PanelTroopMain::OtherRows(const PArmedForcesInfo& info) const
{
    RowInfos rows;
    // Without the attribute the row is missing altogether, rather than showing a count of 0.
    if (const PostBoy* kills = FindAttribute(ShortcutInfoRes::killNum))
        rows.push_back(RowInfo::Of("ACTOR_DETAIL_KILLNUM", ObjectLook::TextOf(*kills)));
    return rows + RowInfos{RowInfo::Of("ACTOR_DETAIL_VIEW", static_cast<float>(info.normalViewRadius),
                                       static_cast<float>(info.extViewRadius)),
                           RowInfo::Seconds("ACTOR_DETAIL_BUILD_TIME", info.normalBuildTime, info.extBuildTime),
                           RowInfo::Seconds("ACTOR_DETAIL_REPAIR_TIME", info.normalRepairTime, info.extRepairTime)};
}

// How long it lasts: "1.5H", "30M"; nothing for what isn't used.
static std::string LastsText(int32_t use, float hours)
{
    if (use == 0) return "";
    // One hour exactly is still written in hours, as 1.0. Below that the minutes are cut and not
    // rounded: 0.99 hours is 59.4 minutes and shows 59.
    return hours >= 1 ? ui::Format("{0:F1}", {hours}) + TimeUnit('H')
                      : TimeText({{static_cast<int32_t>(hours * 60), 'M'}});
}

static RowInfo UseRow(const char* key, int32_t use, int32_t extra)
{
    // A use of 0 shows dashes whatever the extra is, so an extra alone never appears as a use per
    // hour.
    return use == 0 ? RowInfo::Of(key, "--") : RowInfo::PerHour(key, use, extra);
}

// Three groups of three, each in the order food, oil, bullets: what is carried, how long it lasts,
// and the use per hour. The normal use decides the last two together: at 0 the time is blank and
// the use shows dashes.
RowInfos PanelTroopMain::SupplyRows(const PArmedForcesInfo& info)
{
    return {RowInfo::OfMost("ACTOR_DETAIL_CARRY_FOOD", info.curCarryFood, info.maxCarryFood, info.extCarryFood),
            RowInfo::OfMost("ACTOR_DETAIL_CARRY_OIL", info.curCarryFuel, info.maxCarryFuel, info.extCarryFuel),
            RowInfo::OfMost("ACTOR_DETAIL_CARRY_BULLET", info.curCarryBullet, info.maxCarryBullet, info.extCarryBullet),
            RowInfo::Of("ACTOR_DETAIL_CARRY_FOOD_OUTTIME", LastsText(info.normalCostFood, info.foodTime)),
            RowInfo::Of("ACTOR_DETAIL_CARRY_OIL_OUTTIME", LastsText(info.normalCostOil, info.fuelTime)),
            RowInfo::Of("ACTOR_DETAIL_CARRY_BULLET_OUTTIME", LastsText(info.normalCostBullet, info.bulletTime)),
            UseRow("ACTOR_DETAIL_COST_FOOD", info.normalCostFood, info.extCostFood),
            UseRow("ACTOR_DETAIL_COST_OIL", info.normalCostOil, info.extCostOil),
            UseRow("ACTOR_DETAIL_COST_BULLET", info.normalCostBullet, info.extCostBullet)};
}

void PanelTroopMain::DrawCargo(const PArmedForcesInfo& info)
{
    std::vector<std::pair<int32_t, std::string>> cargo;
    // StockRows takes the amounts as text, hence the conversion; it then splits the cargo into
    // goods and arms, and the goods are listed first.
    for (const auto& [goods, number] : info.storage)
        cargo.emplace_back(goods, std::to_string(number));
    const StockRows rows(cargo);
    CreateRowInfo(GTransportList, rows.Goods() + rows.Arms(), true);
}

// With the room that they take.
RowInfos PanelTroopMain::LoadRows(const PArmedForcesInfo& info)
{
    RowInfos rows;
    for (const auto& [id, number] : info.carrierInfo)
        if (const auto* weapon = Config<TCombatWeaponInfo>().Get(id))
            rows.push_back({weapon->name(), std::to_string(number), std::to_string(number * weapon->bodyType)});
    return rows;
}

// What a facility does, and what the facilities around do to it.
std::string PanelTroopMain::FacilityText() const
{
    std::string text;
    const auto add = [&text](const std::string& line) {
        // Breaks go only between lines that have text: "A", an empty line and "B" become "A" and
        // "B" with a single break. With nothing added the text stays empty, and UpdateView uses
        // that to set its page.
        if (!line.empty()) text += (text.empty() ? "" : "\n") + line;
    };
    const CombatWeaponInfo* weapon = GetWeapon();
    if (weapon && ActorKind::IsFacilitiyBuildingTp(weapon->armyType)) {
        const int32_t battle = CurrentBattle::Id();
        // The skills depend on battle, weapon and level together, so the same facility can read
        // differently in another battle. Without such an entry there are no skills to list.
        const auto* level = Config<TBuildingCost>().Get({battle, weapon->id, _data->level});
        for (const int32_t id : config::ReadInts(level ? level->skills() : "", ';'))
            if (const auto* skill = Config<TSkills>().Get(id)) add(skill->specialPropertyDesc());
    }
    // Outside the test above, because the effects of facilities nearby are listed for an object
    // that is no facility as well.
    for (const int32_t id : _data->facilitiesEffectlist)
        if (const auto* effect = Config<TEffect>().Get(id)) add(effect->specialPropertyDesc());
    return text;
}

std::string PanelTroopMain::TechText() const
{
    std::string text;
    for (const auto& [id, level] : _data->techMap) {
        const auto* tech = Config<TTechTreesInfo>().Get(id);
        // The name of a technology and the note for its level lie in two tables; an entry missing
        // from either is skipped. The page in UpdateView depends on techMap, so it can be shown
        // even if each entry was skipped.
        const auto* effect = Config<TTechTreesLevel>().Get({id, level});
        if (tech && effect) text += tech->content() + effect->note() + "\n";
    }
    return text;
}
