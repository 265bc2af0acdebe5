/*
 * Shows one troop with its morale as a share of the most it can have. UpdateView reads the bean
 * that SetData stored, so SetData has to come first; PercentOf is open to others, so that sums
 * elsewhere round as the rows do.
 */
#include "client/battle/morale/PanelMoraleItem.h"

#include "client/core/ConfigSets.h"
#include "client/core/Session.h"
#include "client/ui/panels/ShowIcon.h"
#include "config/tables/weapon.h"

#include <fmt/format.h>

#include <cmath>

PANEL(PanelMoraleItem, nodes(GNameText, GRoleNameText, GLevelText, GCurMoraleText, GAddMoraleText, GIconLoader),
      controllers(Name_IsShow, Icon_Change));

void PanelMoraleItem::SetData(const Shared<ArmyMoraleBean>& troop)
{
    _moraleBean = troop;
    SkeinPanel::SetData();
}

int32_t PanelMoraleItem::PercentOf(const ArmyMoraleBean& troop, int32_t morale)
{
    // A maximum of 0 or less gives 0 percent instead of a division by zero.
    if (troop.maxMorale <= 0) return 0;
    // Rounds to the nearest whole number, and halves go to the even one in the default rounding
    // mode: 25 of 200 is 12.5 and gives 12, 75 of 200 is 37.5 and gives 38.
    return static_cast<int32_t>(std::nearbyint(static_cast<float>(morale) * 100 / static_cast<float>(troop.maxMorale)));
}

void PanelMoraleItem::UpdateView()
{
    const ArmyMoraleBean& troop = *_moraleBean;
    const auto* weapon = Config<TCombatWeaponInfo>().Get(troop.weaponType);
    // The player's own troops are told by the user name, and their owner's name is left out.
    const bool isMine = troop.roleName() == Session::EnterBattleData->userName();
    ShowIcon(GIconLoader, weapon ? weapon->artPrefix() : "");
    GNameText->SetText(troop.name());
    GRoleNameText->SetText(isMine ? "" : troop.roleName());
    GLevelText->SetText(std::to_string(troop.armyLevel));
    GCurMoraleText->SetText(fmt::format("{}%", PercentOf(troop, troop.curMorale)));
    GAddMoraleText->SetText(std::to_string(PercentOf(troop, troop.morale)));
    SetPage("Name_IsShow", !isMine);
    SetPage("Icon_Change", troop.curMorale <= 0 ? "low" : troop.curMorale >= 100 ? "high" : "middling");
}
