#pragma once

#include "client/battle/troops/ArmyPickerItem.h"

// Engineers, with how much they have to do.
class PanelFacilityBuildChooseItem : public ArmyPickerItem {
public:
    Ref<ui::Text> GCurQueueCountText, GMaxQueueCountText, GSortIndex;

    // `place` is that of this work in the queue, from 1; 0 when it is not there. `type` is what it is, as
    // FacilityWorkType has it.
    void SetQueue(size_t count, int32_t place, int32_t type);

protected:
    void UpdateView() override;

private:
    int32_t _queueCount = 0, _place = 0, _type = 0;
};
