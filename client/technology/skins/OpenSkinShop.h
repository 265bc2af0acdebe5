#pragma once

#include "client/ui/panels/UIManager.h"

// The shop, where it sells skins.
inline void OpenSkinShop()
{
    constexpr int32_t e_skinStore = 8;
    UIManager::Instance()->ShowPayStore(e_skinStore);
}
