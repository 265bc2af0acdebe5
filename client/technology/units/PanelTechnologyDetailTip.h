#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/List.h"

// All that a unit type can do at a level, and what it gains when the troop is expanded to another.
class PanelTechnologyDetailTip : public SkeinPanel {
public:
    Ref<ui::List> FirepowerList, SurvivalList, MobilityList, TransportList;
    void OnCloseClick(ui::Event&) { Close(); }

    void SetData(int32_t curLevel, int32_t weaponId, int32_t toLevel = 0);

protected:
    void UpdateView() override;

private:
    int32_t _curLevel = 1;
    int32_t _weaponId = 0;
    int32_t _toLevel = 0; // 0: none
};
