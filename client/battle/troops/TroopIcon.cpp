#include "client/battle/troops/TroopIcon.h"

#include "client/core/ResourceLoader.h"
#include "config/tables/skin.h"
#include "config/tables/weapon.h"

std::string TroopIcon(int32_t weapon, int32_t skin)
{
    if (const auto* look = ResourceLoader::GetConfig<TTechSkinInfo>().Get({weapon, skin})) return look->icon();
    const auto* type = ResourceLoader::GetConfig<TCombatWeaponInfo>().Get(weapon);
    return type ? type->artPrefix() : "";
}
