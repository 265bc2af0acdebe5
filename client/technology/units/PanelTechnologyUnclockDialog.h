#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/Text.h"

// A unit type that the player has just unlocked.
class PanelTechnologyUnclockDialog : public SkeinPanel {
public:
    Ref<ui::Loader> Icon;
    Ref<ui::Text> WeaponName;
    void OnCloseClick(ui::Event&) { Close(); }

    void SetData(int32_t weaponId);

protected:
    void UpdateView() override;

private:
    int32_t _weaponId = 0;
};
