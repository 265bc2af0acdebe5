#pragma once

#include "client/battle/detail/BuffInfoItem.h"
#include "client/names.h"
#include "engine/object/Ref.h"
#include "protocol/messages/ls/view.h"

#include <string>
#include <vector>

class Actor;
struct PickInfo;
namespace qv {
struct CombatWeaponInfo;
struct SpecialCityRules;
}

// How windows of the battle show a map object.
namespace ObjectLook {

// The package with pictures of special cities.
constexpr const char* Territories = "局势图";

// The address of its icon. Players can give their troops another skin; NPCs look like anybody else.
std::string IconUrl(const PickInfo& object, const CombatWeaponInfo& weapon);
std::string IconUrl(std::string name);
// It shows a skin other than its own.
bool IsSkinBorrowed(const MapObjId& id);

// Of a special city; none for anything else.
const SpecialCityRules* RulesOf(const PickInfo& object);
// Cities of alliances and the capital say so behind their names.
std::string CityName(const std::string& name, int32_t armyType, const MapObjId& id, const Vector2D& place);

// Attributes come as texts. What is no number counts as 0; a share of nothing is "--".
double NumberOf(const std::string& text);
std::string TextOf(const PostBoy& attribute);
std::string ShareOf(const PostBoy& attribute);

// All that has an effect on it. What comes from the ground is known only while it is in view.
std::vector<BuffInfoItem> BuffsOf(const LCMapObjInfoRes::Data& info, const Ref<Actor>& actor);

}
