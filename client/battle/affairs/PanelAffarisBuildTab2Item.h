#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/ls/globallist_city.h"
#include "toolkit/widgets/Text.h"

#include <functional>

// A centre in the list of the player's areas, with what is idle there.
class PanelAffarisBuildTab2Item : public SkeinPanel {
public:
    Ref<ui::Text> BuildNum, WeaponNum, ArmyNum, CityName, Level;
    void OnFindClick(ui::Event& event);

    void SetData(const Shared<CityAreaCenter>& centre, bool isSpecial, bool isSelected);

protected:
    void UpdateView() override;

private:
    Shared<CityAreaCenter> _info;
    bool _isSpecial = false;
    bool _isSelected = false;
};
