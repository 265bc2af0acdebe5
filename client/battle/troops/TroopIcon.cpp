/*
 * Finds the player's current skin for a weapon and returns that skin's texture name.
 */
#include "client/battle/troops/TroopIcon.h"

#include "client/technology/TroopSkinManager.h"

std::string TroopIcon(int32_t weapon)
{
    const int32_t skin = TroopSkinManager::Instance()->GetTroopCurrSkinID(weapon);
    return TroopSkinManager::GetTroopSkinArtPrefixTextureName(weapon, skin);
}
