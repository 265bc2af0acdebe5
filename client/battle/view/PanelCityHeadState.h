#pragma once

#include "client/names.h"
#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/common/map.h"

// Over a building in ruins: what the player can do with it now.
class PanelCityHeadState : public SkeinPanel {
public:
    void OnClickPanel(ui::Event& event);

    // To capture, pacify or rebuild it.
    void SetData(const MapObjId& id, int32_t command);

protected:
    void Start() override;
    void UpdateView() override;

private:
    MapObjId _actorId;
    int32_t _CommandType = 0;
};
