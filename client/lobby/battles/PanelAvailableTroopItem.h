/*
 * Declares the item that shows one unit in the dialog of available troops, filled anew by each
 * SetData.
 */
#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/Text.h"

namespace qv {
struct CombatWeaponInfo;
}

// A unit. Some only alliances have.
class PanelAvailableTroopItem : public SkeinPanel {
public:
    Ref<ui::Loader> GIconLoader;
    Ref<ui::Text> GNameText;

    void SetData(const CombatWeaponInfo& weapon);
};
