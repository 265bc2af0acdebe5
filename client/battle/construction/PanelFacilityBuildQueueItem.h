#pragma once

#include "client/battle/construction/EngineersQueue.h"
#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/ProgressBar.h"
#include "toolkit/widgets/Text.h"

class PanelFacilityBuildQueueMain;

// Something that engineers are to do.
class PanelFacilityBuildQueueItem : public SkeinPanel {
public:
    Ref<ui::Text> GFacilityNameText, GOrderText, GLevelText;
    Ref<ui::Loader> GIconLoader;
    Ref<ui::ProgressBar> GHpBar;
    void OnChangeToTopClick(ui::Event& event);
    void OnDelClick(ui::Event& event);
    void OnLookAtPosClick(ui::Event& event);

    // Its place counts from 1.
    void SetData(Ref<PanelFacilityBuildQueueMain> window, int32_t place, const Shared<FacilityBuildQueueInfo>& work);

protected:
    void UpdateView() override;

private:
    // Asks first. What the player has tapped is meant, also when the row shows something else by then.
    using Change = void (EngineersQueue::*)(EngineersQueue::Task task, const MapObjId& army, int32_t idx);
    void Offer(const char* question, Change change, const char* button);
    int32_t WeaponType() const;

    Ref<PanelFacilityBuildQueueMain> _csMain;
    int32_t _index = 0;
    Shared<FacilityBuildQueueInfo> _buildQueueInfo;
};
