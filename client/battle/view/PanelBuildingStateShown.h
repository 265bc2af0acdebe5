#pragma once

#include "client/ui/panels/SkeinPanel.h"

// Over a production building or a carrier that has something to tell: an icon of what is made there.
class PanelBuildingStateShown : public SkeinPanel {
public:
    void SetData(int32_t armyType);

protected:
    void UpdateView() override;

private:
    int32_t _ArmyType = 0;
};
