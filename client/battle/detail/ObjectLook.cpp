/*
 * Works out how a map object is presented: its icon, its city name, its attributes as text and the
 * effects on it. The functions keep no state; they combine what the caller passes with the config
 * tables and, for skins, with the actor that is on the map. Most fall back to something plain when
 * a lookup finds nothing, so callers needn't check first.
 */
#include "client/battle/detail/ObjectLook.h"

#include "client/battle/map/SpecialCities.h"
#include "client/battle/objects/ActorManager.h"
#include "client/battle/objects/ArmyType.h"
#include "client/battle/select/PickInfo.h"
#include "client/battle/view/PanelActorHead.h"
#include "client/core/ConfigSets.h"
#include "client/core/texts/Localization.h"
#include "client/session/player/PlayerManager.h"
#include "client/ui/panels/SkeinManager.h"
#include "config/tables/skill.h"
#include "config/tables/skin.h"
#include "config/tables/tech.h"
#include "config/tables/territory.h"
#include "config/tables/weapon.h"
#include "engine/text/ReplaceAll.h"
#include "engine/text/Trim.h"

#include <fmt/format.h>

#include <charconv>
#include <cmath>

std::string ObjectLook::IconUrl(std::string name)
{
    // Empty stays empty, which lets the caller keep the picture that it has.
    if (name.empty()) return "";
    // An NPC shares the picture of the normal unit: "npc_tank" becomes "tank".
    if (name.starts_with("npc_")) ReplaceAll(name, "npc_", "");
    return SkeinManager::GetLocalUrl(SkeinManager::Icons, name);
}

std::string ObjectLook::IconUrl(const PickInfo& object, const CombatWeaponInfo& weapon)
{
    // Only troops are looked up, so other objects never get the icon of a skin. With no actor or
    // no row for this unit and skin, the picture of the weapon is used.
    const Ref<Actor> actor =
        ActorKind::IsTroopTp(object._armyType) ? ActorManager::Instance()->TryGetActor(object._id) : nullptr;
    const TechSkinInfo* skin = actor ? Config<TTechSkinInfo>().Get({object._weaponType, actor->SkinID()}) : nullptr;
    return IconUrl(skin ? skin->icon() : weapon.artPrefix());
}

bool ObjectLook::IsSkinBorrowed(const MapObjId& id)
{
    const Ref<Actor> actor = ActorManager::Instance()->TryGetActor(id);
    // False also while the actor isn't there, as nothing is known of its skins then.
    return actor && actor->Attr().skinId != actor->Attr().showSkinId;
}

const SpecialCityRules* ObjectLook::RulesOf(const PickInfo& object)
{
    // Checked first, because the rules are found by place alone, and something else could stand
    // there.
    if (!ActorKind::IsCenterBuildingTp(object._armyType)) return nullptr;
    return Config<TSpecialCityRules>().Get(GameUtils::GetCityRuleId(object.LogicPos2D()));
}

std::string ObjectLook::CityName(const std::string& name, int32_t armyType, const MapObjId& id, const Vector2D& place)
{
    std::string text = Trim(name);
    // Trimming reaches only the ends; this also removes carriage returns from within the name.
    std::erase(text, '\r');
    // A special city in the hands of an alliance doesn't get the alliance's suffix, but goes on to
    // the test for the capital. No name gets both suffixes.
    if (armyType == ArmyType::GangCityArea && !GameUtils::IsSpecialCity(place))
        return text + Localization::Get("GANG_CITY");
    return PlayerManager::Instance()->IsCapital(id) ? text + Localization::Get("CAPITAL_CITY") : text;
}

double ObjectLook::NumberOf(const std::string& text)
{
    double number = 0;
    // On failure from_chars leaves the number alone, so "abc" gives the 0 from above. It stops at
    // the first character that doesn't fit: "12abc" gives 12.
    std::from_chars(text.data(), text.data() + text.size(), number);
    return number;
}

std::string ObjectLook::TextOf(const PostBoy& attribute)
{
    switch (attribute.type) {
    case PostBoy::Noraml:
        return attribute.value1();
    case PostBoy::CurWithTopLimit:
        return fmt::format("{}/{}", attribute.value1(), attribute.value2());
    default:
        return attribute.value3();
    }
}

std::string ObjectLook::ShareOf(const PostBoy& attribute)
{
    const double most = NumberOf(attribute.value2());
    // Rounded to whole percent: 50 of 200 is 0.25, so 25. The test keeps a maximum of 0 from being
    // divided by.
    return most > 0 ? fmt::format("{}%", std::round(NumberOf(attribute.value1()) / most * 100)) : "--";
}

std::vector<BuffInfoItem> ObjectLook::BuffsOf(const LCMapObjInfoRes::Data& info, const Ref<Actor>& actor)
{
    constexpr int32_t Hidden = 2;
    std::vector<BuffInfoItem> buffs;
    for (const auto& each : info.buffList) {
        const Buff* buff = Config<TBuff>().buffMap.Get(each->buffId);
        // The lifetime in the table decides whether the effect is listed, while the time shown is
        // the one that the server sent.
        if (buff && each->buffId != Hidden && buff->lifetime > 0)
            buffs.push_back({buff->name(), buff->explain(), buff->icon(), each->lifetime});
    }
    for (const auto& [id, level] : info.affected) {
        const TechTreesInfo* tech = Config<TTechTreesInfo>().Get(id);
        const TechTreesLevel* effect = Config<TTechTreesLevel>().Get({id, 1});
        // Techs last, so they get 0, which PanelBuffItem shows as endless.
        if (tech && effect) buffs.push_back({tech->name(), effect->note(), tech->icon(), 0});
    }
    for (const auto& [id, level] : info.battleAffected) {
        const BattleTechTreesInfo* tech = Config<TBattleTechTreesInfo>().Get(id);
        const BattleTechTreesLevel* effect = Config<TBattleTechTreesLevel>().Get(id);
        if (tech && effect) buffs.push_back({tech->name(), effect->note(), tech->icon(), 0});
    }
    if (!actor) return buffs;
    // Effects of the terrain come from the actor, not from the server's answer, and carry no time
    // at all.
    for (const Buff* buff : PanelActorHead::GetTerrainBuffId(*actor))
        buffs.push_back({buff->name(), buff->explain(), buff->icon(), BuffInfoItem::NoTime});
    return buffs;
}
