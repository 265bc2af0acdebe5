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
    void Update() override;

protected:
    void Start() override;
    void UpdateView() override;

private:
    Routine CarryOut();

    MapObjId _actorId;
    int32_t _CommandType = 0;
};
