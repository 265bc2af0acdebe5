/*
 * Turns the state of battlefield objects into messages for the client: a list of an owner's
 * troops, a short summary of one object, and its details. The functions only read their arguments
 * and build new messages. Troops and Details both take a speed above 0 as the mark of a troop, so
 * that test has to change in both together.
 */
#include "standin/Reports.h"

namespace standin {

using namespace qv;
using qvio::Share;
using qvio::Shared;

enum ObjectKind : uint8_t { Troop = 1, Building = 2, City = 3 };

// Goes through the units of all owners and picks his. The list is empty for an owner without
// anything that moves.
std::vector<Shared<GroupArmy>> Troops(const Battlefield& field, int64_t owner)
{
    std::vector<Shared<GroupArmy>> troops;
    for (const Battlefield::Unit& unit : field.Units()) {
        const EnterAttr& object = unit.state;
        const MapObjAttr& attributes = object.objAttr;
        if (object.id.owner != owner || attributes.speed <= 0) continue;
        troops.push_back(Share(GroupArmy{.id = object.id,
                                         .weapType = attributes.weaType,
                                         ._name = object._name,
                                         .level = object.level,
                                         .pos = object.curpos,
                                         .state = attributes.curState.value,
                                         .curHp = attributes.curHp,
                                         .maxHp = attributes.maxHp}));
    }
    return troops;
}

ShortcutInfoRes::Data Summary(const EnterAttr& object)
{
    ShortcutInfoRes::Data summary{.targetId = object.id, ._name = object._name, ._roleName = object._pName};
    const auto add = [&](int32_t key, int32_t now, int32_t most) {
        summary.attrs.push_back(
            Share(PostBoy{key, PostBoy::CurWithTopLimit, std::to_string(now), std::to_string(most)}));
    };
    // Values go as text, each with its upper limit, in the order in which they are added here.
    add(ShortcutInfoRes::Moral, object.objAttr.morale, 100);
    for (const int32_t supply : {ShortcutInfoRes::Food, ShortcutInfoRes::Fuel, ShortcutInfoRes::Bullet}) {
        add(supply, 100, 100);
        // add has just appended the entry of this supply, so back() is that entry. Nothing may be
        // appended between the two lines.
        summary.attrs.back()->_value3 = "24";
    }
    summary.attrs.push_back(Share(PostBoy{ShortcutInfoRes::killNum, PostBoy::Noraml, "0"}));
    return summary;
}

LCMapObjInfoRes::Data Details(const EnterAttr& object, const CombatWeaponInfo& weapon)
{
    const MapObjAttr& attributes = object.objAttr;
    // Speed is asked first, so the army type matters only for what stands still: with speed 0,
    // type 401 makes a Building and type 400 a City.
    LCMapObjInfoRes::Data details{.type = attributes.speed > 0    ? Troop
                                          : weapon.armyType > 400 ? Building
                                                                  : City,
                                  ._name = object._name,
                                  .weaponId = weapon.id,
                                  .level = object.level,
                                  .maxLevel = weapon.maxLevel};
    details.defenceInfo.normalDefense = weapon.defenceVal;
    if (details.type == Troop) {
        // The units left follow the hit points: 10 units at 50 of 100 hit points give 10 * 50 /
        // 100 = 5. The product comes first, because in whole numbers 50 / 100 alone would already
        // be 0. It needs a maxHp above 0.
        details.armedForces = {
            Share(PArmedForcesInfo{.curUnits = weapon.totalUnits * attributes.curHp / attributes.maxHp,
                                   .maxUnits = weapon.totalUnits,
                                   .normalMoveSpeed = attributes.speed,
                                   .normalRange = static_cast<int32_t>(attributes.range),
                                   .normalViewRadius = static_cast<int32_t>(attributes.viewRadius)})};
        return details;
    }
    details.commonBuildingInfo = {
        Share(PCommonBuildingInfo{._attributionName = object._pName,
                                  .curDurability = attributes.curHp,
                                  .maxDurability = attributes.maxHp,
                                  .range = static_cast<int32_t>(attributes.range),
                                  .viewRadius = static_cast<int32_t>(attributes.viewRadius)})};
    // A city carries both parts, the common one above and this one.
    if (details.type == City) details.centerBuildingInfo = {Share(PCenterBuildingInfo{.isCapital = true})};
    return details;
}

}
