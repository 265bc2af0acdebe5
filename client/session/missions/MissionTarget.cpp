/*
 * Puts a mission target into words and works out how much of it is needed. GetDescription looks up
 * the target's type in Wordings, which gives the key of a text and, where that text has gaps, the
 * function that fills them from the tables or the target's numbers. GetTargetText adds the
 * progress as a count or as time left, with the goal of a count from GetTargetNum. Places do not
 * come from the tables: OfArea takes them through GetPlace from _paramMap, which all targets share
 * and which is only read here.
 */
#include "client/session/missions/MissionTarget.h"

#include "client/core/ConfigSets.h"
#include "client/core/texts/Localization.h"
#include "client/ui/Utility.h"
#include "config/tables/army.h"
#include "config/tables/battlefield.h"
#include "config/tables/goods.h"
#include "config/tables/officer.h"
#include "config/tables/policy.h"
#include "config/tables/role.h"
#include "config/tables/weapon.h"
#include "engine/Log.h"
#include "toolkit/design/Format.h"

#include <map>
#include <vector>

// --- What stands in the place of {0} and {1}

using Arguments = std::vector<ui::Argument>;

static constexpr const char* Unknown = "??";

template <class Row>
static Arguments TextOf(const Row* row, std::string (Row::*text)() const, const char* kind,
                        const ExtMissionTarget& target)
{
    if (row) return {(row->*text)()};
    Log::Error("Cannot find {} id = {}! missionId = {}", kind, target._param1, target.mission);
    return {Unknown};
}

static Arguments OfBattle(const ExtMissionTarget& target)
{
    return TextOf(Config<TBattlefield>().Get(target._param1), &Battlefield::name, "Battle", target);
}

static Arguments OfOfficer(const ExtMissionTarget& target)
{
    const auto& officers = Config<TOfficer>().officerMap;
    return TextOf(officers.Get(target._param1), &Officer::name, "Officer", target);
}

static Arguments OfRoleLevel(const ExtMissionTarget& target)
{
    const auto& levels = Config<ClientTRoleLevel>().levelMap;
    return TextOf(levels.Get(target._param1), &ClientRoleLevel::name, "RoleLevel", target);
}

static Arguments OfArmyGroup(const ExtMissionTarget& target)
{
    const auto& groups = Config<TCombatArmyGroup>();
    return TextOf(groups.Get(target._param1), &CombatArmyGroup::name, "ArmyGroup", target);
}

// Shows the type's description, where the other lookups take the row's name.
static Arguments OfArmyType(const ExtMissionTarget& target)
{
    const auto& types = Config<TCombatArmyType>().armyTypeMap;
    return TextOf(types.Get(target._param1), &CombatArmyType::description, "CombatArmyType", target);
}

static Arguments OfWeapon(const ExtMissionTarget& target)
{
    const auto& weapons = Config<TCombatWeaponInfo>();
    return TextOf(weapons.Get(target._param1), &CombatWeaponInfo::name, "weapon", target);
}

static Arguments OfGoods(const ExtMissionTarget& target)
{
    return TextOf(Config<TGoods>().Get(target._param1), &Goods::name, "Goods", target);
}

static Arguments OfPolicy(const ExtMissionTarget& target)
{
    return TextOf(Config<TPolicy>().Get(target._param1), &Policy::name, "Policy", target);
}

// The number is part of the key, so 3 reads QUALITY_3; no table row is needed.
static Arguments OfQuality(const ExtMissionTarget& target)
{
    return {Localization::Get("QUALITY_" + std::to_string(target._param1))};
}

static Arguments OfService(const ExtMissionTarget& target)
{
    // Services count from 1 and the array from 0: 2 takes keys[1], NAVY. A number outside 1 to 3,
    // such as 0 or 4, leaves the gap empty and does not read past the array.
    static constexpr const char* keys[] = {"ARMY", "NAVY", "AIR"};
    const bool isKnown = target._param1 >= 1 && target._param1 <= 3;
    return {isKnown ? Localization::Get(keys[target._param1 - 1]) : ""};
}

static Arguments OfNumber(const ExtMissionTarget& target)
{
    return {target._param1};
}

static Arguments OfArea(const ExtMissionTarget& target)
{
    const ParamBean* place = target.GetPlace();
    return {place ? place->name() : Unknown};
}

// Fills {0} with the name and {1} with the level: _param1 = 12 and _param2 = 3 mean weapon 12 at
// level 3.
static Arguments OfWeaponAndLevel(const ExtMissionTarget& target)
{
    return {OfWeapon(target)[0], target._param2};
}

// The same two, with the level as {0} and the name as {1}. A text must number its gaps to match
// the function that Wordings pairs with it.
static Arguments OfLevelAndWeapon(const ExtMissionTarget& target)
{
    return {target._param2, OfWeapon(target)[0]};
}

// --- The words

struct Wording {
    const char* key; // behind "MISSION_TARGET_"
    // Null for a text without gaps, which is then shown as it stands.
    Arguments (*arguments)(const ExtMissionTarget&) = nullptr;
};

using T = MissionTargetType;
// Several types may share a key: the kills of an army group, an army type and a weapon all read
// KILL_SPECIFIED_ARMY and differ in the function that names the victim. A new type needs an entry
// here to get a description, and a case in GetTargetNum as well if its second number is a level.
static const std::map<MissionTargetType, Wording> Wordings{
    {T::RoleLevel, {"ROLE_LEVEL"}},
    {T::RoleExp, {"ROLE_EXP"}},
    {T::LearnPolicy, {"LEARN_POLICY"}},
    {T::OwnPolicy, {"OWN_POLICY"}},
    {T::ResetPolicy, {"RESET_POLICY"}},
    {T::JoinGang, {"JOIN_GANG"}},
    {T::DonateTimes, {"DONATE_TIMES"}},
    {T::DonateValue, {"DONATE_VALUE"}},
    {T::GangMemberCount, {"GANG_MEMBER"}},
    {T::JoinBattleTimes, {"JOIN_BATTLE"}},
    {T::JoinSpecifiedBattleTimes, {"JOIN_SPECIFIED_BATTLE", OfBattle}},
    {T::FinishBattleTimes, {"FINISH_BATTLE"}},
    {T::WinBattleTimes, {"WIN_BATTLE"}},
    {T::FinishSpecifiedBattleTimes, {"FINISH_SPECIFIED_BATTLE", OfBattle}},
    {T::WinSpecifiedBattleTimes, {"WIN_SPECIFIED_BATTLE", OfBattle}},
    {T::RecruitOfficer, {"RECRUIT_OFFICER"}},
    {T::RecruitOfficerByQuality, {"RECRUIT_OFFICER_BY_QUALITY", OfQuality}},
    {T::RecruitOfficerByServiceType, {"RECRUIT_OFFICER_BY_SERVICE_TYPE", OfService}},
    {T::RecruitOfficerById, {"RECRUIT_OFFICER_BY_ID", OfOfficer}},
    {T::UpgradeOfficer, {"UPGRADE_OFFICER"}},
    {T::UpgradeOfficerTo, {"UPGRADE_OFFICER_TO", OfRoleLevel}},
    {T::EnhanceOfficer, {"ENHANCE_OFFICER"}},
    {T::EnhanceOfficerTo, {"ENHANCE_OFFICER_TO", OfNumber}},
    {T::ActiveSkill, {"ACTIVE_SKILL"}},
    {T::ResolveOfficerTimes, {"RESOLVE_OFFICER_TIMES"}},
    {T::ResolveOfficerCount, {"RESOLVE_OFFICER_COUNT"}},
    {T::OwnOfficer, {"OWN_OFFICER"}},
    {T::OwnOfficerByQuality, {"OWN_OFFICER_BY_QUALITY", OfQuality}},
    {T::OwnOfficerByServiceType, {"OWN_OFFICER_BY_SERVICE_TYPE", OfService}},
    {T::OwnOfficerByStrength, {"OWN_OFFICER_BY_STRENGTH", OfNumber}},
    {T::WaitMinutes, {"WAIT_MINUTES"}},
    {T::KillArmy, {"KILL_ARMY"}},
    {T::KillArmyGroup, {"KILL_SPECIFIED_ARMY", OfArmyGroup}},
    {T::KillArmyType, {"KILL_SPECIFIED_ARMY", OfArmyType}},
    {T::KillWeaponId, {"KILL_SPECIFIED_ARMY", OfWeapon}},
    {T::LostArmy, {"LOST_ARMY"}},
    {T::LostArmyGroup, {"LOST_SPECIFIED_ARMY", OfArmyGroup}},
    {T::LostArmyType, {"LOST_SPECIFIED_ARMY", OfArmyType}},
    {T::LostWeaponId, {"LOST_SPECIFIED_ARMY", OfWeapon}},
    {T::Collect, {"COLLECT", OfGoods}},
    {T::Build, {"BUILD"}},
    {T::BuildingLevelUp, {"BUILDING_LEVEL_UP", OfWeaponAndLevel}},
    {T::Rebuild, {"REBUILD", OfWeapon}},
    {T::DestroyBuilding, {"DESTROY_BUILDING", OfWeapon}},
    {T::Occupy, {"OCCUPY_BUILDING", OfWeapon}},
    {T::DestroySpecifiedBuilding, {"DESTROY_BUILDING", OfArea}},
    {T::OccupySpecified, {"OCCUPY_BUILDING", OfArea}},
    {T::MakeArmament, {"MAKE_ARMAMENT", OfGoods}},
    {T::TrainArmy, {"FORM_TROOP", OfWeapon}},
    {T::ArmyLevelUp, {"ARMY_LEVEL_UP", OfNumber}},
    {T::LevelUpSpecifiedArmy, {"SPECIFIED_ARMY_LEVEL_UP", OfWeaponAndLevel}},
    {T::LevelUpArmy, {"LEVEL_UP_ARMY"}},
    {T::HaveArmy, {"OWN_TROOP"}},
    {T::HaveArmyType, {"OWN_SPECIFIED_TROOP", OfArmyType}},
    {T::HaveArmyNavyAir, {"OWN_SPECIFIED_TROOP", OfWeapon}},
    {T::HaveSpecifyBuild, {"OWN_SPECIFIED_TROOP", OfWeapon}},
    {T::GangProduct, {"GANG_PRODUCT"}},
    {T::GangAward, {"GANG_AWARD"}},
    {T::ChangeName, {"CHANGE_NAME"}},
    {T::HaveLevelBuild, {"HAVE_LEVEL_BUILD", OfLevelAndWeapon}},
    {T::HaveCanton, {"HAVE_CANTON"}},
    {T::GangHaveSpecifyBuild, {"GANG_HAVE_SPECIFY_BUILD", OfWeapon}},
    {T::GangHaveCanton, {"GANG_HAVE_CANTON"}},
    {T::GangCollect, {"GANG_COLLECT", OfGoods}},
    {T::GangRebuild, {"GANG_REBUILD", OfWeapon}},
    {T::ShareKillArmy, {"SHARE_KILL_ARMY", OfWeapon}},
    {T::ShareDestroyBuilding, {"SHARE_DESTROY_BUILDING", OfWeapon}},
    {T::ReceiveGangGift, {"RECEIVE_GANG_GIFT"}},
    {T::BuyFromGangShop, {"BUY_FROM_GANG_SHOP"}},
    {T::ProduceLine1, {"PRODUCE_LINE1"}},
    {T::ProduceLine3, {"PRODUCE_LINE3"}},
    {T::WeaponModify, {"WEAPON_MODIFY"}},
    {T::UseSpecifiedGoods, {"USE_SPECIFIED_GOODS", OfGoods}},
    {T::BuyFromGameStore, {"BUY_FROM_GAME_STORE", OfGoods}},
    {T::CostDiamondCount, {"COST_DIAMOND_COUNT"}},
    {T::SendMail, {"SEND_MAIL"}},
    {T::RecruitMoneySingle, {"RECRUIT_MONEY_SINGLE"}},
    {T::RecruitMoneyBatch, {"RECRUIT_MONEY_BATCH"}},
    {T::RecruitDiamondSingle, {"RECRUIT_DIAMOND_SINGLE"}},
    {T::RecruitDiamondBatch, {"RECRUIT_DIAMOND_BATCH"}},
    {T::WearEquipSpecified, {"WEAR_EQUIP_SPECIFIED", OfGoods}},
    {T::WearEquip, {"WEAR_EQUIP"}},
    {T::RefreshMission, {"REFRESH_MISSION"}},
    {T::GainMissionAwardCount, {"GAIN_MISSION_AWARD_COUNT"}},
    {T::GangArmament, {"GANG_ARMAMENT", OfGoods}},
    {T::ComponentRefit, {"COMPONENT_REFIT", OfWeapon}},
    {T::LobbyChat, {"LOBBY_CHAT"}},
    {T::ViewBattlefieldUpdate, {"VIEW_BATTLE_FIELD_UPDATE"}},
    {T::CompleteMissionCount, {"COMPLETE_MISSIONCOUNT"}},
    {T::CostContribution, {"COST_CONTRIBUTION"}},
    {T::GainMoney, {"GAIN_MONEY"}},
    {T::GainDiamond, {"GAIN_DIAMOND"}},
    {T::GangKillArmy, {"GANG_KILL_ARMY", OfWeapon}},
    {T::GangDestroySpecifedBuilding, {"GANG_DESTROY_SPECIFED_BUILDING", OfWeapon}},
    {T::GanghaveBuildLevel, {"GANG_HAVE_BUILD_LEVEL", OfLevelAndWeapon}},
    {T::ShareOccupySpecifedBuilding, {"SHARE_OCCUPY_SPECIFED_BUILDING", OfArea}},
    {T::GangHaveWinPoint, {"GANG_HAVE_WIN_POINT"}},
    {T::UsePolicy, {"USE_POLICY"}},
    {T::UseSpecifiedPolicy, {"USE_SPECIFIED_POLICY", OfPolicy}},
    {T::KillArmySpecify, {"KILL_ARMY_SPECIFY"}},
    {T::ProtectDistrict, {"PROTECT_DISTRICT", OfArea}},
    {T::ProtectDistrictShare, {"PROTECT_DISTRICT_SHARE", OfArea}},
    {T::ProtectNpc, {"PROTECT_NPC", OfArea}},
    {T::ProtectNpcShare, {"PROTECT_NPC_SHARE", OfArea}},
    {T::ProtectMiracle, {"PROTECT_MIRACLE"}},
    {T::TrainTimes, {"TRAIN"}},
    {T::BattleScore, {"BATTLE_SCORE"}},
    {T::GangScore, {"GANG_SCORE"}},
    {T::AllMemberProduceServiceArmament, {"ALL_MEMBER_PRODUCE_SERVICE_ARMY", OfService}},
    {T::AllMemberProduceServiceArmy, {"ALL_MEMBER_PRODUCE_SERVICE_ARMY", OfService}},
    {T::PersonalPVPRank, {"PERSONAL_PVP_RANK", OfNumber}},
    {T::GangPVPRank, {"GANG_PVP_RANK", OfNumber}},
    {T::TechUnlock, {"TECH_UNLOCK"}},
    {T::TechLevelup, {"TECH_LEVEL_UP", OfWeaponAndLevel}},
};

std::string ExtMissionTarget::GetDescription() const
{
    const auto wording = Wordings.find(Type);
    // A type without wording has an empty description, so GetTargetText still shows its progress.
    if (wording == Wordings.end()) return {};
    // Collect, for example, takes MISSION_TARGET_COLLECT and puts in it the name of the goods with
    // the id _param1.
    const std::string text = Localization::Get(std::string("MISSION_TARGET_") + wording->second.key);
    return wording->second.arguments ? ui::Format(text, wording->second.arguments(*this)) : text;
}

std::string ExtMissionTarget::GetTargetText() const
{
    // Relies on the order of the enum: each type from ProtectDistrict to ProtectMiracle counts as
    // protecting, so a new one placed between them gets a countdown too.
    const bool protects = Type >= T::ProtectDistrict && Type <= T::ProtectMiracle;
    // _param2 and Progress are minutes and the helper takes seconds: 10 needed and 4 done leave
    // (10 - 4) * 60 = 360.
    if (protects) return GetDescription() + " " + Utility::SecondsToTimeLeftString((_param2 - Progress) * 60.0);
    return fmt::format("{} {}/{}", GetDescription(), Progress, GetTargetNum(Type, _param1, _param2));
}

// The first rule that fits decides: a count of 1 or more in newCount, then param1 if the second
// number is 0, then 1 for the types listed, then param2. So 5 and 0 give 5 for JoinBattleTimes; 12
// and 50 give 50 for Collect, where 12 names the goods; 12 and 3 give 1 for BuildingLevelUp; and
// with newCount 8 all three give 8. IsReached and GetTargetText leave newCount at 0, so they go by
// the target's own numbers.
int32_t ExtMissionTarget::GetTargetNum(MissionTargetType type, int32_t param1, int32_t param2, int32_t newCount)
{
    if (newCount >= 1) return newCount;
    if (param2 == 0) return param1;
    switch (type) {
    case T::BuildingLevelUp:
    case T::LevelUpSpecifiedArmy:
    case T::HaveLevelBuild:
    case T::GanghaveBuildLevel:
    case T::KillArmySpecify:
    case T::TechLevelup:
        return 1; // the second number is a level
    default:
        return param2;
    }
}

// The list is found by mission and the place by the target's position in it. Null covers a mission
// the map does not have and a list that is too short: with two places, index 2 gives null. The
// place belongs to the list in the map, so the pointer may end with that entry and should not be
// stored.
const ParamBean* ExtMissionTarget::GetPlace() const
{
    const Shared<ParamListBean>* places = _paramMap.Get(mission);
    return places && static_cast<size_t>(index) < (*places)->paramBeans.size() ? (*places)->paramBeans[index].get()
                                                                               : nullptr;
}
