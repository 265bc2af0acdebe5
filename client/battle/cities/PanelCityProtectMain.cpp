/*
 * Adds the city's name, level and icon to the shared shield window. The base handles the request,
 * the countdowns and the items.
 */
#include "client/battle/cities/PanelCityProtectMain.h"

#include "client/battle/detail/ObjectLook.h"
#include "client/core/ConfigSets.h"
#include "client/core/texts/NumberText.h"
#include "client/session/player/PlayerManager.h"
#include "config/tables/weapon.h"

#include <fmt/format.h>

PANEL(PanelCityProtectMain, nodes(GCityNameText, GIconLoader, GLevelText, GTimeText, CDText, GItemList),
      clicks(OnCloseClick), controllers(Maincity, ProtectTime_ColorChange, cooldownTime_show));

void PanelCityProtectMain::UpdateView()
{
    // Comes first so that the gems and the item list are brought up to date even if the city isn't
    // found below.
    ProtectionPanel::UpdateView();
    SetPage("Maincity", PlayerManager::Instance()->IsCapital(_mapObjId));
    const Shared<CityInfo> city = PlayerManager::MainPlayer().TryGetCityInfo(_mapObjId);
    // Name, level and icon then stay as they were.
    if (!city) return;
    GCityNameText->SetText(city->name());
    GLevelText->SetText(LevelText(city->level));
    if (const auto* weapon = Config<TCombatWeaponInfo>().Get(city->type))
        GIconLoader->SetUrl(ObjectLook::IconUrl(weapon->artPrefix()));
}
