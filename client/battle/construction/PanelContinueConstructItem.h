#pragma once

#include "client/battle/troops/ArmyPickerItem.h"

// Engineers, with what they do now.
class PanelContinueConstructItem : public ArmyPickerItem {
protected:
    void UpdateView() override;
};
